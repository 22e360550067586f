/*
 * Answers like a social network on which nobody has an account. Initialising succeeds, queries end
 * in an error, and a login shows a page that can only be closed, so the player stays logged out
 * throughout. Activations and app events go to the EventRecord instead of a network.
 */
#include "platform/services/SocialNetwork.h"

#include "platform/services/EventRecord.h"
#include "platform/services/ModalPage.h"
#include "platform/services/PageTexts.h"
#include "platform/services/PlayerScript.h"

namespace {
class NobodyKnown final : public SocialNetwork {
public:
    void Initialise(Callback<> onComplete) override {
        Later(0, [this, onComplete] {
            // Set first, so that IsInitialised is already true for whoever is told.
            _isInitialised = true;
            onComplete();
        });
    }
    bool IsInitialised() const override { return _isInitialised; }
    void ActivateApp() override { EventRecord::Add("social", "activated"); }

    bool IsLoggedIn() const override { return false; }
    std::optional<std::string> AccessToken() const override { return {}; }
    void RefreshAccessToken(Callback<> onComplete) override { Answers::After(0, std::move(onComplete)); }

    void LogInWithReadPermissions(const std::vector<std::string>&, Callback<> onComplete) override {
        // Without a player, button 0, the only one, is given as the scripted answer; a player who
        // is present closes the page. Either way onComplete runs and IsLoggedIn still says false.
        ModalPage::Open({.picture = "👋",
                         .title = PageTexts::Get("PAGE_LOGIN_TITLE"),
                         .text = PageTexts::Get("PAGE_LOGIN_TEXT"),
                         .buttons = {{PageTexts::Get("PAGE_CLOSE")}}},
                        PlayerScript::IsPlayerPresent() ? std::nullopt : std::optional(0),
                        Callback<int>::Unowned([onComplete](int) { onComplete(); }));
    }
    void LogInWithPublishPermissions(const std::vector<std::string>& permissions, Callback<> onComplete) override {
        LogInWithReadPermissions(permissions, std::move(onComplete));
    }
    void LogOut() override {}

    void Get(const std::string&, Callback<const Reply&> onComplete) override {
        // The reply is a temporary that lasts for this call alone: a receiver that needs it longer
        // must copy it.
        Later(0, [onComplete] { onComplete({"Nobody is logged in", nullptr}); });
    }
    void LogAppEvent(const std::string& name, std::optional<float> value, const Json& parameters) override {
        Json details = Json::Object();
        // Only what was given gets a key: a value of 3 with null parameters is recorded as
        // {"value": 3}.
        if (value) details.Set("value", *value);
        if (parameters) details.Set("parameters", parameters);
        EventRecord::Add("social", name, details);
    }
    void SetAdvertiserTrackingEnabled(bool) override {}

private:
    bool _isInitialised = false;
};
}  // namespace

std::shared_ptr<SocialNetwork> SocialNetwork::MakeStandIn() { return std::make_shared<NobodyKnown>(); }
