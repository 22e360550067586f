/*
 * Takes the player through one complete piece of research: opening the screen, starting, finishing
 * through the ad button, collecting and turning over the new dish. Each stage waits for a state of
 * ResearchController or for a screen to appear, not for the tap itself. Between stages the buttons
 * are disabled, so the player cannot run ahead of the spoken lines.
 */
#include "tutorial/modules/FtueModuleResearch.h"

#include "economy/inventory/ResearchController.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/ui/Button.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/overlays/progression/ScreenOverlayNewMenuItem.h"
#include "screens/overlays/progression/ScreenOverlayResearch.h"
#include "tutorial/FtueConditions.h"
#include "ui/widgets/AdButton.h"

namespace {
using ResearchState = ResearchController::EResearchState;

bool IsResearch(ResearchState state) { return ResearchController::_pInstance()->_pResearchState() == state; }

bool HasResearchedBefore() {
    // One sign is enough: the saved key, a state other than WAITING, all research complete, or an
    // item already chosen.
    return SaveManager::HasKey(GlobalDefines::SK_HAS_DONE_RESEARCH) || !IsResearch(ResearchState::WAITING) ||
           ResearchController::_pIsAllResearchComplete() || ResearchController::_pInstance()->_pCurrentResearchedItem();
}
}  // namespace

bool FtueModuleResearch::CanStart() {
    if (!FtueConditions::IsFirstCafeReady() || !FtueConditions::HasCafeScreens()) return false;
    if (!ScreenLayerMainHUD::_pInstance()->_pResearchButton() || !ScreenOverlayResearch::_pInstance()) return false;
    // The controller's existence is settled here because HasResearchedBefore uses its instance
    // without asking.
    if (!FtueConditions::IsCafeScreenOnTop() || !FtueConditions::IsAreasOverlayIdle() ||
        !ResearchController::_pExists())
        return false;
    // Earlier research skips the lesson for good reason only after the checks above; until they
    // pass, the answer is simply not yet.
    return HasResearchedBefore() ? SkipAsNotNeeded() : static_cast<bool>(FtueConditions::FindFtueTile());
}

void FtueModuleResearch::OnStart() {
    SetFlagOn(*ScreenOverlayNewMenuItem::_OnRevealed, _isRevealed);
    FtueScriptedModule::OnStart();
}

Routine FtueModuleResearch::FtueStage() {
    co_await OpenTestKitchen();
    co_await ResearchOneDish();
    co_await WatchReveal();
    co_await WaitSeconds(PAUSE);
    EnableHud();
    OnFinish();
}

Routine FtueModuleResearch::OpenTestKitchen() {
    const Ref<Button> button = ScreenLayerMainHUD::_pInstance()->_pResearchButton();
    DisableHudExcept(button);
    co_await ReturnToCafe();
    co_await WaitSeconds(SHORT_PAUSE);
    co_await Say(LOCALISED_NODE_RESEARCH1);
    co_await PointAt(button, &IsScreenShowing<ScreenOverlayResearch>);
}

Routine FtueModuleResearch::ResearchOneDish() {
    const Ref<ScreenOverlayResearch> screen = ScreenOverlayResearch::_pInstance();
    DisableAllButtons();
    co_await Say(LOCALISED_NODE_RESEARCH2);
    // Points until the research leaves WAITING, so a tap that starts nothing keeps the pointer
    // where it is.
    co_await PointOnlyAt(screen->_pResearchButton(), [] { return !IsResearch(ResearchState::WAITING); });

    DisableAllButtons();
    co_await WaitSeconds(PAUSE);
    co_await Say(LOCALISED_NODE_RESEARCH3);
    // Only COMPLETE ends this step, however the research gets there.
    co_await PointOnlyAt(screen->_pAdButtonFinish()->_pButton(), [] { return IsResearch(ResearchState::COMPLETE); });

    DisableAllButtons();
    co_await WaitSeconds(PAUSE);
    co_await Say(LOCALISED_NODE_RESEARCH4);
    // Leaves just the collect button usable. The step ends when the new dish's screen shows, which
    // WatchReveal then takes over.
    DisableAllButtonsExcept(screen->_pCollectButton());
    co_await PointUntil([screen] { return TargetOf(*screen->_pCollectButton()); },
                        &IsScreenShowing<ScreenOverlayNewMenuItem>);
}

Routine FtueModuleResearch::WatchReveal() {
    const Ref<ScreenOverlayNewMenuItem> reveal = ScreenOverlayNewMenuItem::_pInstance();
    // Clears a reveal noted earlier, which would end the pointing before the player has turned
    // this dish over.
    _isRevealed = false;
    co_await PointOnlyAt(reveal->_pTurnButton(), [this] { return _isRevealed; });
    DisableAllButtons();
    // The reveal can be reported while its animation still runs, and the line should not talk over
    // it.
    co_await WaitWhile([reveal] { return reveal->_pAnim()->IsPlaying(); });
    // Locked by itself until the last line has been said, so the player cannot collect during the
    // explanation.
    reveal->_pCollectButton()->SetInteractable(false);
    co_await WaitSeconds(PAUSE);
    co_await Say(LOCALISED_NODE_RESEARCH5);
    reveal->_pCollectButton()->SetInteractable(true);
    EnableAllButtons();
}
