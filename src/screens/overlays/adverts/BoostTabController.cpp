/*
 * Runs a cycle from OnUpdate: wait, draw a random tab, keep it until its time is up or it is
 * pressed, then pause. Entering a café or finishing a tutorial module reloads the settings from
 * BoostData and restarts the first wait, and leaving the café stops the cycle.
 * _activeBoostTabOnScreen tells the two halves apart: while it is null a tab is sought, otherwise
 * its countdown is watched.
 */
#include "screens/overlays/adverts/BoostTabController.h"

#include <algorithm>

#include "cafe/CafeController.h"
#include "core/collections/CollectionExtensions.h"
#include "flow/GameController.h"
#include "gamedata/BoostData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/overlays/adverts/BoostTabUI.h"
#include "screens/overlays/adverts/ScreenOverlayAdPlacementBase.h"
#include "tutorial/FtueController.h"

REGISTER(BoostTabController)

void BoostTabController::OnCreate() {
    using enum GameDefines::EBoostType;
    WithInstance::OnCreate();
    CafeController::_OnEnterCafe->Add<&BoostTabController::OnEnterCafe>(*this);
    CafeController::_OnExitCafe->Add<&BoostTabController::OnExitCafe>(*this);
    FtueController::_OnModuleFinish->Add<&BoostTabController::OnFtueModuleFinish>(*this);
    _OnTabPressed->Add<&BoostTabController::OnTabPressed>(*this);
    for (const auto type : {SPEED_BOOST, FREE_MONEY, FREE_GOLD, FOOD_FRENZY})
        _boostTabs.push_back(std::make_shared<BoostTab>(type));
}

void BoostTabController::OnEnterCafe(GameDefines::ECafe cafe) {
    _currentCafe = cafe;
    _displayAdTabs = true;
    InitialiseTabs();
}

void BoostTabController::InitialiseTabs() {
    _cafeEnterTime = Clock::RealTime();
    _boostData = GameController::_pBoostData();
    // Without data the earlier settings stay, but OnUpdate does nothing until a later call finds
    // some.
    if (!_boostData) return;
    _delayBeforeFirstTabAppears = _boostData->_pDelayBeforeFirstTabAppears();
    _timeBetweenTabsAppearing = _boostData->_pTimeBetweenTabsAppearing();
    _tabIdleTimeOnScreen = _boostData->_pTabIdleTimeOnScreen();
    _showSpeedBoostTab = _boostData->_pShowSpeedBoostTab();
    _showFreeMoneyTab = _boostData->_pShowFreeMoneyTab();
    _showFreeGoldTab = _boostData->_pShowFreeGoldTab();
    _showFeedingFrenzyTab = _boostData->_pShowFeedingFrenzyTab();
    if (const auto hud = ScreenLayerMainHUD::_pInstance()) hud->InitialiseTabs();
}

// ---- coming and going

void BoostTabController::OnUpdate() {
    Component::OnUpdate();
    if (FtueController::_pBlockAdsAndBoosts() || !_boostData || !_displayAdTabs) return;
    const double now = Clock::RealTime();
    // Both waits must be over. With a café entered at 100 and a first delay of 30, nothing happens
    // before 130. If a tab then goes at 150 and the pause is 60, the next may come from 210.
    if (now < _cafeEnterTime + _delayBeforeFirstTabAppears || now < _tabShowCooldown) return;
    if (!_activeBoostTabOnScreen) TryShowBoostTab();
    if (_activeBoostTabOnScreen && GetActiveTabExpiryTimeSeconds() <= 0) RemoveActiveTab();
}

void BoostTabController::TryShowBoostTab() {
    // Counted from the start of the run, not from the café: with a pause of 60, no tab comes up in
    // the first 60 seconds.
    if (Clock::RealTime() < _timeBetweenTabsAppearing) return;
    const std::shared_ptr<BoostTab> tab = CollectionExtensions::GetRandom(GetListOfValidTabs());
    // When no tab was drawn, no state changes, so OnUpdate draws again in the next frame.
    if (!tab) return;
    tab->MarkShown();
    if (IsScreenShowing<ScreenLayerMainHUD>()) ScreenLayerMainHUD::_pInstance()->ShowAdPlacementTab(tab->_pType());
    _activeBoostTabOnScreen = tab;
}

std::vector<std::shared_ptr<BoostTab>> BoostTabController::GetListOfValidTabs() const {
    return CollectionExtensions::FindAll(_boostTabs, [this](const std::shared_ptr<BoostTab>& tab) {
        return IsSwitchedOn(tab->_pType()) && !tab->_pIsActive() && !tab->IsBlocked(_currentCafe);
    });
}

bool BoostTabController::IsSwitchedOn(GameDefines::EBoostType type) const {
    using enum GameDefines::EBoostType;
    return (type == SPEED_BOOST && _showSpeedBoostTab) || (type == FREE_MONEY && _showFreeMoneyTab) ||
           (type == FREE_GOLD && _showFreeGoldTab) || (type == FOOD_FRENZY && _showFeedingFrenzyTab);
}

void BoostTabController::RemoveActiveTab() {
    if (_activeBoostTabOnScreen && IsScreenShowing<ScreenLayerMainHUD>())
        ScreenLayerMainHUD::_pInstance()->HideBoostTab(_activeBoostTabOnScreen->_pType());
    // Cleared only now, because hiding the tab on the HUD needs its type.
    _activeBoostTabOnScreen = nullptr;
    SetCooldown();
}

void BoostTabController::SetCooldown() { _tabShowCooldown = Clock::RealTime() + _timeBetweenTabsAppearing; }

void BoostTabController::OnTabPressed(BoostTabUI& tab) {
    // Only the tab that is up counts, as RemoveActiveTab takes down the active one, whichever was
    // pressed.
    if (!_activeBoostTabOnScreen || _activeBoostTabOnScreen->_pType() != tab._pType()) return;
    ScreenOverlayAdPlacementBase::TryShowOffer(tab._pType());
    // The tab goes, and the pause begins, even if the offer could not be opened.
    RemoveActiveTab();
}

// ---- the countdown

float BoostTabController::GetActiveTabExpiryTimeSeconds() const {
    if (!_activeBoostTabOnScreen) return 0;
    // A lesson keeps a tab beyond its time.
    const double left = _activeBoostTabOnScreen->_pTimeTabShown() + _tabIdleTimeOnScreen - Clock::RealTime();
    // Shown at 100 with 20 seconds on screen, a tab has 5 left at 115. At 125 the -5 becomes 0.
    return static_cast<float>(std::max(left, 0.0));
}

std::optional<std::string> BoostTabController::GetActiveTabExpiryTimeFormatted() const {
    if (!_activeBoostTabOnScreen) return {};
    return GlobalDefines::TimeSpanToFormattedString(TimeSpan::FromSeconds(GetActiveTabExpiryTimeSeconds()));
}
