/*
 * Runs the overlay that shows one panel for the café's current area, from sliding in to letting go
 * of the area. OnShowScreen clears what the last closing left, plays the clip and has
 * RefreshPageContent choose the panel; the arrows and header calls then go to that panel.
 * BtnOnClose starts the fade and the clip out, and EndFlowWhenOut ends the flow once the clip is
 * over. The area itself is released in OnExitScreen. The remaining getters find buttons and slots
 * by fixed panel index, whichever panel is showing.
 */
#include "screens/hud/panels/ScreenOverlayAreas.h"

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/HappinessBar.h"
#include "screens/hud/panels/AreaBoostPanel.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/ScreenOverlayAssignTable.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "services/ads/InterstitialAdController.h"
#include "tutorial/FtueController.h"

REGISTER(ScreenOverlayAreas)

const std::map<GameDefines::EAreaType, int> ScreenOverlayAreas::AREA_PANEL_LOOKUP = {
    {EAreaType::TABLE, TABLE_CONTENT_INDEX},
    {EAreaType::KITCHEN, KITCHEN_CONTENT_INDEX},
    {EAreaType::BAR, BAR_CONTENT_INDEX},
    {EAreaType::MANAGEMENT, MANAGEMENT_CONTENT_INDEX},
    {EAreaType::FRONT_OF_HOUSE, FRONT_OF_HOUSE_CONTENT_INDEX}};

void ScreenOverlayAreas::OnCreate() {
    WithInstance::OnCreate();
    Elements::SetActive(_areaBoostPanel, false);
    // The event is static, so OnDestroy must remove the handler. It calls ClosePanel because a
    // claim can come while this screen is not showing.
    HappinessBar::_OnClaimButtonPressed->Add<&ScreenOverlayAreas::ClosePanel>(*this);
}

void ScreenOverlayAreas::OnDestroy() {
    HappinessBar::_OnClaimButtonPressed->RemoveAll(*this);
    WithInstance::OnDestroy();
}

void ScreenOverlayAreas::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    const bool isCovered = IsScreenShowing<ScreenOverlayAssignTable>();
    Elements::SetActive(_btnClose, !isCovered);
    // _hasNavButtons keeps what was last asked for, so the arrows come back by themselves when the
    // covering screen goes.
    Elements::SetActive(_navButtons, _hasNavButtons && !isCovered);
}

bool ScreenOverlayAreas::_pIsPlayingAnimation() const { return _animation && _animation->IsPlaying(); }

void ScreenOverlayAreas::OnInstantButtonAction() {
    ScreenBaseProject::OnInstantButtonAction();
    PlaySound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
}

// ---- showing

void ScreenOverlayAreas::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    // Must come before the new clip: a closing leaves the group transparent and not interactable,
    // and its fade would go on into this showing.
    UndoLastClose();
    _isShowingShortPanel = IsShowingShortPanel();
    if (_animation) _animation->Play(_isShowingShortPanel ? ANIM_PANEL_IN_SHORT : ANIM_PANEL_IN);
    // Started after Play, since the routine waits on the clip and would otherwise find nothing
    // playing.
    StartRoutine(AnnounceWhenIn());
    LockCamera();
    RefreshPageContent();
}

/// The fade outlasts the slide, and may still be running when the next area is tapped.
void ScreenOverlayAreas::UndoLastClose() {
    _isClosingScreen = false;
    // Stops a move to the full position that is left from the last showing.
    if (_areaPanelsRoot) Tween::KillAllOf(*_areaPanelsRoot);
    if (!_canvasGroup) return;
    Tween::KillAllOf(*_canvasGroup);
    _canvasGroup->SetAlpha(1);
    _canvasGroup->SetInteractable(true);
}

bool ScreenOverlayAreas::IsShowingShortPanel() {
    const Ref<CafeAreaBase> area = Panels::CurrentArea();
    // Only a bought table that is a Tile gets the full panel. A table not yet bought and every
    // other area type get the short one; with no area at all the answer is false.
    return area && !(area->_pAreaType() == EAreaType::TABLE && area.As<Tile>() && area->IsBought());
}

Routine ScreenOverlayAreas::AnnounceWhenIn() {
    co_await WaitWhile([this] { return _pIsPlayingAnimation(); });
    _OnAnimateInComplete->Raise();
}

void ScreenOverlayAreas::RefreshPageContent() {
    const Ref<CafeAreaBase> area = Panels::CurrentArea();
    // Without an area the page stays as it was, and so does _currentAreaPanel.
    if (!area) return;
    // All go off first, so no two pages show together. If the area's type has no panel, none is
    // left on and _currentAreaPanel is empty.
    for (const Ref<AreaPanelBase>& panel : _areaPanels) Elements::SetActive(panel, false);
    _currentAreaPanel = PanelFor(area->_pAreaType());
    if (!_currentAreaPanel) return;
    _currentAreaPanel->Object().SetActive(true);
    _currentAreaPanel->Refresh();
}

void ScreenOverlayAreas::RefreshAreaHeaderValues() {
    if (_currentAreaPanel) _currentAreaPanel->RefreshAreaHeaderValues();
}

void ScreenOverlayAreas::MoveAreaPanelUpToFullPosition() {
    // Only a short panel can move up. The flag is cleared straight away, so a second call does not
    // start the move again.
    if (!_areaPanelsRoot || !_isShowingShortPanel) return;
    _isShowingShortPanel = false;
    // The x of the target has no effect, as the tween is limited to the y axis.
    Tween::To<&UiRect::AnchoredPosition, &UiRect::SetAnchoredPosition>(*_areaPanelsRoot, Vec2(0, AREA_PANEL_FULL_POS_Y),
                                                                       MOVE_UP_SECONDS)
        .Only(Axis::Y);
}

void ScreenOverlayAreas::BtnOnUpgradeBoost() {
    if (!_areaBoostPanel) return;
    _areaBoostPanel->Object().SetActive(true);
    _areaBoostPanel->Refresh();
}

// ---- from area to area

void ScreenOverlayAreas::ToggleNavButtons(bool isActive) {
    _hasNavButtons = isActive;
    Elements::SetActive(_navButtons, isActive);
}

void ScreenOverlayAreas::BtnOnNavLeft() {
    // The panel handles the step first. The transition then reads _currentAreaPanel again, so it
    // plays on the new panel if the step has changed it.
    if (_currentAreaPanel) _currentAreaPanel->OnNavLeft();
    PlayPageTransitionAnimationLeft();
}

void ScreenOverlayAreas::BtnOnNavRight() {
    if (_currentAreaPanel) _currentAreaPanel->OnNavRight();
    PlayPageTransitionAnimationRight();
}

void ScreenOverlayAreas::PlayPageTransitionAnimationLeft() {
    if (_currentAreaPanel) _currentAreaPanel->PlayPageTransitionAnimationLeft();
}

void ScreenOverlayAreas::PlayPageTransitionAnimationRight() {
    if (_currentAreaPanel) _currentAreaPanel->PlayPageTransitionAnimationRight();
}

// ---- closing

void ScreenOverlayAreas::BtnOnClose() {
    // The first check makes a second press during the closing do nothing; it would otherwise start
    // the clip and the routine again.
    if (_isClosingScreen || FtueController::IsSet(&FtueModuleBase::_pBlockAreaCloseButton)) return;
    if (_canvasGroup) {
        Tween::To<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(*_canvasGroup, 0.0f, FADE_OUT_SECONDS);
        // An arrow that was pressed on the way out would leave the camera on a table.
        _canvasGroup->SetInteractable(false);
    }
    if (const Ref<CameraController> camera = CameraController::_pInstance()) camera->UnFocusCamera();
    // The same clip serves short and full panels. It must play before EndFlowWhenOut starts, which
    // waits for it.
    if (_animation) _animation->Play(ANIM_PANEL_OUT_SHORT);
    StartRoutine(EndFlowWhenOut());
    CameraController::OnUIButtonPressed();
    PlaySound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
    _isClosingScreen = true;
    if (const auto interstitials = InterstitialAdController::_pInstance()) interstitials->TryShowInterstitial();
}

Routine ScreenOverlayAreas::EndFlowWhenOut() {
    co_await WaitWhile([this] { return _pIsPlayingAnimation(); });
    // Only the clip is awaited, not the fade, so the fade can still be running when the flow ends.
    _isClosingScreen = false;
    EndFlow();
}

void ScreenOverlayAreas::ClosePanel() {
    if (_pIsShowing()) BtnOnClose();
}

void ScreenOverlayAreas::BtnCloseArea() {
    const Ref<CameraController> camera = CameraController::_pInstance();
    // Stricter than BtnOnClose: any active lesson stops a tap on the café, while the close button
    // is stopped only by a lesson that blocks it.
    if ((camera && camera->_pIsWorldSpaceUiBlocked()) || FtueController::_pIsFtueModuleActive()) return;
    BtnOnClose();
}

// Skips the clip, the fade, the camera's release and the interstitial. OnExitScreen remains the
// place for cleaning up that does not depend on BtnOnClose.
void ScreenOverlayAreas::ForceCloseImmediately() { EndFlow(); }

void ScreenOverlayAreas::OnExitScreen() {
    ScreenBaseProject::OnExitScreen();
    // An empty reference lets go of the area. From then on Panels::CurrentArea finds none.
    if (CafeController::_pExists()) CafeController::_pInstance()->_pCurrentCafeArea({});
    // The focus on the area has taken it down, and not every way out ends the focus.
    CameraController::_pCanPanAndZoom(true);
}

void ScreenOverlayAreas::OpenShop() {
    if (FtueController::_pIsFtueModuleActive()) return;
    // Comes before the check of the shop, so this panel closes even when the shop does not exist
    // or is already showing.
    BtnOnClose();
    if (!ScreenOverlayPremiumShop::_pInstance() || IsScreenShowing<ScreenOverlayPremiumShop>()) return;
    CloseAllOverlayScreens();
    TryShowOverlay<ScreenOverlayPremiumShop>();
}

// ---- for the lessons

Ref<AreaPanelBase> ScreenOverlayAreas::PanelAt(int index) const {
    // Only the upper end is checked; the callers pass the content index constants, which start at
    // 0. A list with fewer panels gives an empty reference.
    return index < std::ssize(_areaPanels) ? _areaPanels[static_cast<std::size_t>(index)] : Ref<AreaPanelBase>();
}

Ref<AreaPanelBase> ScreenOverlayAreas::PanelFor(EAreaType areaType) const {
    // A type without an entry gives an empty reference, which callers must check.
    const auto found = AREA_PANEL_LOOKUP.find(areaType);
    return found == AREA_PANEL_LOOKUP.end() ? Ref<AreaPanelBase>() : PanelAt(found->second);
}

Ref<Button> ScreenOverlayAreas::UpgradeButtonAt(int index) const {
    const Ref<AreaPanelBase> panel = PanelAt(index);
    return panel ? panel->_pUpgradeBtn() : Ref<Button>();
}

Ref<Button> ScreenOverlayAreas::_pTablePurchaseButton() const {
    // The cast also gives none when the panel in that place is of another kind, so both cases end
    // in an empty button.
    const Ref<AreaPanelTable> panel = PanelAt(TABLE_CONTENT_INDEX).As<AreaPanelTable>();
    return panel ? panel->_pPurchaseBtn() : Ref<Button>();
}

Ref<Button> ScreenOverlayAreas::_pAssignMenuItemButton() const {
    const Ref<AreaPanelTable> panel = PanelAt(TABLE_CONTENT_INDEX).As<AreaPanelTable>();
    return panel ? panel->_pAssignMenuItemBtn() : Ref<Button>();
}

Ref<UpgradeSlot> ScreenOverlayAreas::GetUpgradeSlot(GameDefines::EAreaUpgradeType upgradeType,
                                                    EAreaType areaType) const {
    // The bar has its own store room; every other area type leads to the kitchen's.
    if (upgradeType == GameDefines::EAreaUpgradeType::STORE_ROOM) {
        const Ref<AreaPanelBase> panel =
            PanelAt(areaType == EAreaType::BAR ? BAR_CONTENT_INDEX : KITCHEN_CONTENT_INDEX);
        if (panel) return panel->_pStoreRoomUpgradeSlot();
    } else if (upgradeType == GameDefines::EAreaUpgradeType::EXTRA_STAFF && areaType == EAreaType::MANAGEMENT) {
        if (const Ref<AreaPanelBase> panel = PanelAt(MANAGEMENT_CONTENT_INDEX)) return panel->_pStaffUpgradeSlot();
    }
    // Reached for other upgrade types, for extra staff outside management, and when the panel is
    // not in the list.
    return {};
}

void ScreenOverlayAreas::ToggleAreaPurchaseOrUpgradeFree(EAreaType areaType, bool isFree) {
    // Front of house has a panel in the lookup, so it has to be left out by name.
    if (areaType == EAreaType::FRONT_OF_HOUSE) return;
    // The flag goes to the panel of that type, not to the current one, so it can be set before the
    // panel is shown.
    if (const Ref<AreaPanelBase> panel = PanelFor(areaType)) panel->_pIsFree(isFree);
}
