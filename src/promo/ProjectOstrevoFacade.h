#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"
#include "persistence/DevicePrefsValue.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"
#include "promo/OstrevoConnect.h"

/// The game's side of the prize campaigns. As a start-up job it fetches the campaign and the player's prizes, then it
/// asks for the campaign again and again. While the connection has no host it asks nobody and is ready at once.
class ProjectOstrevoFacade final : public WithInstance<ProjectOstrevoFacade>, public InitialisationProxy::ITarget {
public:
    using Campaign = KorvaneOstrevoSDK::OstrevoCampaign;
    using Reward = KorvaneOstrevoSDK::OstrevoCampaignReward;
    using History = KorvaneOstrevoSDK::OstrevoConnect::History;
    using OnClaimed = Callback<std::shared_ptr<Reward>>;

    static inline PerRun<Event<>> _OnInitialized;
    /// Another campaign than the one seen last, in this run or an earlier one.
    static inline PerRun<Event<>> _OnCampaignChanged;
    static inline PerRun<Event<>> _OnCampaignHistoryChanged;

    /// A switch for developers; on at the start of every run.
    static bool& _enableScheduledRefresh();

    static bool _pIsInitialized();
    /// Known from the last run even before the service has answered.
    static bool _pHasCampaign();
    static std::shared_ptr<Campaign> _pCampaign();
    static std::optional<History> _pCampaignHistory();

    /// Answers the prize, once the history holds it; or none.
    static void ClaimCampaignPrize(OnClaimed onComplete);

    std::optional<std::string> _pUserID();
    void _pUserID(const std::optional<std::string>& id) { _userID._pValue(id.value_or("")); }
    std::optional<std::string> _pCampaignID();
    void _pCampaignID(const std::optional<std::string>& id) { _campaignID._pValue(id.value_or("")); }

    void ScheduleNextRefresh() { _refreshTimer = _refreshPeriodSecs; }

    InitialisationState _pInitialisationState() const override { return _initState; }
    void _pInitialisationState(InitialisationState state) override { _initState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    static constexpr float INIT_TIMEOUT_DEFAULT = 10;
    static constexpr float REFRESH_PERIOD_DEFAULT = 60;

    void Init(const Callback<>& onComplete);
    void FollowGameLanguage();
    void RequestCampaign(const Callback<>& onComplete);
    void RequestCampaignHistory(const Callback<>& onComplete);
    void ClaimCampaignPrizeInternal(const OnClaimed& onComplete);
    void DoScheduledRefresh();

    void SetUserID(const std::string& id);
    void SetCampaign(std::shared_ptr<Campaign> campaign);
    void SetCampaignHistory(std::optional<History> history);

    float _initTimeoutSecs = INIT_TIMEOUT_DEFAULT;
    float _refreshPeriodSecs = REFRESH_PERIOD_DEFAULT;

    using StoredText = TovixEngine::DevicePrefsValue<std::string>;
    StoredText _userID{"POstF_UID", Preferences::GetText, Preferences::SetText, std::string()};
    StoredText _campaignID{"POstF_CID", Preferences::GetText, Preferences::SetText, std::string()};

    InitialisationState _initState = InitialisationState::WAITING_TO_START;
    bool _isInitialized = false;
    bool _isRefreshing = false;
    float _initTimer = 0;
    float _refreshTimer = 0;
    std::shared_ptr<Campaign> _campaign;
    std::optional<History> _campaignHistory;

    FIELDS(Component, _initTimeoutSecs, _refreshPeriodSecs)
};
