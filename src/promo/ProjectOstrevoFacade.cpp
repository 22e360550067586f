/*
 * Keeps the game's view of the campaign, the player's id and the prize history in step with the
 * connection. Start-up asks for the campaign, then for the history, and then marks the facade as
 * initialised; from there OnUpdate repeats the campaign request on a timer. A claim is followed by
 * a new history request. Answers are stored through the Set methods, which raise the events.
 * Requests that fail or cannot be sent still call their completion, since start-up and the refresh
 * wait for it.
 */
#include "promo/ProjectOstrevoFacade.h"

#include <string_view>
#include <utility>

#include <fmt/format.h>

#include "core/singletons/Facades.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/io/Text.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "promo/models/OstrevoCampaign.h"
#include "promo/text/TextBible.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(ProjectOstrevoFacade)

namespace {
using Connection = KorvaneOstrevoSDK::OstrevoConnect;
using ConnectError = Connection::OstrevoConnectError;

constexpr std::string_view LOG_TAG = "[ProjectOstrevoFacade] ";

void LogFacadeError(std::string_view text) { Log::Error(fmt::format("{}{}", LOG_TAG, text)); }

/// Logs the error, if there is one.
bool HasSucceeded(std::string_view step, ConnectError error, std::string_view message) {
    if (error != ConnectError::NoError)
        LogFacadeError(fmt::format("{}: Error: {}: {}", step, EnumText(error), message));
    return error == ConnectError::NoError;
}

/// Logs it when there is none.
Ref<Connection> ConnectionFor(std::string_view step) {
    const Ref<Connection> connection = *Connection::instance;
    if (!connection) LogFacadeError(fmt::format("{}: No OstrevoConnect instance", step));
    return connection;
}

// The stored values are plain texts in which empty stands for none, and the setters write none
// back as empty.
std::optional<std::string> NoneIfEmpty(const std::string& text) {
    return text.empty() ? std::nullopt : std::optional(text);
}
}  // namespace

bool& ProjectOstrevoFacade::_enableScheduledRefresh() {
    // The struct gives the switch its initial true.
    struct Switch {
        bool isOn = true;
    };
    static PerRun<Switch> refresh;
    return refresh->isOn;
}

bool ProjectOstrevoFacade::_pIsInitialized() { return _pInstance() && _pInstance()->_isInitialized; }

// Goes by the stored id, not by _campaign, so this can be true while _pCampaign() still gives
// null.
bool ProjectOstrevoFacade::_pHasCampaign() { return _pInstance() && _pInstance()->_pCampaignID(); }

std::shared_ptr<ProjectOstrevoFacade::Campaign> ProjectOstrevoFacade::_pCampaign() {
    return _pInstance() ? _pInstance()->_campaign : nullptr;
}

std::optional<ProjectOstrevoFacade::History> ProjectOstrevoFacade::_pCampaignHistory() {
    return _pInstance() ? _pInstance()->_campaignHistory : std::nullopt;
}

std::optional<std::string> ProjectOstrevoFacade::_pUserID() { return NoneIfEmpty(_userID._pValue()); }

std::optional<std::string> ProjectOstrevoFacade::_pCampaignID() { return NoneIfEmpty(_campaignID._pValue()); }

void ProjectOstrevoFacade::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) {
        LogFacadeError("Singleton instance already exists");
        return SceneObject::Destroy(*this);
    }
}

// ---- start-up

void ProjectOstrevoFacade::OnStartInitialising() {
    // State and timer are set before Init, which completes within the call when there is no
    // connection. Set afterwards, they would overwrite FINISHED and start-up would wait for the
    // time-out.
    _initState = InitialisationState::INITIALISING;
    _initTimer = _initTimeoutSecs;
    FollowGameLanguage();
    LocalisationFacade::_pOnTextRefresh().Add<&ProjectOstrevoFacade::FollowGameLanguage>(*this);
    Init({*this, [this] { _initState = InitialisationState::FINISHED; }});
}

InitialisationState ProjectOstrevoFacade::OnUpdateInitialising() {
    if (_initState != InitialisationState::INITIALISING) return _initState;
    _initTimer -= Clock::Delta();
    if (_initTimer <= 0) {
        LogFacadeError("OnUpdateInitialising: Timed out");
        // Ends the wait but not the requests: _isInitialized stays false until Init's chain
        // completes, and a late answer still raises _OnInitialized. With the default of 10 seconds
        // and updates of 0.5 seconds, this happens on the 20th update.
        _initState = InitialisationState::FINISHED;
    }
    return _initState;
}

void ProjectOstrevoFacade::Init(const Callback<>& onComplete) {
    // The flag is set before the event, so listeners already find the facade initialised. It means
    // that the first requests are over, not that they succeeded.
    const Callback<> finish(*this, [this, onComplete] {
        _isInitialized = true;
        _OnInitialized->Raise();
        onComplete();
    });
    if (!ConnectionFor("Init")) return finish();
    // The history has to wait for the campaign's answer, which may bring the user id that the
    // history request sends.
    RequestCampaign({*this, [this, finish] {
                         _refreshTimer = _refreshPeriodSecs;
                         RequestCampaignHistory(finish);
                     }});
}

void ProjectOstrevoFacade::FollowGameLanguage() {
    const Ref<LocalisationFacade> game = Facades<LocalisationFacade>::Instance();
    const Ref<Connection> connection = *Connection::instance;
    if (!game || !connection) return;
    // The columns of the campaigns' texts are named by the game's codes, in small letters.
    const std::string column = Text::LowerCase(game->language());
    // A language without a column leaves the previous one in place, both in the connection and in
    // TextBible, so the two stay alike. For example, "DE" is looked up as "de".
    if (!L10n::TextBible::IsLanguageAvailable(column)) return;
    connection->language(column);
    L10n::TextBible::SetLanguage(column);
}

// ---- the refresh

void ProjectOstrevoFacade::OnUpdate() {
    Component::OnUpdate();
    if (!_isInitialized) return;
    if (_refreshTimer > 0) _refreshTimer -= Clock::Delta();
    // The timer is reset when the answer comes, so with a period of 60 seconds and an answer after
    // 3, refreshes start about 63 seconds apart. While the switch is off the timer stays run down,
    // and turning it on starts a refresh at the next update.
    if (_refreshTimer <= 0 && !_isRefreshing && _enableScheduledRefresh()) DoScheduledRefresh();
}

void ProjectOstrevoFacade::DoScheduledRefresh() {
    // Must be set before the request: without a host the completion runs inside the call, and
    // setting the flag afterwards would block later refreshes for good.
    _isRefreshing = true;
    RequestCampaign({*this, [this] {
                         _isRefreshing = false;
                         _refreshTimer = _refreshPeriodSecs;
                     }});
}

// ---- requests

void ProjectOstrevoFacade::RequestCampaign(const Callback<>& onComplete) {
    const Ref<Connection> connection = ConnectionFor("RequestCampaign");
    if (!connection || !connection->hasHost()) return onComplete();
    const auto onAnswer = [this, onComplete](std::shared_ptr<Campaign> campaign, const Connection::UserID& userID,
                                             ConnectError error, const std::string& message) {
        if (!HasSucceeded("RequestCampaign.OnRequestCampaignComplete", error, message)) return onComplete();
        // Without a user id the campaign is dropped too, and the earlier campaign and id remain.
        if (!userID || userID->empty()) {
            LogFacadeError("RequestCampaign.OnRequestCampaignComplete: No userID returned");
        } else {
            // The id goes first, because SetCampaign may raise _OnCampaignChanged and its
            // listeners should find the new id.
            SetUserID(*userID);
            SetCampaign(std::move(campaign));
        }
        onComplete();
    };
    connection->RequestCampaign(_pUserID(), {*this, onAnswer}, "");
}

void ProjectOstrevoFacade::RequestCampaignHistory(const Callback<>& onComplete) {
    const Ref<Connection> connection = ConnectionFor("RequestCampaignHistory");
    if (!connection || !connection->hasHost()) return onComplete();
    const auto onAnswer = [this, onComplete](std::optional<History> history, ConnectError error,
                                             const std::string& message) {
        if (HasSucceeded("RequestCampaignHistory.OnRequestCampaignHistoryCompleted", error, message)) {
            SetCampaignHistory(std::move(history));
        }
        onComplete();
    };
    connection->RequestCampaignHistory(_pUserID(), {*this, onAnswer});
}

void ProjectOstrevoFacade::ClaimCampaignPrize(OnClaimed onComplete) {
    if (_pInstance()) return _pInstance()->ClaimCampaignPrizeInternal(onComplete);
    LogFacadeError("ClaimCampaignPrize: No singleton instance");
    onComplete(nullptr);
}

void ProjectOstrevoFacade::ClaimCampaignPrizeInternal(const OnClaimed& onComplete) {
    const Ref<Connection> connection = ConnectionFor("ClaimCampaignPrizeInternal");
    if (!connection) return onComplete(nullptr);
    const auto onAnswer = [this, onComplete](std::shared_ptr<Reward> reward, ConnectError error,
                                             const std::string& message) {
        if (!HasSucceeded("ClaimCampaignPrizeInternal.OnClaimCampaignComplete", error, message)) {
            return onComplete(nullptr);
        }
        // The prize is handed on even if this request fails, as RequestCampaignHistory completes
        // either way.
        RequestCampaignHistory({*this, [onComplete, reward] { onComplete(reward); }});
    };
    connection->ClaimCampaignPrize(_pUserID(), _campaign, {*this, onAnswer});
}

void ProjectOstrevoFacade::SetUserID(const std::string& id) {
    if (_pUserID() != id) _pUserID(id);
}

void ProjectOstrevoFacade::SetCampaign(std::shared_ptr<Campaign> campaign) {
    _campaign = std::move(campaign);
    const std::optional<std::string> id = _campaign ? NoneIfEmpty(_campaign->id) : std::nullopt;
    // The new object is kept even when its id is the stored one, but no event follows. If the last
    // run stored "a", a first answer with "a" is silent, while "b" or no campaign raises the
    // event.
    if (id == _pCampaignID()) return;
    _pCampaignID(id);
    _OnCampaignChanged->Raise();
}

void ProjectOstrevoFacade::SetCampaignHistory(std::optional<History> history) {
    _campaignHistory = std::move(history);
    _OnCampaignHistoryChanged->Raise();
}
