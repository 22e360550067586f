/*
 * Asks the service for the campaign, a prize or the history, one request at a time, and hands the
 * result to the caller's callback. The public methods forget old results and refuse while a
 * request runs. The Do methods build the body and two functions, readData and complete. Send
 * starts a routine that posts the body and waits for the response; ReadReply then stores the data
 * through readData or logs a masked failure. Last, complete passes on what the members hold, so
 * these must be cleared before a request is sent.
 */
#include "promo/OstrevoConnectInternal.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/io/DateTime.h"
#include "platform/io/Http.h"
#include "platform/io/Text.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/services/Device.h"
#include "platform/services/WebLink.h"
#include "promo/CampaignServerAddress.h"
#include "promo/OstrevoAssetCache.h"
#include "promo/SecretMask.h"
#include "promo/models/OstrevoCampaignHistoryInternal.h"
#include "promo/models/OstrevoCampaignInternal.h"
#include "promo/models/OstrevoCampaignRewardInternal.h"
#include "promo/models/OstrevoMedia.h"
#include "promo/text/TextBible.h"
#include "promo/web/OstrevoWeb.h"

REGISTER(KorvaneOstrevoSDK::OstrevoConnectInternal)

namespace KorvaneOstrevoSDK {

namespace {
// UrlOf puts the escaped name of the game in the place of {0}.
constexpr std::string_view CAMPAIGN_PATH = "/prize_distribution/{0}/prize_campaign";
constexpr std::string_view CLAIM_PATH = "/prize_distribution/{0}/prize";
constexpr std::string_view HISTORY_PATH = "/prize_distribution/{0}/prize_history";

// {0} is the problem, and {1} the body of the request, not of the reply; ReadReply masks both.
constexpr std::string_view CAMPAIGN_FAILURE = "OstrevoConnect: Failed to get campaign. Error -> {0}  JSON -> {1}";
constexpr std::string_view CLAIM_FAILURE = "OstrevoConnect: Failed to claim campaign. Error -> {0}  JSON -> {1}";
constexpr std::string_view HISTORY_FAILURE =
    "OstrevoConnect: Failed to get campaign history. Error -> {0}  JSON -> {1}";

/// The id is saved with the game and sent with every request.
constexpr std::size_t MAX_USER_ID_BYTES = 1024;
/// Each one becomes a row of the history popup.
constexpr int MAX_HISTORY_ENTRIES = 1000;

Json BodyWithUserID(const OstrevoConnect::UserID& userID) {
    Json body = Json::Object();
    body.Set("user_id", userID ? Json(*userID) : Json::None());
    return body;
}

// A number is taken as its text, so 42 becomes "42". Anything else that is no text gives no id,
// and so does one of more than 1024 bytes: it is dropped, not cut.
OstrevoConnect::UserID UserIDIn(const Json& envelope) {
    const Json id = envelope["user_id"];
    const bool isUsable = (id.IsText() || id.IsNumber()) && id.ToText().size() <= MAX_USER_ID_BYTES;
    return isUsable ? OstrevoConnect::UserID(id.ToText()) : std::nullopt;
}
}  // namespace

void OstrevoConnectInternal::OnCreate() {
    // A second connection removes itself before the base class runs, so the shared instance goes
    // on pointing to the first.
    if (*baseInstance) return SceneObject::Destroy(Object());
    OstrevoConnect::OnCreate();
    baseInstance = this;
    assetCache = std::make_shared<OstrevoAssetCache>(*this);
    // The answer comes through a callback. A request sent earlier goes out with what
    // _advertisingID holds by then, and an error leaves that as it is.
    Device::RequestAdvertisingId({*this, [this](const std::string& id, const std::string& error) {
                                      if (error.empty()) _advertisingID = id;
                                  }});
    _deviceModel = Device::Current().model;
    _devicePlatform = GetPlatform();
    ObjectRegistry::KeepForever(Object());
}

void OstrevoConnectInternal::OnStart() {
    OstrevoConnect::OnStart();
    L10n::TextBible::SetLanguage(_language);
}

void OstrevoConnectInternal::OnDestroy() {
    // The second connection that OnCreate turned away also comes through here, and must not clear
    // the pointer to the first.
    if (baseInstance->Get() == this) baseInstance = nullptr;
    OstrevoConnect::OnDestroy();
}

// An unknown language changes nothing. A new one goes into the bodies built from now on; a request
// on its way keeps the old.
void OstrevoConnectInternal::language(const std::string& value) {
    if (!L10n::TextBible::IsLanguageAvailable(value)) return Log::Error("Invalid Language");
    _language = value;
}

/// The phones call themselves "iOS" and "Android", which gives the service's "ios" and "android".
std::string OstrevoConnectInternal::GetPlatform() {
    std::string name = Device::Current().platform;
    // Changes A to Z only, whatever the locale: 'O' is 79, and 79 - 65 + 97 is 111, which is 'o'.
    std::ranges::transform(name, name.begin(),
                           [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c; });
    return name;
}

OstrevoConnect::OstrevoConnectError OstrevoConnectInternal::CheckForErrors() const {
    return networkActive() ? OstrevoConnectError::BusyTryAgain : OstrevoConnectError::NoError;
}

// ---- the current campaign

void OstrevoConnectInternal::RequestCampaign(const UserID& userID, OnRequestCampaignCompleted onCompleted,
                                             const std::string& countryCodeOverride) {
    // Remembered even if the request is refused below. An empty code keeps the one before.
    if (!countryCodeOverride.empty()) _testCountryCode = countryCodeOverride;
    // Also forgotten when the call is refused. A request under way does not suffer: it stores its
    // result and passes it on in one go, with no wait between.
    _currentCampaign.reset();
    _currentReward.reset();
    if (networkActive()) return onCompleted(nullptr, userID, OstrevoConnectError::BusyTryAgain, "");
    DoRequestCampaign(userID, std::move(onCompleted));
}

void OstrevoConnectInternal::DoRequestCampaign(const UserID& userID, OnRequestCampaignCompleted onCompleted) {
    const auto readData = [this](const Json& data) {
        _currentCampaign = std::make_shared<OstrevoCampaignInternal>(data);
    };
    const auto complete = [this, userID, onCompleted](const Reply& reply) {
        // A failed reply has no envelope, and the caller gets back the id it came with. Otherwise
        // the id is the one in the reply, which may be none. The campaign is null when the reply
        // held no data, and that is no error.
        if (!reply.envelope) return onCompleted(nullptr, userID, OstrevoConnectError::GetCampaignError, reply.message);
        onCompleted(_currentCampaign, UserIDIn(reply.envelope), OstrevoConnectError::NoError, reply.message);
    };
    Send({CAMPAIGN_PATH, CAMPAIGN_FAILURE, CampaignRequestBody(userID), readData, complete});
}

Json OstrevoConnectInternal::CampaignRequestBody(const UserID& userID) const {
    // Without an id the field is left out here, while a claim or a history request sends it with
    // an empty value.
    Json body = userID && !userID->empty() ? BodyWithUserID(userID) : Json::Object();
    body.Set("model", _deviceModel);
    body.Set("platform", _devicePlatform);
    body.Set("key", CampaignKey());
    body.Set("advertising_id", _advertisingID);
    body.Set("sdk_version", VERSION);
    body.Set("language", _language);
    if (!IsProduction()) body.Set("country", _testCountryCode);
    return body;
}

// ---- claiming its prize

void OstrevoConnectInternal::ClaimCampaignPrize(const UserID& userID, std::shared_ptr<OstrevoCampaign> campaign,
                                                OnClaimCampaignCompleted onCompleted) {
    // The caller may pass this very campaign. It stays alive, as the argument is a shared pointer
    // of its own.
    _currentCampaign.reset();
    if (!campaign) return onCompleted(nullptr, OstrevoConnectError::ClaimCampaignError, "no campaign");
    // Both are ticks in UTC. A campaign that ends at this very tick can still be claimed; a later
    // claim is refused without asking the service.
    if (campaign->end < DateTime::UtcNow().Ticks()) {
        return onCompleted(nullptr, OstrevoConnectError::ClaimCampaignError, "campaign expired");
    }
    if (networkActive()) return onCompleted(nullptr, OstrevoConnectError::BusyTryAgain, "");
    DoClaimCampaign(userID, std::move(campaign), std::move(onCompleted));
}

void OstrevoConnectInternal::DoClaimCampaign(const UserID& userID, std::shared_ptr<OstrevoCampaign> campaign,
                                             OnClaimCampaignCompleted onCompleted) {
    // Or a reply without a prize would hand out the one before.
    _currentReward.reset();
    Json body = BodyWithUserID(userID);
    body.Set("campaign_id", campaign->id);
    AddKeyVersionAndLanguage(body);
    // Holds the campaign until the reply is there, as the reward is made from both.
    const auto readData = [this, campaign](const Json& data) {
        _currentReward = std::make_shared<OstrevoCampaignRewardInternal>(campaign, data);
        _currentCampaign.reset();
    };
    const auto complete = [this, onCompleted](const Reply& reply) {
        // The two are judged apart: the data of the reply decides whether there is a reward, its
        // status whether there is an error.
        onCompleted(_currentReward, reply.ErrorUnlessSuccess(OstrevoConnectError::ClaimCampaignError), reply.message);
    };
    Send({CLAIM_PATH, CLAIM_FAILURE, body, readData, complete});
}

void OstrevoConnectInternal::AddKeyVersionAndLanguage(Json& body) const {
    body.Set("key", CampaignKey());
    body.Set("sdk_version", VERSION);
    body.Set("language", _language);
}

// ---- the prizes claimed so far

void OstrevoConnectInternal::RequestCampaignHistory(const UserID& userID,
                                                    OnRequestCampaignHistoryCompleted onCompleted) {
    _rewardHistory.reset();
    if (networkActive()) return onCompleted(std::nullopt, OstrevoConnectError::BusyTryAgain, "");
    DoGetCampaignHistory(userID, std::move(onCompleted));
}

void OstrevoConnectInternal::DoGetCampaignHistory(const UserID& userID, OnRequestCampaignHistoryCompleted onCompleted) {
    Json body = BodyWithUserID(userID);
    AddKeyVersionAndLanguage(body);
    const auto complete = [this, onCompleted](const Reply& reply) {
        // Still none when the request failed or the reply had no data, so the caller must not
        // expect an empty list then.
        onCompleted(_rewardHistory, reply.ErrorUnlessSuccess(OstrevoConnectError::GetHistoryError), reply.message);
    };
    Send({HISTORY_PATH, HISTORY_FAILURE, body, [this](const Json& data) { ReadHistory(data); }, complete});
}

void OstrevoConnectInternal::ReadHistory(const Json& data) {
    // Tested before memory is reserved for the entries. ReadReply catches what is thrown here and
    // makes it a failed reply.
    if (data.Size() > MAX_HISTORY_ENTRIES) throw std::runtime_error("the history is too long");
    History history;
    history.reserve(static_cast<std::size_t>(data.Size()));
    const auto add = [&](const Json& entry) {
        history.push_back(std::make_shared<OstrevoCampaignHistoryInternal>(entry));
    };
    // The entries may come as an array or as an object. Of an object only the values count: {"a":
    // x, "b": y} gives x and y.
    if (data.IsArray()) {
        for (const Json& entry : data.Elements()) add(entry);
    } else {
        for (const Json::Member& member : data.Members()) add(member.value);
    }
    // Only when every entry could be read. If one throws, _rewardHistory stays none and no half
    // list is handed out.
    _rewardHistory = std::move(history);
}

// ---- what all requests share

const std::string& OstrevoConnectInternal::Host() const {
    const std::string& own = IsProduction() ? _hostProduction : _hostTest;
    return own.empty() ? *CampaignServerAddress::host : own;
}

std::string OstrevoConnectInternal::UrlOf(std::string_view path) const {
    std::string_view host = Host();
    // Without a host, the first word of the path would be taken for one.
    if (host.empty()) return {};
    // The path begins with a slash of its own, so "shop/" is cut to "shop". Only the view gets
    // shorter, not the stored host.
    if (host.ends_with('/')) host.remove_suffix(1);
    // A host that names its scheme keeps it.
    const std::string_view scheme = host.find("://") == host.npos ? "https://" : "";
    // The inner call fills in the path, the outer one joins the three parts. The path is known
    // only at run time, which fmt has to be told.
    return fmt::format("{}{}{}", scheme, host, fmt::format(fmt::runtime(path), Text::UrlEscape(_gameName)));
}

// The callers have made sure that no request is running, as there is room for one only.
void OstrevoConnectInternal::Send(Request request) {
    _hasResponse = false;
    _request = StartRoutine(RunRequest(std::move(request)));
}

Routine OstrevoConnectInternal::RunRequest(Request request) {
    // Shared, as the response may come when this routine is gone.
    const auto slot = std::make_shared<std::optional<OstrevoWebResponse>>();
    OstrevoWeb::SendWebRequest(
        OstrevoWebRequest::Post(UrlOf(request.path), request.body.ToJson()),
        IOstrevoWebFramework::OnResponse::Unowned([slot](const OstrevoWebResponse& response) { *slot = response; }));
    co_await WaitUntil([response = slot.get()] { return response->has_value(); });
    // Before complete, not after it: a callback that sends the next request has Send set this to
    // false again, and that must stand.
    _hasResponse = true;
    // The reply is read first, as it is the argument. So readData has filled the members by the
    // time complete looks at them.
    request.complete(ReadReply(request, **slot));
}

// Turns each outcome into a Reply. A failure is logged once and has an empty envelope, by which
// complete can tell it.
OstrevoConnectInternal::Reply OstrevoConnectInternal::ReadReply(const Request& request,
                                                                const OstrevoWebResponse& response) {
    // Made from what was sent, as the service may repeat parts of it in its answer. Log lines and
    // the messages for the caller both go through it.
    const SecretMask mask(request.body);
    const auto fail = [&](const std::string& problem, const std::string& message) {
        Log::Error(fmt::format(fmt::runtime(request.failureFormat), mask.Apply(problem), mask.Body()));
        return Reply{{}, mask.Apply(message)};
    };
    if (response.IsHttpError())
        return fail(fmt::format("HTTP: {} {}", response.StatusCode, response.Data), response.Data);
    if (response.IsNetworkError()) return fail("NetworkError", response.Data);
    // Bad JSON, a reply that is no object and whatever runtime error readData throws all end in
    // the one catch below.
    try {
        const Json envelope = Json::Parse(response.Data);
        if (!envelope.IsObject()) throw std::runtime_error("the reply is no JSON object");
        // When the data is missing or empty nothing is stored, and the results stay as they were
        // cleared before sending.
        if (envelope["data"].Size() > 0) request.readData(envelope["data"]);
        return {envelope, mask.Apply(envelope["message"].AsText())};
    } catch (const std::runtime_error& problem) {
        const std::string text = fmt::format("Unreadable reply ({}): {}", response.StatusDescription, problem.what());
        return fail(text, text);
    }
}

OstrevoConnect::OstrevoConnectError OstrevoConnectInternal::Reply::ErrorUnlessSuccess(OstrevoConnectError error) const {
    // Must match to the letter: "success" would count as an error. An empty envelope does not
    // match either, so a failed request gives the caller's own error.
    return envelope["status"].AsText() == "SUCCESS" ? OstrevoConnectError::NoError : error;
}

// ---- redeeming

void OstrevoConnectInternal::RedeemPrizeCode(const OstrevoCampaignReward& reward) {
    InternalRedeemPrizeCode(reward.redemptionURL, reward.redemptionCode);
}

void OstrevoConnectInternal::RedeemPrizeCode(const OstrevoCampaignHistory& historicalReward) {
    InternalRedeemPrizeCode(historicalReward.redemptionURL, historicalReward.redemptionCode);
}

void OstrevoConnectInternal::InternalRedeemPrizeCode(const std::string& url, const std::string& code) {
    // First of all, so that the player has the code even if there is no page or it is refused.
    Device::SetClipboard(code);
    if (!OstrevoMedia::IsGiven(url)) return;
    // Both tests here: WebLink would log the address that it refuses, and that may hold the user id.
    if (!Http::IsSecure(url) || !WebLink::IsSafe(url))
        return Log::Error("OstrevoConnect: The redemption page has no secure web address");
    WebLink::Open(url);
}

void OstrevoConnectInternal::ClearCache() { assetCache->ClearCache(); }

}  // namespace KorvaneOstrevoSDK
