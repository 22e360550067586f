/*
 * Declares the connection that asks the service for the campaign, claims its prize and fetches the
 * player's history. Each call is described by a Request: its path and body go out, readData turns
 * the answer into models, and complete receives the Reply. One routine handle and the flag beside
 * it serve all kinds of request. The environment setting decides which of the two campaign keys is
 * in use.
 */
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/frame/Routine.h"
#include "platform/io/Json.h"
#include "promo/OstrevoConnect.h"

namespace KorvaneOstrevoSDK {

class OstrevoAssetCache;
struct OstrevoWebResponse;

/// Speaks the service's protocol: three POST requests with JSON bodies.
class OstrevoConnectInternal final : public OstrevoConnect {
public:
    static inline PerRun<Ref<OstrevoConnectInternal>> baseInstance;
    // Hides the base's static member of the same name: *OstrevoConnect::instance gives the
    // interface, while this gives the concrete type.
    static Ref<OstrevoConnectInternal> instance() { return *baseInstance; }

    std::shared_ptr<OstrevoAssetCache> assetCache;

    OstrevoEnvironment environment() const override { return _ostrevoEnvironment; }
    void environment(OstrevoEnvironment value) override { _ostrevoEnvironment = value; }
    OstrevoPresentationOrientation orientation() const override { return _presentationOrientation; }
    void orientation(OstrevoPresentationOrientation value) override { _presentationOrientation = value; }
    const std::string& language() const override { return _language; }
    void language(const std::string& value) override;
    Sprite defaultPrizeBox() const override { return _defaultPrizeBox; }
    // The facade checks this before it asks for the campaign or the history, and completes at once
    // without a request when it is false.
    bool hasHost() const override { return !Host().empty(); }

    void RequestCampaign(const UserID& userID, OnRequestCampaignCompleted onCompleted,
                         const std::string& countryCodeOverride) override;
    void ClaimCampaignPrize(const UserID& userID, std::shared_ptr<OstrevoCampaign> campaign,
                            OnClaimCampaignCompleted onCompleted) override;
    void RequestCampaignHistory(const UserID& userID, OnRequestCampaignHistoryCompleted onCompleted) override;
    void RedeemPrizeCode(const OstrevoCampaignReward& reward) override;
    void RedeemPrizeCode(const OstrevoCampaignHistory& historicalReward) override;
    void ClearCache() override;

    // False inside a completion even though the routine is still running there, because
    // _hasResponse is set by then. Testing IsRunning alone would report a request in flight to a
    // completion that wants to start the next one.
    bool networkActive() const { return _request.IsRunning() && !_hasResponse; }
    OstrevoConnectError CheckForErrors() const;
    // The reward and the history entry each declare their own redemptionURL and redemptionCode, so
    // this works on the two strings and needs neither type.
    static void InternalRedeemPrizeCode(const std::string& url, const std::string& code);
    static std::string GetPlatform();

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    /// How a request ended.
    struct Reply {
        /// An object; no node when the request failed.
        Json envelope;
        /// Free of the key and the user id, as callers log it.
        std::string message;

        OstrevoConnectError ErrorUnlessSuccess(OstrevoConnectError error) const;
    };
    struct Request {
        // The path and the format are views and own no text. They must point at text that outlives
        // the request, such as a literal; a view of a temporary string would dangle while the
        // routine waits for the response.
        std::string_view path;
        /// The error line: {0} is what went wrong, {1} the body.
        std::string_view failureFormat;
        Json body;
        /// Builds the models from "data", when that holds anything. What it throws makes the request fail.
        std::function<void(const Json& data)> readData;
        std::function<void(const Reply&)> complete;
    };

    void DoRequestCampaign(const UserID& userID, OnRequestCampaignCompleted onCompleted);
    void DoClaimCampaign(const UserID& userID, std::shared_ptr<OstrevoCampaign> campaign,
                         OnClaimCampaignCompleted onCompleted);
    void DoGetCampaignHistory(const UserID& userID, OnRequestCampaignHistoryCompleted onCompleted);
    Json CampaignRequestBody(const UserID& userID) const;
    void AddKeyVersionAndLanguage(Json& body) const;
    void ReadHistory(const Json& data);

    void Send(Request request);
    // Taking the request by value lets the routine keep its own body and callbacks after the
    // caller has returned.
    Routine RunRequest(Request request);
    static Reply ReadReply(const Request& request, const OstrevoWebResponse& response);

    // Whatever is not Production counts as test, including the default value of
    // _ostrevoEnvironment.
    bool IsProduction() const { return _ostrevoEnvironment == OstrevoEnvironment::Production; }
    const std::string& Host() const;
    // Chosen anew at each call, so a change of environment shows in the next key that is read.
    const std::string& CampaignKey() const { return IsProduction() ? _campaignKeyProduction : _campaignKeyTest; }
    std::string UrlOf(std::string_view path) const;

    OstrevoEnvironment _ostrevoEnvironment = OstrevoEnvironment::Test;
    OstrevoPresentationOrientation _presentationOrientation = OstrevoPresentationOrientation::Landscape;
    /// Reached by https, unless they begin with a scheme of their own.
    std::string _hostTest, _hostProduction;
    std::string _gameName;
    std::string _campaignKeyTest, _campaignKeyProduction;
    Sprite _defaultPrizeBox;
    std::string _language;
    std::string _testCountryCode;

    std::shared_ptr<OstrevoCampaign> _currentCampaign;
    std::shared_ptr<OstrevoCampaignReward> _currentReward;
    std::optional<History> _rewardHistory;
    Routine _request;
    /// The routine still runs while it calls the completion, which may start the next request.
    bool _hasResponse = false;

    std::string _advertisingID;
    std::string _deviceModel;
    std::string _devicePlatform;

    FIELDS(OstrevoConnect, _ostrevoEnvironment, _presentationOrientation, _hostTest, _hostProduction, _gameName,
           _campaignKeyTest, _campaignKeyProduction, _defaultPrizeBox, _language, _testCountryCode)
};

}  // namespace KorvaneOstrevoSDK
