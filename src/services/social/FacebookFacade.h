#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"
#include "platform/base/PerRun.h"
#include "platform/io/Json.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"

class IFacebookBackend;

/// The player's account at the social network. The game only initialises it, which analytics waits for; nothing logs
/// in. Failures are logged, and completions come all the same.
class FacebookFacade final : public WithInstance<FacebookFacade>, public InitialisationProxy::ITarget {
public:
    // ---- initialising

    /// For a facade set to MANUAL, or when no scene has one.
    static void ManualInitialize(Callback<> onComplete);
    /// The first backend stays. The facade then does not initialise by itself: call InitFacebook.
    static void InitFacade(Ref<IFacebookBackend> backend);
    static void InitFacebook(Callback<> onComplete);
    static bool _pInitAdvertiserTrackingEnabled() {
        return _pInstance() && _pInstance()->_initAdvertiserTrackingEnabled;
    }
    static void SetAdvertiserTrackingEnabled(bool isEnabled);

    // ---- the account

    static std::vector<std::string> _pExtendedPermissions();
    static void Login(Callback<> callback, bool isRefreshUserInfo, bool isRefreshFriends);
    /// What is known of the user stays.
    static void Logout();
    static bool _pIsLoggedIn();
    /// As it was at the end of the last login.
    static std::optional<std::string> _pAccessToken() { return _accessToken; }

    /// There is no user info while this runs, nor after it has failed.
    static void RefreshUserInfo(Callback<> callback);
    static bool _pIsUserInfoValid() { return static_cast<bool>(*_userInfo); }
    static std::string GetUserInfo(std::string_view infoKey, std::string_view defaultValue);
    static std::string _pUserId() { return _userId; }
    static std::string _pUserName() { return GetUserInfo("name", "no user"); }

    /// The same for the ids of the friends.
    static void RefreshFriends(Callback<> callback);
    static bool _pIsFriendsListValid() { return _friends->has_value(); }
    static const std::optional<std::vector<std::string>>& _pFriendsList() { return _friends; }
    static int _pFriendsCount();
    static std::string _pFriendsListCsv();

    static void Share(const std::string& name, const std::string& caption, const std::string& summary,
                      const std::string& url, const std::string& image, Callback<bool> callback);
    static void Invite(const std::string& title, const std::string& message, Callback<bool> callback);

    // ---- start-up

    InitialisationState _pInitialisationState() const override { return _initState; }
    void _pInitialisationState(InitialisationState state) override { _initState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override { return _initState; }

    void OnCreate() override;
    void OnStart() override;

private:
    static constexpr const char* LOG_TAG = "[FacebookFacade] ";

    /// Initialises if this is the moment for it, and answers whether it did.
    static bool CheckInit(TovixEngine::EInitializeType checkType, Callback<> onComplete);
    static void Initialise(Callback<> onComplete);
    /// With an error line when there is none.
    static bool RequireBackend();
    static void OnLoginEnded(Callback<> callback, bool isRefreshUserInfo, bool isRefreshFriends);
    /// None, with a log line, when the reply has no data.
    static Json DataOf(const Json& reply);
    static void StoreUserInfo(const Json& reply);
    static void StoreFriends(const Json& reply);

    static inline PerRun<Ref<IFacebookBackend>> _backend;
    static inline PerRun<std::optional<std::string>> _accessToken;
    static inline PerRun<Json> _userInfo;
    static inline PerRun<std::string> _userId;
    static inline PerRun<std::optional<std::vector<std::string>>> _friends;

    /// With INIT_FACADE, its job must come before that of analytics, or start-up never ends.
    TovixEngine::EInitializeType _initType = TovixEngine::EInitializeType::START;
    std::vector<std::string> _extendedPermissions;
    bool _initAdvertiserTrackingEnabled = false;
    InitialisationState _initState = InitialisationState::WAITING_TO_START;

    FIELDS(Component, _initType, _extendedPermissions, _initAdvertiserTrackingEnabled)
};
