/*
 * Maps the backend interface onto SocialNetwork::Current(), looked up at the time of the call, so
 * the login state and the token are what the network reports at that moment. Simple calls are
 * passed on right here, while queries go through Ask.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/object/Referable.h"
#include "platform/services/SocialNetwork.h"
#include "services/social/IFacebookBackend.h"

/// The backend over the platform's SocialNetwork. It has no state of its own.
class FacebookBackend_FacebookSDK final : public IFacebookBackend, public Referable {
public:
    // Nothing to prepare: the network is started in InitFacebook.
    void InitBackend() override {}
    void InitFacebook(Callback<> onComplete) override;
    bool _pIsInitialised() const { return SocialNetwork::Current().IsInitialised(); }

    void Login(const std::vector<std::string>& permissions, Callback<> callback) override;
    void Logout() override { SocialNetwork::Current().LogOut(); }
    bool _pIsLoggedIn() const override { return SocialNetwork::Current().IsLoggedIn(); }
    std::optional<std::string> _pAccessToken() const override { return SocialNetwork::Current().AccessToken(); }

    void GetUserInfo(DOnReply callback) override;
    void GetFriends(DOnReply callback) override;
    // Any error text makes the reply a failure. The result beside it is not looked at.
    static bool CheckResultForErrors(const SocialNetwork::Reply& result) { return !result.error.empty(); }

    /// Neither is supported: an error line, and false.
    void Share(const std::string&, const std::string&, const std::string&, const std::string&, const std::string&,
               Callback<bool> callback) override;
    void Invite(const std::string&, const std::string&, Callback<bool> callback) override;

    // Empty whatever the arguments, so no replacement address is offered.
    std::optional<std::string> OverrideProfilePicUrl(const std::string&, const std::string&, bool) override {
        return {};
    }
    void SetAdvertiserTrackingEnabled(bool isEnabled) override;

private:
    // readData is a plain function pointer and cannot capture anything, so it has to work from the
    // result alone.
    void Ask(const std::string& query, Json (*readData)(const Json& result), DOnReply callback);
};
