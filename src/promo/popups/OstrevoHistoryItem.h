#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/object/Component.h"

class Image;
class RichText;

namespace KorvaneOstrevoSDK {

class OstrevoCampaignHistory;

/// One row of the list of prizes.
class OstrevoHistoryItem final : public Component {
public:
    /// The orientation is that of the list, which the connection's may have left by now.
    void Configure(std::shared_ptr<OstrevoCampaignHistory> historicalReward, bool isPortrait);
    void OnRedeem();
    void OnShowTerms();

private:
    /// The time, then the day.
    static constexpr std::string_view EXPIRATION_TIME_FORMAT = "{0} - {1}";

    void ShowLogo();
    std::string ExpiryText() const;
    bool IsCodePrize() const;
    void FillPortrait();
    void FillLandscape();

    Ref<SceneObject> logoRoot;
    Ref<Image> smallLogo;
    Ref<RichText> title, description;
    /// These three are in landscape rows only.
    Ref<RichText> expiration;
    Ref<SceneObject> yourCodeLabel;
    Ref<RichText> yourCode;
    std::shared_ptr<OstrevoCampaignHistory> _historicalReward;

    FIELDS(Component, logoRoot, smallLogo, title, description, expiration, yourCodeLabel, yourCode)
    HANDLERS(OnRedeem, OnShowTerms)
};

}  // namespace KorvaneOstrevoSDK
