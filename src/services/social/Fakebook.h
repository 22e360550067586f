#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/object/Component.h"
#include "services/social/IFacebookBackend.h"

/// A social network out of a text, for trying logins. Hand it to FacebookFacade::InitFacade before that initialises.
///
///     {"users": [{"id": "1", "name": "Ada", "pic": "ada.png"}, ...], "friends": [{"userA": "1", "userB": "2"}]}
class Fakebook final : public Component, public IFacebookBackend {
public:
    struct User {
        std::string _id, _name, _picUrl;
    };
    using UserPtr = std::shared_ptr<const User>;
    struct Friendship {
        UserPtr _userA, _userB;
    };

    void Init();
    /// Passes over whatever is malformed.
    void InitData(const Json& document);
    UserPtr FindUserById(std::string_view id) const;
    /// In any case of letters.
    UserPtr FindUserByName(std::string_view name) const;
    std::vector<UserPtr> BuildFriendsList(const UserPtr& user) const;
    /// An empty name changes nothing; an unknown one logs out.
    void Login(std::string_view username);

    void InitBackend() override { Init(); }
    void InitFacebook(Callback<> onComplete) override { onComplete(); }
    void Login(const std::vector<std::string>& permissions, Callback<> callback) override;
    void Logout() override { _currUser = nullptr; }
    bool _pIsLoggedIn() const override { return _currUser != nullptr; }
    std::optional<std::string> _pAccessToken() const override { return {}; }
    void GetUserInfo(DOnReply callback) override;
    void GetFriends(DOnReply callback) override;
    /// Neither of the two ever answers.
    void Share(const std::string&, const std::string&, const std::string&, const std::string&, const std::string&,
               Callback<bool>) override {}
    void Invite(const std::string&, const std::string&, Callback<bool>) override {}
    std::optional<std::string> OverrideProfilePicUrl(const std::string& facebookId, const std::string& type,
                                                     bool isRedirect) override;
    void SetAdvertiserTrackingEnabled(bool) override {}

private:
    static constexpr const char* EMAIL_DOMAIN = "@example.invalid";

    void AddUser(const Json& entry);
    void AddFriendship(const Json& entry);

    /// The name of a text resource.
    std::string _initDataSrc;
    /// Who logs in.
    std::string _username;
    std::vector<UserPtr> _users;
    std::vector<Friendship> _friendships;
    UserPtr _currUser;

    FIELDS(Component, _initDataSrc, _username)
};
