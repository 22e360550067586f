/*
 * Gives the game one static way into Facebook: it starts a backend, logs in, and caches the token,
 * user info and friends that come back. Initialising can be triggered from OnCreate, OnStart, the
 * start-up job or ManualInitialize, and CheckInit lets through only the trigger that matches the
 * configured type. A login then runs the optional refreshes, user info before friends, and the
 * caller's callback comes at the end of that chain. Methods that take a callback still call it
 * when there is no backend.
 */
#include "services/social/FacebookFacade.h"

#include <fmt/format.h>

#include "core/helpers/TextExtensions.h"
#include "platform/base/Log.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "services/social/FacebookBackend_FacebookSDK.h"

REGISTER(FacebookFacade)

using TovixEngine::EInitializeType;

// ---- initialising

void FacebookFacade::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) {
        Log::Error(fmt::format("{}Singleton instance already exists", LOG_TAG));
        SceneObject::Destroy(*this);
        // Leaves before KeepForever and CheckInit, so a duplicate is neither kept nor initialises
        // anything from here.
        return;
    }
    ObjectRegistry::KeepForever(Object());
    CheckInit(EInitializeType::AWAKE, {});
}

void FacebookFacade::OnStart() {
    Component::OnStart();
    CheckInit(EInitializeType::START, {});
}

void FacebookFacade::OnStartInitialising() {
    _initState = InitialisationState::INITIALISING;
    const Callback<> finish(*this, [this] { _initState = InitialisationState::FINISHED; });
    // When CheckInit declines, for example because another type is configured, nobody will call
    // finish, so it is called here and the job does not stay INITIALISING. Otherwise the job ends
    // when the backend has answered.
    if (!CheckInit(EInitializeType::INIT_FACADE, finish)) finish();
}

void FacebookFacade::ManualInitialize(Callback<> onComplete) {
    // Passed as a copy, because onComplete is still needed below if the check declines.
    if (CheckInit(EInitializeType::MANUAL, onComplete)) return;
    Log::Error(fmt::format("{}ManualInitialize: Invalid manual init", LOG_TAG));
    onComplete();
}

bool FacebookFacade::CheckInit(EInitializeType checkType, Callback<> onComplete) {
    // Without an instance there is no configured type to read, and only a MANUAL check can pass.
    const EInitializeType configured = _pInstance() ? _pInstance()->_initType : EInitializeType::MANUAL;
    // The backend is set before the network has answered, so a second attempt is also turned down
    // while the first is still under way.
    if (*_backend || checkType != configured) return false;
    Initialise(std::move(onComplete));
    return true;
}

void FacebookFacade::Initialise(Callback<> onComplete) {
    // Static, because the facade goes on using the backend through _backend long after this call
    // has returned.
    static PerRun<FacebookBackend_FacebookSDK> networkBackend;
    InitFacade(&*networkBackend);
    InitFacebook(std::move(onComplete));
}

void FacebookFacade::InitFacade(Ref<IFacebookBackend> backend) {
    if (*_backend) return Log::Error(fmt::format("{}InitFacade: Already initialized", LOG_TAG));
    if (!backend) return Log::Error(fmt::format("{}InitFacade: Must specify backend", LOG_TAG));
    _backend = backend;
    backend->InitBackend();
}

void FacebookFacade::InitFacebook(Callback<> onComplete) {
    if (!*_backend) {
        Log::Error(fmt::format("{}InitFacebook: No backend", LOG_TAG));
        return onComplete();
    }
    (*_backend)->InitFacebook(Callback<>::Unowned([onComplete] {
        // The tracking choice is applied once the network's initialisation has come back, and
        // before the caller hears of it.
        SetAdvertiserTrackingEnabled(_pInitAdvertiserTrackingEnabled());
        onComplete();
    }));
}

bool FacebookFacade::RequireBackend() {
    if (*_backend) return true;
    Log::Error(fmt::format("{}No backend", LOG_TAG));
    return false;
}

void FacebookFacade::SetAdvertiserTrackingEnabled(bool isEnabled) {
    if (RequireBackend()) (*_backend)->SetAdvertiserTrackingEnabled(isEnabled);
}

// ---- the account

std::vector<std::string> FacebookFacade::_pExtendedPermissions() {
    return _pInstance() ? _pInstance()->_extendedPermissions : std::vector<std::string>();
}

// Does not go through RequireBackend, so asking before initialisation gives false without an error
// line.
bool FacebookFacade::_pIsLoggedIn() { return *_backend && (*_backend)->_pIsLoggedIn(); }

void FacebookFacade::Login(Callback<> callback, bool isRefreshUserInfo, bool isRefreshFriends) {
    if (!RequireBackend()) return callback();
    (*_backend)->Login(_pExtendedPermissions(),
                       Callback<>::Unowned([=] { OnLoginEnded(callback, isRefreshUserInfo, isRefreshFriends); }));
}

void FacebookFacade::OnLoginEnded(Callback<> callback, bool isRefreshUserInfo, bool isRefreshFriends) {
    // Read before the login is checked, so after a failed login the cached token is also whatever
    // the backend now reports.
    _accessToken = (*_backend)->_pAccessToken();
    if (!_pIsLoggedIn()) {
        Log::Warning(fmt::format("{}Login failed", LOG_TAG));
        return callback();
    }
    // The chain is built from its end. With both flags set the order is user info, friends,
    // callback. With only isRefreshFriends it starts at the friends, and with neither this is the
    // callback itself. A refresh that fails still calls on, so it does not break the chain.
    const Callback<> afterUserInfo =
        isRefreshFriends ? Callback<>::Unowned([callback] { RefreshFriends(callback); }) : callback;
    if (isRefreshUserInfo) {
        RefreshUserInfo(afterUserInfo);
    } else {
        afterUserInfo();
    }
}

void FacebookFacade::Logout() {
    if (RequireBackend()) (*_backend)->Logout();
}

// Unwraps a reply for the two Store methods. An error is logged and gives an empty Json, while
// missing data gets a warning. In both cases the callers' check on the returned value stops them
// before they store anything.
Json FacebookFacade::DataOf(const Json& reply) {
    if (reply["error"]) {
        Log::Error(reply["error"].ToText());
        return {};
    }
    if (!reply["data"]) Log::Warning(fmt::format("{}Unexpected response data", LOG_TAG));
    return reply["data"];
}

void FacebookFacade::RefreshUserInfo(Callback<> callback) {
    // Cleared before asking, so a refresh that fails leaves no outdated info behind.
    _userInfo = Json();
    if (!RequireBackend()) return callback();
    (*_backend)->GetUserInfo(IFacebookBackend::DOnReply::Unowned([callback](const Json& reply) {
        StoreUserInfo(reply);
        callback();
    }));
}

void FacebookFacade::StoreUserInfo(const Json& reply) {
    const Json data = DataOf(reply);
    if (!data) return;
    _userInfo = data;
    _userId = data["id"].AsText();
}

std::string FacebookFacade::GetUserInfo(std::string_view infoKey, std::string_view defaultValue) {
    return (*_userInfo)[infoKey].AsText(defaultValue);
}

void FacebookFacade::RefreshFriends(Callback<> callback) {
    // Makes the list unset rather than empty, and it stays so if the request fails.
    _friends->reset();
    if (!RequireBackend()) return callback();
    (*_backend)->GetFriends(IFacebookBackend::DOnReply::Unowned([callback](const Json& reply) {
        StoreFriends(reply);
        callback();
    }));
}

void FacebookFacade::StoreFriends(const Json& reply) {
    const Json data = DataOf(reply);
    if (!data) return;
    if (!data.IsArray()) return Log::Warning(fmt::format("{}Unexpected friends data", LOG_TAG));
    // Created only now that the data is known to be an array. From here on the list counts as
    // loaded, even if no entry is accepted.
    std::vector<std::string>& friends = _friends->emplace();
    for (int i = 0; i < data.Size(); ++i) {
        // A bad entry costs only itself: from "7", 5, "9" the list gets "7" and "9", with a
        // warning for friend[1].
        if (data[i].IsText()) {
            friends.push_back(data[i].AsText());
        } else {
            Log::Warning(fmt::format("{}Not adding friend[{}]", LOG_TAG, i));
        }
    }
}

// 0 stands both for a list without friends and for one that is not valid, so a caller who needs
// the difference has to ask _pIsFriendsListValid.
int FacebookFacade::_pFriendsCount() { return _pIsFriendsListValid() ? static_cast<int>(_pFriendsList()->size()) : 0; }

// The ids "7" and "9" give "7,9". An invalid list gives empty text.
std::string FacebookFacade::_pFriendsListCsv() {
    return _pIsFriendsListValid() ? Extensions::StringJoin(*_pFriendsList(), ",") : std::string();
}

void FacebookFacade::Share(const std::string& name, const std::string& caption, const std::string& summary,
                           const std::string& url, const std::string& image, Callback<bool> callback) {
    // The backend takes over the callback and with it the duty to answer. Without one this is only
    // a warning, not the error of RequireBackend, and the answer is false.
    if (*_backend) return (*_backend)->Share(name, caption, summary, url, image, std::move(callback));
    Log::Warning("Initialise Facebook facade before sharing.");
    callback(false);
}

void FacebookFacade::Invite(const std::string& title, const std::string& message, Callback<bool> callback) {
    if (*_backend) return (*_backend)->Invite(title, message, std::move(callback));
    Log::Warning("Initialise Facebook facade before inviting.");
    callback(false);
}
