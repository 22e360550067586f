#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/io/Json.h"
#include "platform/object/Callback.h"

/// What the FacebookFacade works through.
class IFacebookBackend {
public:
    /// An object with either "data" or the text "error".
    using DOnReply = Callback<const Json&>;

    virtual ~IFacebookBackend() = default;
    /// Once, as it is installed.
    virtual void InitBackend() = 0;
    /// Completes once, also when it fails; so does Login.
    virtual void InitFacebook(Callback<> onComplete) = 0;
    virtual void Login(const std::vector<std::string>& permissions, Callback<> callback) = 0;
    virtual void Logout() = 0;
    virtual bool _pIsLoggedIn() const = 0;
    virtual std::optional<std::string> _pAccessToken() const = 0;
    /// The data has those of "id", "name", "first_name", "last_name" and "email" that are known.
    virtual void GetUserInfo(DOnReply callback) = 0;
    /// The data is a list of ids.
    virtual void GetFriends(DOnReply callback) = 0;
    virtual void Share(const std::string& name, const std::string& caption, const std::string& summary,
                       const std::string& url, const std::string& image, Callback<bool> callback) = 0;
    virtual void Invite(const std::string& title, const std::string& message, Callback<bool> callback) = 0;
    virtual std::optional<std::string> OverrideProfilePicUrl(const std::string& facebookId, const std::string& type,
                                                             bool isRedirect) = 0;
    virtual void SetAdvertiserTrackingEnabled(bool isEnabled) = 0;

protected:
    static Json DataReply(Json data) { return Reply("data", std::move(data)); }
    static Json ErrorReply(const std::string& error) { return Reply("error", error); }

private:
    static Json Reply(const char* key, Json value) {
        Json reply = Json::Object();
        reply.Set(key, std::move(value));
        return reply;
    }
};
