/*
 * Turns taps and paying customers into attempts to show an interstitial, and keeps the figures
 * about those that began. Initialise hands the delays and the session limit from GameData to
 * AdFacade, which has the last word on each attempt. TryShowInterstitial is where both triggers
 * meet; it goes through ProjectAdFacade and updates the counters when an advert begins. The time
 * of the last advert and the session count are written on pause or save and read back on resume,
 * while the lifetime total is read once by Initialise.
 */
#include "services/ads/InterstitialAdController.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <string>

#include "cafe/tables/Tile.h"
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "online/InternetTime.h"
#include "persistence/SaveManager.h"
#include "persistence/SavedCount.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"
#include "platform/object/Registration.h"
#include "services/ads/AdFacade.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/lifecycle/SessionFacade.h"
#include "tutorial/FtueController.h"

REGISTER(InterstitialAdController)

namespace {
/// A saved count can be anything.
int OneMore(int count) { return std::clamp(count, 0, std::numeric_limits<int>::max() - 1) + 1; }
}  // namespace

void InterstitialAdController::OnCreate() {
    using Self = InterstitialAdController;
    using TovixEngine::SessionFacade;
    WithInstance::OnCreate();
    // An object that is not the instance leaves before subscribing, so the same event is not
    // handled twice.
    if (!IsInstance()) return;

    SessionFacade::_OnBeginSession->Add<&Self::OnSessionStart>(*this);
    SessionFacade::_OnResumeSession->Add<&Self::OnSessionResume>(*this);
    FtueController::_OnModuleFinish->Add<&Self::OnFtueModuleFinish>(*this);
    BuffModifierController::_OnApplyBuffModifier->Add<&Self::OnApplyBuffModifier>(*this);
    Tile::_OnAnyTileFinishedPaying->Add<&Self::OnAnyTileFinishedPaying>(*this);
    OnApplicationPauseManager::RegisterOnPauseCallBack<&Self::Save>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&Self::Save>(*this);
    OnApplicationPauseManager::RegisterOnResumeCallBack<&Self::Load>(*this);

    // The session events may have been raised before this object subscribed, so the matching
    // handler is run by hand. A new session takes precedence, since it clears the counters where a
    // resumed one loads them.
    if (SessionFacade::_pHasAlreadyBegunNewSession()) {
        OnSessionStart();
    } else if (SessionFacade::_pHasAlreadyResumedOldSession()) {
        OnSessionResume();
    }
}

void InterstitialAdController::Initialise() {
    using TovixEngine::Ads::AdFacade;
    const Ref<GameData> data = GameController::_pGameData();
    // Leaving here keeps _hasLoadedTotal false, so Save goes on leaving the stored total alone.
    if (!data) return;

    if (const Ref<AdFacade> adverts = AdFacade::_pInstance()) {
        const auto delay = static_cast<float>(data->_pInterstitialDelay());
        // A delay of 90 gives 29.7 after a reward video. The delay after a purchase and the daily
        // limit are not named here, so they are passed with the defaults of the params struct.
        adverts->SetInterstitialParams({._delayAfterSessionStart = delay,
                                        ._delayAfterPreviousAd = data->_pInterstitialCooldown(),
                                        ._delayAfterRewardVideo = delay * DELAY_AFTER_REWARD_AD_MULTIPLIER,
                                        ._perSessionMax = data->_pInterstitialMaxPerSession()});
    } else {
        Log::Error(fmt::format("{}Initialise: No AdFacade instance!", DEBUG_LOG_PREFIX));
    }
    if (SaveManager::HasKey(GlobalDefines::SK_TOTAL_INTERSTITIALS_SEEN))
        _totalAdsSeen = LoadSavedCount(GlobalDefines::SK_TOTAL_INTERSTITIALS_SEEN);
    // Set even when the key is missing: on a first run there is nothing to read, and Save may then
    // write the total.
    _hasLoadedTotal = true;
    _isAdsRemoved = BuffModifierController::IsBuffModifierActive(GameDefines::EBuffModifierType::MOD_REMOVE_ADS);
}

bool InterstitialAdController::_pIsAdsRemoved() {
    // What the player owns is loaded with the first café, long after this start-up job, and nobody is told of it.
    return _isAdsRemoved ||
           BuffModifierController::IsBuffModifierActive(GameDefines::EBuffModifierType::MOD_REMOVE_ADS);
}

bool InterstitialAdController::CanShowInterstitial() const {
    return !FtueController::_pIsFtueModuleActive() && !_pIsAdsRemoved();
}

bool InterstitialAdController::TryShowInterstitial() {
    if (!CanShowInterstitial()) return false;
    // The callback runs for refused attempts too, so _OnShownInterstitial is raised either way.
    // The lines below are reached only when an advert began, which leaves the tap count standing
    // after a refusal.
    if (!ProjectAdFacade::CheckShowInterstitial(Callback<>(*this, [] { _OnShownInterstitial->Raise(); }))) return false;
    // OneMore repairs odd saved values as it counts: -3 becomes 1, and the largest int stays as it
    // is.
    _numShownCurrentSession = OneMore(_numShownCurrentSession);
    _totalAdsSeen = OneMore(_totalAdsSeen);
    _timeStampWhenLastShown = TovixEngine::InternetTime::_pFallbackNow();
    _showInterstitialTapCount = 0;
    return true;
}

void InterstitialAdController::IncrementTapCount() {
    const Ref<GameData> data = GameController::_pGameData();
    if (!data || !_pInstance()) return;
    // The count is cleared by a successful attempt, not by reaching the threshold. With a
    // threshold of 5, a refusal on the fifth tap means that the sixth tries again.
    if (++*_showInterstitialTapCount >= data->_pInterstitialShowTapCount()) _pInstance()->TryShowInterstitial();
}

void InterstitialAdController::OnAnyTileFinishedPaying(Tile&, const std::vector<Ref<Customer>>& customers) {
    _numCutomersServiced += static_cast<int>(customers.size());
    const Ref<GameData> data = GameController::_pGameData();
    if (!data || _numCutomersServiced < data->_pNumCustomersServicedForAd()) return;
    // Cleared before the attempt, whatever its outcome, unlike the tap count. With a threshold of
    // 10, groups of 8 and 4 make 12 and trigger one attempt; the next count starts from 0, not 2.
    _numCutomersServiced = 0;
    TryShowInterstitial();
}

void InterstitialAdController::OnFtueModuleFinish(FtueModuleBase&) {
    const auto adverts = TovixEngine::Ads::AdFacade::_pInstance();
    const Ref<GameData> data = GameController::_pGameData();
    // Leaves a pause after a lesson. AdFacade ignores the request if a later time is already set.
    if (adverts && data) adverts->DelayNextInterstitial(data->_pInterstitialDelay());
}

void InterstitialAdController::OnApplyBuffModifier(GameDefines::EBuffModifierType type) {
    if (type == GameDefines::EBuffModifierType::MOD_REMOVE_ADS) RemoveAds();
}

void InterstitialAdController::OnSessionStart() {
    _showInterstitialTapCount = 0;
    _numShownCurrentSession = 0;
}

void InterstitialAdController::OnSessionResume() { Load(); }

void InterstitialAdController::Save() {
    // Load splits this text at the bar and expects exactly two parts in this order, so a change to
    // the format must be made in both places.
    SaveManager::SaveField(GlobalDefines::SK_INTERSTITIAL_AD,
                           fmt::format("{0}|{1}", _timeStampWhenLastShown.ToText(), _numShownCurrentSession));
    // A save during start-up must not write over the total before it has been read.
    if (_hasLoadedTotal) SaveManager::SaveField(GlobalDefines::SK_TOTAL_INTERSTITIALS_SEEN, _totalAdsSeen);
}

void InterstitialAdController::Load() {
    // With nothing saved, the session counts as starting now with no adverts shown.
    if (!SaveManager::HasKey(GlobalDefines::SK_INTERSTITIAL_AD)) return ResetSessionValues();
    const auto text = SaveManager::LoadField<std::string>(GlobalDefines::SK_INTERSTITIAL_AD);
    const auto parts = Text::Split(text, '|');
    if (parts.size() != 2) return;

    // Both parts are parsed before either is stored, so a bad count cannot leave a new time beside
    // an old count.
    const auto timeStamp = DateTime::Parse(parts[0]);
    const auto count = NumberText::ToInt(parts[1]);
    if (!timeStamp || !count) {
        ResetSessionValues();
        return Log::Error(fmt::format("{} Load: data in wrong format.", DEBUG_LOG_PREFIX));
    }
    _timeStampWhenLastShown = *timeStamp;
    _numShownCurrentSession = *count;
}

void InterstitialAdController::LoadUnlessNewSession(bool isNewSession) {
    if (!isNewSession) Load();
}

void InterstitialAdController::ResetSessionValues() {
    _timeStampWhenLastShown = TovixEngine::InternetTime::_pFallbackNow();
    _numShownCurrentSession = 0;
}
