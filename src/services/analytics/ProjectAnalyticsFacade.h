#pragma once

#include <string>
#include <string_view>

#include "core/startup/InstantJob.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Enum.h"
#include "platform/object/Component.h"
#include "services/analytics/EventData.h"

class FtueModuleBase;
class Goal;
class InventoryItemBase;
namespace TovixEngine::Analytics {
class AnalyticsSystem_Singular;
}

/// Everything that the game reports. Game code names no event itself: it calls one of the static functions here.
///
/// The component is a start-up job. It keeps the player's lifetime counters and publishes them as the global parameters
/// that go with every event, so it must start after the AnalyticsFacade exists.
class ProjectAnalyticsFacade final : public Component, public InstantJob {
public:
    MEMBER_ENUM(EAdPlacement, NULL_, FLOATING, BILLBOARD, OFFLINE_EARNINGS, TABLE_UPGRADE, BOOST, FREE_MONEY, FREE_GOLD,
                FEEDING_FRENZY, SPEED_BOOST, TABLE_UPGRADE_BOOST, TABLE_EARNINGS_BOOST, RESEARCH_COOLDOWN,
                RESEARCH_INSTANT, CUSTOMISE_SLOT, AUTO_QUEUE, INTERIOR_DESIGN, NUM_AD_PLACEMENTS)
    MEMBER_ENUM(EAdBoostType, NULL_, DOUBLE)
    MEMBER_ENUM(ECurrencyType, NULL_, MONEY, GOLD)
    MEMBER_ENUM(EMoneyGainedFrom, NULL_, TIP, AD, IAP, OFFLINE, WELCOME, HAPPINESS, REWARD)
    /// Where an item was put to use.
    MEMBER_ENUM(ESource, CUSTOMISE_SCREEN, TABLE_ASSIGN)

    /// Collects one spend across several calls: BeginSetup, then whoever knows them sets name, level and café, then
    /// CheckSend. Until CheckSend has come, no other spend can begin.
    class SpendCurrencyEvent {
    public:
        /// False, with an error line and nothing changed, while another spend is being collected.
        bool BeginSetup(ECurrencyType currency, double amount, GameDefines::EDeductCurrencyReason reason);
        /// Ends the collecting. Answers whether the spend was complete, and so was sent.
        bool CheckSend();
        bool _pCanSend() const;
        void ResetParams();
        std::string ToString() const;

        ECurrencyType _pCurrency() const { return _params.currency; }
        void _pCurrency(ECurrencyType currency) { _params.currency = currency; }
        double _pAmount() const { return _params.amount; }
        void _pAmount(double amount) { _params.amount = amount; }
        GameDefines::EDeductCurrencyReason _pReason() const { return _params.reason; }
        void _pReason(GameDefines::EDeductCurrencyReason reason) { _params.reason = reason; }
        const std::string& _pItemName() const { return _params.itemName; }
        void _pItemName(std::string name) { _params.itemName = std::move(name); }
        /// Below 0: none.
        int _pUpgradeLevel() const { return _params.upgradeLevel; }
        void _pUpgradeLevel(int level) { _params.upgradeLevel = level; }
        GameDefines::ECafe _pCafe() const { return _params.cafe; }
        void _pCafe(GameDefines::ECafe cafe) { _params.cafe = cafe; }

    private:
        struct Params {
            ECurrencyType currency = ECurrencyType::NULL_;
            double amount = -1;
            GameDefines::EDeductCurrencyReason reason = GameDefines::EDeductCurrencyReason::NULL_;
            std::string itemName;
            int upgradeLevel = -1;
            GameDefines::ECafe cafe = GameDefines::ECafe::NULL_;
        };

        bool _isInProgress = false;
        Params _params;
    };

    // ---- events

    static void OnRewardAdRewarded(EAdPlacement adPlacement, EAdBoostType adBoostType, double coinsWon);
    static void OnInventoryItemEquipped(GameDefines::EInventoryItem item, ESource source);
    static void OnTrophyRoadRewardClaimed(GameDefines::EHappinessReward reward, double moneyReward, double coinsReward,
                                          GameDefines::EInventoryItem inventoryItem, GameDefines::ECafe cafe,
                                          bool isVip);
    static void OnToastPressed(GameDefines::EBoostType adType);
    static void OnToastClaimed(GameDefines::EBoostType adType, double rewardAmount);
    static void OnTrophyRoadReadyToClaim();
    static void OnTrophyRoadPressed();
    static void OnGoalCompleted(const Goal* goal);
    static void OnGoalClaimed(const Goal* goal);
    static void OnProcessIAP(const std::string& productID, bool isRestore);
    static void OnMoneyAdded(double amount, GameDefines::EAddCurrencyReason reason);
    static void OnGoldAdded(double amount, GameDefines::EAddCurrencyReason reason);
    static void OnResearchedItemCollected(const InventoryItemBase* item);
    static void OnFTUEModuleFinished(const FtueModuleBase* module);
    /// Far too frequent to be sent.
    static void OnPopupSpeedUpTapped(std::string_view /*item*/, std::string_view /*location*/, int /*popups*/) {}

    /// The one that all spending shares.
    static SpendCurrencyEvent& _pSpendCurrencyEvent();
    static void OnSpendCurrency(const SpendCurrencyEvent* spend);

    // ---- global parameters

    /// Lost when there is no AnalyticsFacade.
    static void SetGlobalParameter(const std::string& name, TovixEngine::Analytics::EventValue value);
    static void SetCustomUserID(const std::string& userID);
    static void SetTotalCustomers(int newTotal);
    static void SetTotalCustomerPurchases(int newTotal);

    /// The attribution backend, if a scene has one.
    static Ref<TovixEngine::Analytics::AnalyticsSystem_Singular> _pSingularAnalytics();

private:
    static constexpr std::string_view LOG_TAG = "[ProjectAnalyticsFacade] ";
    /// The numbers of rewarded videos that are reported: 10, 15, 20 ...
    static constexpr int ADVERT_MILESTONE_START = 10;
    static constexpr int ADVERT_MILESTONE_STEP = 5;
    static constexpr int MAX_MILESTONES_AT_ONCE = 999;

    struct Counters;
    static Counters& Stored();

    /// Dropped when there is no AnalyticsFacade.
    static void Send(const std::string& eventId, const TovixEngine::Analytics::EventData& eventData);
    static void SendGoalEvent(const std::string& eventId, const Goal* goal);
    static void SendGainEvent(const std::string& eventId, std::string_view caller, double amount,
                              GameDefines::EAddCurrencyReason reason);

    void RunStartUpJob() override { Init(); }
    void Init();
    void InitRemoteConfigID();
    static void ApplyCustomUserID();
    static void PublishRemoteConfigID();
    static void PublishTableQuantity();
    static void PublishAdvertCounts();
    static void OnBeginSession();
    static void OnInterstitialFinished();
    static void OnRewardVideoFinished(bool isRewarded);
    static void CheckAdvertMilestone();
    static int CountTrophyRoadPress();

    FIELDS(Component)
};
