// The lifetime counters of ProjectAnalyticsFacade, and the global parameters that show them.

#include <fmt/format.h>

#include <algorithm>

#include "cafe/CafeController.h"
#include "cafe/areas/AdGuy.h"
#include "core/singletons/SceneObjectReference.h"
#include "economy/inventory/ResearchController.h"
#include "flow/GameController.h"
#include "gamedata/InventoryItemBase.h"
#include "online/RemoteConfigFacade.h"
#include "persistence/DevicePrefsValue.h"
#include "platform/base/Log.h"
#include "platform/io/Text.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/analytics/AnalyticsFacade.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/analytics/backends/AnalyticsSystem_Singular.h"
#include "services/lifecycle/SessionFacade.h"
#include "tutorial/FtueController.h"

using TovixEngine::BaaS::RemoteConfigFacade;

namespace {
/// A count in the preferences. It neither goes below 0 nor wraps round, whatever was stored.
class StoredCount : public TovixEngine::DevicePrefsValue<int> {
public:
    explicit StoredCount(std::string key, int defaultValue = 0)
        : DevicePrefsValue(std::move(key), Read, Preferences::SetInt, defaultValue) {}

    // Only computes the next count; storing it is left to the caller. The 1LL widens the sum
    // before the cast, so 2147483647 stays 2147483647 instead of overflowing.
    int Next() { return SaturatingCast<int>(_pValue() + 1LL); }
    void Increment() { _pValue(Next()); }

private:
    static int Read(std::string_view key, int defaultValue) {
        // The fallback of -1 can never be a valid count, so it marks a value that could not be
        // read. A stored 0 is valid and is kept.
        const int stored = Preferences::GetInt(key, -1);
        if (stored >= 0) return stored;
        Log::Warning("A saved count cannot be read, and begins anew", key);
        return defaultValue;
    }
};
}  // namespace

// The short texts are the keys under which the counts are saved on the device. Changing one makes
// players start that count anew. The counts for this session are saved too, and return to 0 only
// in OnBeginSession.
struct ProjectAnalyticsFacade::Counters {
    TovixEngine::DevicePrefsValue<std::string> _sCustomUserID{"PANF_CUID", Preferences::GetText, Preferences::SetText,
                                                              std::string()};
    StoredCount _sTotalCustomers{"PANF_TC"};
    StoredCount _sTotalCustomerPurchases{"PANF_TCP"};
    StoredCount _sTotalSessionsPlayed{"PANF_TSP"};
    StoredCount _sInterstitialsWatchedToDate{"PANF_IWTD"};
    StoredCount _sInterstitialsWatchedThisSession{"PANF_IWTT"};
    StoredCount _sRewardVideosWatchedToDate{"PANF_RVWTD"};
    StoredCount _sRewardVideosWatchedThisSession{"PANF_RVWTT"};
    // Holds the next milestone still to be reported, not the last one sent, so it starts at 10
    // where the others start at 0.
    StoredCount _sNextAdvertMilestone{"PANF_NAM", ADVERT_MILESTONE_START};
    StoredCount _sTotalTrophyRoadPressed{"PANF_TTRP"};
};

ProjectAnalyticsFacade::Counters& ProjectAnalyticsFacade::Stored() {
    static PerRun<Counters> counters;
    return counters;
}

// Publishes each stored value before subscribing to the event that changes it, so the global
// parameters are filled in even if nothing happens in this run.
void ProjectAnalyticsFacade::Init() {
    // An ID is made only when none is stored, so a player keeps the same one from run to run.
    if (Stored()._sCustomUserID._pValue().empty()) Stored()._sCustomUserID._pValue(Text::NewGuid());
    ApplyCustomUserID();
    InitRemoteConfigID();

    PublishTableQuantity();
    GameController::_OnTablePurchased->Add(*this, [](GameDefines::ECafe) { PublishTableQuantity(); });

    SetTotalCustomers(Stored()._sTotalCustomers._pValue());
    // Next and not Increment, because SetTotalCustomers stores the new total itself as well as
    // publishing it.
    AdGuy::_OnCustomerEnter->Add(*this, [] { SetTotalCustomers(Stored()._sTotalCustomers.Next()); });

    SetTotalCustomerPurchases(Stored()._sTotalCustomerPurchases._pValue());
    CafeController::_OnMealPurchased->Add(*this,
                                          [] { SetTotalCustomerPurchases(Stored()._sTotalCustomerPurchases.Next()); });

    PublishAdvertCounts();
    ProjectAdFacade::_OnInterstitialFinished->Add(*this, OnInterstitialFinished);
    ProjectAdFacade::_OnRewardVideoFinished->Add(*this, OnRewardVideoFinished);

    FtueController::_OnModuleFinish->Add(*this, [](FtueModuleBase& module) { OnFTUEModuleFinished(&module); });
    ResearchController::_OnResearchedItemCollected->Add(
        *this, [](Ref<InventoryItemBase> item) { OnResearchedItemCollected(item.Get()); });

    // A session that began before this job ran would be missed by the subscription alone, so it is
    // counted here by hand. Subscribing afterwards keeps it from being counted twice.
    if (TovixEngine::SessionFacade::_pHasAlreadyBegunNewSession()) OnBeginSession();
    TovixEngine::SessionFacade::_OnBeginSession->Add(*this, OnBeginSession);
}

void ProjectAnalyticsFacade::SetGlobalParameter(const std::string& name, TovixEngine::Analytics::EventValue value) {
    if (const auto analytics = TovixEngine::Analytics::AnalyticsFacade::_pInstance())
        analytics->SetGlobalData(name, value);
}

// ---- who plays, and with which configuration

Ref<TovixEngine::Analytics::AnalyticsSystem_Singular> ProjectAnalyticsFacade::_pSingularAnalytics() {
    using TovixEngine::Analytics::AnalyticsSystem_Singular;
    static PerRun<Ref<AnalyticsSystem_Singular>> _singularAnalytics;
    // The search is repeated on each call until it finds the backend, so one that appears later is
    // still picked up.
    if (!*_singularAnalytics)
        _singularAnalytics = SceneObjectReference::FindComponent<AnalyticsSystem_Singular>("Singular");
    return _singularAnalytics;
}

void ProjectAnalyticsFacade::SetCustomUserID(const std::string& userID) {
    Stored()._sCustomUserID._pValue(userID);
    ApplyCustomUserID();
}

// The ID takes one of two ways: straight to the attribution backend if there is one, otherwise to
// the global parameters.
void ProjectAnalyticsFacade::ApplyCustomUserID() {
    const std::string& userID = Stored()._sCustomUserID._pValue();
    if (const auto attribution = _pSingularAnalytics()) {
        attribution->SetCustomUserID(userID);
    } else {
        SetGlobalParameter("custom_user_id", userID);
    }
}

// With the data ready, the ID is published once and no subscription is made. With a facade still
// loading, publishing waits for its event. With no facade, "no_config" goes out at once, and the
// subscription lets a real ID replace it later.
void ProjectAnalyticsFacade::InitRemoteConfigID() {
    const bool isReady = RemoteConfigFacade::_pIsConfigDataReady();
    if (isReady || !RemoteConfigFacade::_pInstance()) PublishRemoteConfigID();
    if (!isReady) RemoteConfigFacade::_OnConfigDataReady->Add(*this, PublishRemoteConfigID);
}

void ProjectAnalyticsFacade::PublishRemoteConfigID() {
    const Ref<RemoteConfigFacade> config = RemoteConfigFacade::_pInstance();
    SetGlobalParameter("RemoteConfigID", config ? config->BuildFullConfigID() : "no_config");
}

// ---- counts

void ProjectAnalyticsFacade::PublishTableQuantity() {
    SetGlobalParameter("tableQuantity", GameController::_pTotalNumTablesPurchased());
}

// Takes the new total, not an amount to add, and replaces the saved one before publishing.
void ProjectAnalyticsFacade::SetTotalCustomers(int newTotal) {
    Stored()._sTotalCustomers._pValue(newTotal);
    SetGlobalParameter("customers", newTotal);
}

void ProjectAnalyticsFacade::SetTotalCustomerPurchases(int newTotal) {
    Stored()._sTotalCustomerPurchases._pValue(newTotal);
    SetGlobalParameter("totalPurchases", newTotal);
}

int ProjectAnalyticsFacade::CountTrophyRoadPress() {
    // Counted before it is read, so the first press reports 1.
    Stored()._sTotalTrophyRoadPressed.Increment();
    return Stored()._sTotalTrophyRoadPressed._pValue();
}

void ProjectAnalyticsFacade::OnBeginSession() {
    Stored()._sTotalSessionsPlayed.Increment();
    SetGlobalParameter("sessionsPlayed", Stored()._sTotalSessionsPlayed._pValue());
    // Both session counts must be 0 before PublishAdvertCounts runs, or the new session would go
    // on showing the adverts of the previous one. The totals to date are left as they are.
    Stored()._sInterstitialsWatchedThisSession._pValue(0);
    Stored()._sRewardVideosWatchedThisSession._pValue(0);
    PublishAdvertCounts();
}

// ---- adverts

void ProjectAnalyticsFacade::PublishAdvertCounts() {
    SetGlobalParameter("InterstitialsWatchedToDate", Stored()._sInterstitialsWatchedToDate._pValue());
    SetGlobalParameter("InterstitialsWatchedSession", Stored()._sInterstitialsWatchedThisSession._pValue());
    SetGlobalParameter("RewardedAdvertsToDate", Stored()._sRewardVideosWatchedToDate._pValue());
    SetGlobalParameter("RewardedAdvertsSession", Stored()._sRewardVideosWatchedThisSession._pValue());
}

void ProjectAnalyticsFacade::OnInterstitialFinished() {
    Stored()._sInterstitialsWatchedToDate.Increment();
    Stored()._sInterstitialsWatchedThisSession.Increment();
    // Published before the event is sent, so the global parameters already include this advert:
    // after four earlier ones, they say 5.
    PublishAdvertCounts();
    Send("adWatched", {{"typeAd", "interstitialAd"}, {"adBoost", "no"}, {"adBoostType", "NULL"}, {"coinsWon", 0}});
}

void ProjectAnalyticsFacade::OnRewardVideoFinished(bool isRewarded) {
    // A video that earned no reward changes no count and cannot reach a milestone.
    if (!isRewarded) return;
    Stored()._sRewardVideosWatchedToDate.Increment();
    Stored()._sRewardVideosWatchedThisSession.Increment();
    PublishAdvertCounts();
    CheckAdvertMilestone();
}

// Sends one event for every milestone that the total has reached. With 22 watched and 10 stored as
// next, it sends 10, 15 and 20, then stores 25. With 12 watched and 15 next, it sends nothing.
void ProjectAnalyticsFacade::CheckAdvertMilestone() {
    const int watched = Stored()._sRewardVideosWatchedToDate._pValue();
    int milestone = Stored()._sNextAdvertMilestone._pValue();
    for (int sent = 0; watched >= milestone; ++sent) {
        // Bounds the events of one call. At the top of the int range the milestone stops growing,
        // and the loop condition alone might then never turn false.
        if (sent == MAX_MILESTONES_AT_ONCE) {
            Log::Error(fmt::format("{}CheckAdvertMilestone: Possible infinite loop detected", LOG_TAG));
            break;
        }
        // Reports the milestone and not the number watched, so the values stay on the fixed steps.
        Send("AdvertMilestone", {{"AdsWatched", milestone}});
        milestone = SaturatingCast<int>(static_cast<long long>(milestone) + ADVERT_MILESTONE_STEP);
    }
    // Also reached after the break, so the next call goes on from where this one stopped instead
    // of repeating milestones already sent.
    Stored()._sNextAdvertMilestone._pValue(milestone);
}
