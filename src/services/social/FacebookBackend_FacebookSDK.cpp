/*
 * Carries out the backend's calls on the platform's SocialNetwork and wraps query replies as
 * either data or an error. Initialising starts the network, then renews the access token if a
 * login is still in place. The queries for the user and for friends share Ask and differ in the
 * function that picks the wanted parts from the result.
 */
#include "services/social/FacebookBackend_FacebookSDK.h"

#include <algorithm>

#include "platform/base/Log.h"

namespace {
// Copies only the fields that came back, so a user without an e-mail gets no such key.
Json ReadUserInfo(const Json& result) {
    Json info = Json::Object();
    for (const char* key : {"id", "name", "first_name", "last_name", "email"}) {
        if (result[key]) info.Set(key, result[key]);
    }
    return info;
}

// Flattens the entries to a plain list of ids. Entries whose id reads as empty text are left out.
Json ReadFriendIds(const Json& result) {
    Json ids = Json::Array();
    for (const Json& entry : result["data"].Elements()) {
        if (const std::string id = entry["id"].AsText(); !id.empty()) ids.Add(id);
    }
    return ids;
}
}  // namespace

void FacebookBackend_FacebookSDK::InitFacebook(Callback<> onComplete) {
    SocialNetwork::Current().Initialise(Callback<>(*this, [onComplete] {
        SocialNetwork& network = SocialNetwork::Current();
        // A failed start completes in the same way as a good one, so the callback alone does not
        // tell them apart.
        if (!network.IsInitialised()) return onComplete();
        network.ActivateApp();
        if (!network.IsLoggedIn()) return onComplete();
        network.RefreshAccessToken(onComplete);
    }));
}

void FacebookBackend_FacebookSDK::Login(const std::vector<std::string>& permissions, Callback<> callback) {
    if (!_pIsInitialised()) return callback();
    const auto isToPublish = [](const std::string& permission) {
        return permission.find("publish") != permission.npos;
    };
    // One publishing permission sends the whole list to the publish login: "email" with
    // "publish_actions" goes there, "email" alone goes to the read login.
    if (std::ranges::any_of(permissions, isToPublish)) {
        SocialNetwork::Current().LogInWithPublishPermissions(permissions, std::move(callback));
    } else {
        SocialNetwork::Current().LogInWithReadPermissions(permissions, std::move(callback));
    }
}

void FacebookBackend_FacebookSDK::GetUserInfo(DOnReply callback) {
    Ask("me?fields=id,name,first_name,last_name,email", ReadUserInfo, std::move(callback));
}

void FacebookBackend_FacebookSDK::GetFriends(DOnReply callback) {
    Ask("me/friends", ReadFriendIds, std::move(callback));
}

void FacebookBackend_FacebookSDK::Ask(const std::string& query, Json (*readData)(const Json&), DOnReply callback) {
    const auto onReply = [readData, callback](const SocialNetwork::Reply& reply) {
        // readData runs only on a reply without an error, so the readers need no error handling of
        // their own.
        callback(CheckResultForErrors(reply) ? ErrorReply(reply.error) : DataReply(readData(reply.result)));
    };
    SocialNetwork::Current().Get(query, {*this, onReply});
}

void FacebookBackend_FacebookSDK::Share(const std::string&, const std::string&, const std::string&, const std::string&,
                                        const std::string&, Callback<bool> callback) {
    Log::Error("Share not implemented");
    callback(false);
}

void FacebookBackend_FacebookSDK::Invite(const std::string&, const std::string&, Callback<bool> callback) {
    Log::Error("Invite not implemented");
    callback(false);
}

void FacebookBackend_FacebookSDK::SetAdvertiserTrackingEnabled(bool isEnabled) {
    SocialNetwork::Current().SetAdvertiserTrackingEnabled(isEnabled);
}
