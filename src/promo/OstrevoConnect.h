#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/ui/Sprite.h"

namespace KorvaneOstrevoSDK {

class OstrevoCampaign;
class OstrevoCampaignHistory;
class OstrevoCampaignReward;

/// The connection to the prize-campaign service. It takes one request at a time, and completes each exactly once:
/// inside the call when it refuses, else in a later frame.
class OstrevoConnect : public Component {
public:
    static constexpr std::string_view VERSION = "2.1.0";
    static inline PerRun<Ref<OstrevoConnect>> instance;

    MEMBER_ENUM(OstrevoEnvironment, Test, Production)
    MEMBER_ENUM(OstrevoPresentationOrientation, Landscape, Portrait)
    MEMBER_ENUM(OstrevoConnectError, NoError, GetCampaignError, ClaimCampaignError, GetHistoryError, BusyTryAgain)
    MEMBER_ENUM(OstrevoRedemptionMethod, CODE, URL_CODE, URL_CODE_DYNAMIC)

    /// None until the service has given the player one.
    using UserID = std::optional<std::string>;
    using History = std::vector<std::shared_ptr<OstrevoCampaignHistory>>;

    /// The last argument of these three is the service's message.
    using OnRequestCampaignCompleted =
        Callback<std::shared_ptr<OstrevoCampaign>, const UserID&, OstrevoConnectError, const std::string&>;
    using OnClaimCampaignCompleted =
        Callback<std::shared_ptr<OstrevoCampaignReward>, OstrevoConnectError, const std::string&>;
    using OnRequestCampaignHistoryCompleted = Callback<std::optional<History>, OstrevoConnectError, const std::string&>;
    /// With the caller's cookie. The picture is empty when there is none.
    using OnTextureGet = Callback<const std::string& /*cookie*/, Sprite>;
    /// The file is empty when the download failed, and the address, too, when there is no video.
    using OnVideoGet = Callback<const std::string& /*cookie*/, const std::string& /*webURL*/,
                                const std::string& /*fileURL*/, bool /*looping*/>;

    virtual OstrevoEnvironment environment() const = 0;
    virtual void environment(OstrevoEnvironment value) = 0;
    virtual OstrevoPresentationOrientation orientation() const = 0;
    virtual void orientation(OstrevoPresentationOrientation value) = 0;
    virtual const std::string& language() const = 0;
    /// Only one that the TextBible has.
    virtual void language(const std::string& value) = 0;
    virtual Sprite defaultPrizeBox() const = 0;
    /// Whether there is a service to ask in the present environment.
    virtual bool hasHost() const = 0;

    /// A country code counts in the test environment only, and stays for later requests.
    virtual void RequestCampaign(const UserID& userID, OnRequestCampaignCompleted onCompleted,
                                 const std::string& countryCodeOverride) = 0;
    virtual void ClaimCampaignPrize(const UserID& userID, std::shared_ptr<OstrevoCampaign> campaign,
                                    OnClaimCampaignCompleted onCompleted) = 0;
    virtual void RequestCampaignHistory(const UserID& userID, OnRequestCampaignHistoryCompleted onCompleted) = 0;
    /// Puts the code on the clipboard and opens the page where it is redeemed.
    virtual void RedeemPrizeCode(const OstrevoCampaignReward& reward) = 0;
    virtual void RedeemPrizeCode(const OstrevoCampaignHistory& historicalReward) = 0;
    virtual void ClearCache() = 0;

protected:
    void OnCreate() override;
    void OnDestroy() override;

    FIELDS(Component)
};

}  // namespace KorvaneOstrevoSDK
