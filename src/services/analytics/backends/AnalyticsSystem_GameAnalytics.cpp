/*
 * Builds and checks design event names but passes none on: a send runs the name builder for its
 * error lines, drops the name and answers false.
 */
#include "services/analytics/backends/AnalyticsSystem_GameAnalytics.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/io/Text.h"
#include "platform/object/Registration.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystem_GameAnalytics)

bool AnalyticsSystem_GameAnalytics::CustomEvent(const std::string&, const EventData*) {
    Log::Warning(fmt::format("{}CustomEvent is not supported", LOG_TAG));
    return false;
}

bool AnalyticsSystem_GameAnalytics::SendDesignEventCore(Segments segments, std::optional<float>) {
    GetDesignEventName(segments);  // says so when the name would not do
    return false;
}

std::string AnalyticsSystem_GameAnalytics::GetDesignEventName(Segments segments) {
    std::string name;
    for (const std::string_view segment : segments) {
        // Length is counted in UTF-16 units, not bytes, so a segment of 16 accented letters still
        // fits.
        const std::u16string characters = Text::ToUtf16(segment);
        if (characters.empty()) continue;
        if (characters.size() > MAX_DESIGN_EVENT_NAME_SEG_LENGTH)
            Log::Error(fmt::format("{}GetDesignEventName: Event name segment too long:{}", LOG_TAG, segment));
        // Tests the name, not the position, so "", "a", "", "b" gives "a:b" with no stray colon.
        if (!name.empty()) name += ":";
        name += Text::FromUtf16(characters.substr(0, MAX_DESIGN_EVENT_NAME_SEG_LENGTH));
    }
    return name;
}

}  // namespace TovixEngine::Analytics
