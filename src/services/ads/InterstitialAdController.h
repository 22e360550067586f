#pragma once

#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/io/DateTime.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class Customer;
class FtueModuleBase;
class Tile;

/// When the game tries an interstitial: after so many paying customers and wherever it is asked to, but never during a
/// lesson or once adverts were removed. Whether one then shows is up to the pacing of AdFacade, whose values this sets.
class InterstitialAdController final : public WithInstance<InterstitialAdController>, public InstantJob {
public:
    /// When an attempt is over, shown or not.
    static inline PerRun<Event<>> _OnShownInterstitial;

    /// Answers whether one began.
    bool TryShowInterstitial();
    static void IncrementTapCount();
    static int _pShowInterstitialTapCount() { return _showInterstitialTapCount; }
    static void _pShowInterstitialTapCount(int count) { _showInterstitialTapCount = count; }

    static bool _pIsAdsRemoved();
    static void RemoveAds() { _isAdsRemoved = true; }

    int _pNumShownCurrentSession() const { return _numShownCurrentSession; }
    int _pTotalAdsSeen() const { return _totalAdsSeen; }

    void OnCreate() override;

private:
    static constexpr std::string_view DEBUG_LOG_PREFIX = "[InterstitialAdController] ";
    static constexpr float DELAY_AFTER_REWARD_AD_MULTIPLIER = 0.33f;

    void RunStartUpJob() override { Initialise(); }
    void Initialise();
    bool CanShowInterstitial() const;
    void OnAnyTileFinishedPaying(Tile& tile, const std::vector<Ref<Customer>>& customers);
    void OnFtueModuleFinish(FtueModuleBase& module);
    void OnApplyBuffModifier(GameDefines::EBuffModifierType type);
    void OnSessionStart();
    void OnSessionResume();
    void Save();
    void Load();
    void LoadUnlessNewSession(bool isNewSession);
    void ResetSessionValues();

    static inline PerRun<int> _showInterstitialTapCount;
    static inline PerRun<bool> _isAdsRemoved;

    int _numShownCurrentSession = 0;
    int _totalAdsSeen = 0;
    bool _hasLoadedTotal = false;
    DateTime _timeStampWhenLastShown;
    int _numCutomersServiced = 0;

    FIELDS(Component)
};
