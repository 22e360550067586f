#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/io/Json.h"
#include "platform/services/Service.h"

/// An account at a social network, and the reports that such a network wants from apps.
class SocialNetwork : public Service<SocialNetwork> {
public:
    struct Reply {
        /// Empty when all went well.
        std::string error;
        /// What was asked for, as the network names it.
        Json result;
    };

    virtual void Initialise(Callback<> onComplete) = 0;
    virtual bool IsInitialised() const = 0;
    virtual void ActivateApp() = 0;

    virtual bool IsLoggedIn() const = 0;
    virtual std::optional<std::string> AccessToken() const = 0;
    virtual void RefreshAccessToken(Callback<> onComplete) = 0;
    /// They end once, whatever the player did: ask IsLoggedIn then.
    virtual void LogInWithReadPermissions(const std::vector<std::string>& permissions, Callback<> onComplete) = 0;
    virtual void LogInWithPublishPermissions(const std::vector<std::string>& permissions, Callback<> onComplete) = 0;
    virtual void LogOut() = 0;

    /// Such as "me/friends".
    virtual void Get(const std::string& query, Callback<const Reply&> onComplete) = 0;
    virtual void LogAppEvent(const std::string& name, std::optional<float> value, const Json& parameters) = 0;
    virtual void SetAdvertiserTrackingEnabled(bool isEnabled) = 0;

    /// Is ready at once and knows nobody. App events go into the EventRecord.
    static std::shared_ptr<SocialNetwork> MakeStandIn();
};
