#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/Enum.h"
#include "services/analytics/backends/AnalyticsSystemBase.h"

namespace TovixEngine::Analytics {

/// Not in use: sends nothing, and every send answers false.
class AnalyticsSystem_GameAnalytics final : public AnalyticsSystemBase {
public:
    std::string_view _pSystemID() const override { return "GameAnalytics"; }
    bool CustomEvent(const std::string& eventId, const EventData* eventData) override;

    MEMBER_ENUM(EProgressionEvent, UNDEFINED, START, COMPLETE, FAILED)
    /// The parts of a name, the widest first.
    using Segments = std::initializer_list<std::string_view>;

    /// With one to three ids.
    bool SendProgressionEvent(EProgressionEvent /*eventID*/, Segments /*progressionIDs*/,
                              std::optional<int> /*score*/ = {}) {
        return false;
    }
    /// With one to five segments.
    bool SendDesignEvent(Segments segments, std::optional<float> value = {}) {
        return SendDesignEventCore(segments, value);
    }
    bool SendDesignEventCore(Segments segments, std::optional<float> value = {});
    /// Leaves out empty segments, and cuts long ones with an error line.
    static std::string GetDesignEventName(Segments segments);

private:
    static constexpr std::string_view LOG_TAG = "[AnalyticsSystem_GameAnalytics] ";
    static constexpr std::size_t MAX_DESIGN_EVENT_NAME_SEG_LENGTH = 16;

    FIELDS(AnalyticsSystemBase)
};

}  // namespace TovixEngine::Analytics
