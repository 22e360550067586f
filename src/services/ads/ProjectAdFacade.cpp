/*
 * Puts the adverts of AdFacade and the offerwall behind static calls, and turns their outcomes
 * into game-wide events as well as the caller's own callback. AdFacade is looked up on each use,
 * also inside callbacks that run later, because it may be absent. The banner flag is the one piece
 * of advert state kept here; the rest is asked of AdFacade.
 */
#include "services/ads/ProjectAdFacade.h"

#include <memory>

#include "debug/menu/TovixDebugMenu.h"
#include "debug/menu/TovixDebugMenuManager.h"
#include "platform/base/Log.h"
#include "services/ads/AdFacade.h"
#include "services/ads/InterstitialAdController.h"
#include "services/ads/offerwall/ProjectTapjoyFacade.h"

namespace {
/// Empty in a scene that is run without the game's services.
Ref<TovixEngine::Ads::AdFacade> Adverts() { return TovixEngine::Ads::AdFacade::_pInstance(); }
}  // namespace

ProjectAdFacade::OfferwallRelay::OfferwallRelay() {
    ProjectTapjoyFacade::_OnOfferwallReadyStateChanged->Add<&ProjectAdFacade::RelayOfferwallReadyState>();
}

bool ProjectAdFacade::ShowRewardVideo(const std::string& placementID, Callback<bool> onContinue) {
    _OnShowRewardVideo->Raise();
    // The reward is granted at once, without _OnRewardVideoFinished, though _OnShowRewardVideo has
    // already been raised.
    if (_isSkipAll || InterstitialAdController::_pIsAdsRemoved()) {
        onContinue(true);
        return true;
    }
    const auto finish = Callback<bool>::Unowned([onContinue](bool giveReward) {
        _OnRewardVideoFinished->Raise(giveReward);
        onContinue(giveReward);
    });
    return Adverts() && Adverts()->ShowRewardVideo(placementID, finish);
}

bool ProjectAdFacade::CheckShowInterstitial(Callback<> onContinue) {
    if (!Adverts() || !Adverts()->_pInterstitialReady()) {
        Log::Warning("[ProjectAdFacade] CheckShowInterstitial: Ad not ready");
        // Asks for an advert so that a later attempt can succeed, but not while a full-screen one
        // is under way.
        if (Adverts() && !_pIsAdUnderWay()) Adverts()->PrepareInterstitial();
        onContinue();
        return false;
    }
    // Shared by two callbacks that can outlive this call, so a local bool would not do.
    const auto wasShown = std::make_shared<bool>(false);
    const auto onShown = Callback<>::Unowned([wasShown] {
        _OnShowInterstitial->Raise();
        *wasShown = true;
    });
    const auto done = Callback<>::Unowned([wasShown, onContinue] {
        // AdFacade also continues when its pacing blocks the advert, and then no finish may be
        // announced.
        if (*wasShown) _OnInterstitialFinished->Raise();
        onContinue();
    });
    return Adverts()->CheckShowInterstitial(onShown, done);
}

bool ProjectAdFacade::_pIsAdUnderWay() { return Adverts() && Adverts()->_pIsShowingFullScreenAd(); }

void ProjectAdFacade::ShowBanner() {
    // The flag takes the answer of ShowBanner, so a banner that failed to show is asked for again
    // on the next call.
    if (!_isShowingBanner && Adverts()) _isShowingBanner = Adverts()->ShowBanner(Callback<>(), Callback<>());
}

void ProjectAdFacade::HideBanner() {
    if (_isShowingBanner && Adverts()) Adverts()->HideBanner();
    _isShowingBanner = false;
}

bool ProjectAdFacade::_pIsOfferwallReady() { return ProjectTapjoyFacade::_pIsOfferwallReady(); }

void ProjectAdFacade::PrepareOfferwall() { ProjectTapjoyFacade::PrepareOfferwall(); }

void ProjectAdFacade::ShowOfferwall(Callback<> onClosed) {
    if (Adverts()) Adverts()->NotifyBeginFullScreenAd();
    ProjectTapjoyFacade::ShowOfferwall(Callback<>::Unowned([onClosed] {
        // The end is reported before onClosed, so the caller's code runs after AdFacade knows that
        // the screen is free.
        if (Adverts()) Adverts()->NotifyEndFullScreenAd();
        onClosed();
    }));
}

void ProjectAdFacade::CreateDebugMenu() {
    const auto page = std::make_shared<TovixDebugMenu>("Project Ads");
    page->AddButton("SHOW OFFERWALL", [] {
        ShowOfferwall();
        TovixDebugMenuManager::_pInstance()->ExitAllMenus();
    });
    TovixDebugMenuManager::RegisterRootDebugMenu(page);
}
