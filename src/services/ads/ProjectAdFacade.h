#pragma once

#include <string>

#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Event.h"

/// Where the game's screens ask for adverts.
class ProjectAdFacade {
    /// Joins the offerwall's own event when it is first used.
    struct OfferwallRelay : Event<> {
        OfferwallRelay();
    };

public:
    /// For developers: every video is rewarded without being shown.
    static inline PerRun<bool> _isSkipAll;

    static inline PerRun<Event<>> _OnShowRewardVideo;
    static inline PerRun<Event<>> _OnShowInterstitial;
    /// With whether the reward is due, before the caller hears of it. Not for rewards that need no video.
    static inline PerRun<Event<bool>> _OnRewardVideoFinished;
    static inline PerRun<Event<>> _OnInterstitialFinished;
    static inline PerRun<OfferwallRelay> _OnOfferwallReadyStateChanged;

    /// Answers whether a video began, or the reward was granted at once, as it is when adverts are removed.
    ///
    /// onContinue hears whether the reward is due. After an answer of false it may still run with false; and after it
    /// ran with false, it runs again with true when the network reports the reward late. That reward must be given.
    static bool ShowRewardVideo(const std::string& placementID, Callback<bool> onContinue);
    /// Answers whether one began. onContinue runs when it is over, or at once when there is none.
    static bool CheckShowInterstitial(Callback<> onContinue = {});
    /// From the request for a full-screen advert to its end. Frames run during part of that time, and buttons that
    /// would ask for another one must do nothing.
    static bool _pIsAdUnderWay();
    static void ShowBanner();
    static void HideBanner();

    static bool _pIsOfferwallReady();
    static void PrepareOfferwall();
    static void ShowOfferwall(Callback<> onClosed = {});

    static void CreateDebugMenu();

private:
    static void RelayOfferwallReadyState() { _OnOfferwallReadyStateChanged->Raise(); }

    static inline PerRun<bool> _isShowingBanner;
};
