#include "services/social/Fakebook.h"

#include <algorithm>

#include "core/json/JsonExtensions.h"
#include "platform/base/Log.h"
#include "platform/io/Text.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"

REGISTER(Fakebook)

void Fakebook::Init() {
    _users.clear();
    _friendships.clear();
    _currUser = nullptr;
    if (_initDataSrc.empty()) return;
    try {
        InitData(Extensions::LoadJson(Resources::Text(_initDataSrc).value_or("")));
    } catch (const JsonError& problem) {
        Log::Error(problem.what(), _initDataSrc);
    }
}

void Fakebook::InitData(const Json& document) {
    if (!document["users"].IsArray()) return;
    for (const Json& entry : document["users"].Elements()) AddUser(entry);
    for (const Json& entry : document["friends"].Elements()) AddFriendship(entry);
}

void Fakebook::AddUser(const Json& entry) {
    const Json id = entry["id"], name = entry["name"], picture = entry["pic"];
    if (id.IsText() && name.IsText() && picture.IsText())
        _users.push_back(std::make_shared<const User>(User{id.AsText(), name.AsText(), picture.AsText()}));
}

void Fakebook::AddFriendship(const Json& entry) {
    if (!entry["userA"].IsText() || !entry["userB"].IsText()) return;
    const Friendship friendship{FindUserById(entry["userA"].AsText()), FindUserById(entry["userB"].AsText())};
    if (friendship._userA && friendship._userB) _friendships.push_back(friendship);
}

Fakebook::UserPtr Fakebook::FindUserById(std::string_view id) const {
    const auto found = std::ranges::find(_users, id, &User::_id);
    return found != _users.end() ? *found : nullptr;
}

Fakebook::UserPtr Fakebook::FindUserByName(std::string_view name) const {
    const auto found =
        std::ranges::find_if(_users, [&](const UserPtr& user) { return Text::IsSameWord(user->_name, name); });
    return found != _users.end() ? *found : nullptr;
}

std::vector<Fakebook::UserPtr> Fakebook::BuildFriendsList(const UserPtr& user) const {
    std::vector<UserPtr> friends;
    for (const auto& [userA, userB] : _friendships) {
        if (userA == user || userB == user) friends.push_back(userA == user ? userB : userA);
    }
    return friends;
}

void Fakebook::Login(std::string_view username) {
    if (!username.empty()) _currUser = FindUserByName(username);
}

void Fakebook::Login(const std::vector<std::string>&, Callback<> callback) {
    Login(_username);
    callback();
}

void Fakebook::GetUserInfo(DOnReply callback) {
    if (!_currUser) return callback(ErrorReply("no user info"));
    Json info = Json::Object();
    info.Set("id", _currUser->_id);
    info.Set("name", _currUser->_name);
    info.Set("first_name", _currUser->_name);
    info.Set("last_name", "");
    info.Set("email", _currUser->_name + EMAIL_DOMAIN);
    callback(DataReply(info));
}

void Fakebook::GetFriends(DOnReply callback) {
    if (!_currUser) return callback(ErrorReply("no friends list"));
    Json ids = Json::Array();
    for (const UserPtr& user : BuildFriendsList(_currUser)) ids.Add(user->_id);
    callback(DataReply(ids));
}

std::optional<std::string> Fakebook::OverrideProfilePicUrl(const std::string& facebookId, const std::string&,
                                                           bool isRedirect) {
    if (!isRedirect)
        Log::Warning("Fake Facebook implementation does not support 'no profile picture redirect'!", Object().Path());
    const UserPtr user = FindUserById(facebookId);
    return user ? std::optional(user->_picUrl) : std::nullopt;
}
