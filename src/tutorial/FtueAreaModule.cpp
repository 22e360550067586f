/*
 * Leads the player through one area of the cafe, which _areaType selects: moving the camera there,
 * having its panel opened, giving an upgrade for free and having the panel closed. Listeners set
 * flags such as _isAreaPressed and _isItemPurchased, and the routines wait on those flags while
 * pointing at the target. OnFinish takes back the free prices and shows the bubbles again,
 * whichever step came last.
 */
#include "tutorial/FtueAreaModule.h"

#include "cafe/areas/Management.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/tables/Tile.h"
#include "platform/ui/Button.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/hud/panels/UpgradeSlot.h"
#include "tutorial/FtueController.h"

void FtueAreaModule::OnStart() {
    ListenForAreaPress();
    SetFlagOn(*ScreenOverlayAreas::_OnAnimateInComplete, _isUpgradePanelOpen);
    FtueScriptedModule::OnStart();
}

void FtueAreaModule::OnFinish() {
    SetAreaFree(false);
    SetSlotFree(false);
    ScreenCafeRoot::_pInstance()->ShowBubbles(true);
    FtueScriptedModule::OnFinish();
}

// ---- the area

Ref<CafeAreaBase> FtueAreaModule::Area() const {
    switch (_areaType) {
        case EAreaType::KITCHEN:
            return Kitchen::_pInstance();
        case EAreaType::BAR:
            return Bar::_pInstance();
        case EAreaType::MANAGEMENT:
            return Management::_pInstance();
        default:
            return _tile;
    }
}

// A reference, so that AskToOpenPanel can both lift and set the block. For a tile it is the flag
// for all tiles, not for _tile alone.
bool& FtueAreaModule::AreaTapBlock() {
    switch (_areaType) {
        case EAreaType::KITCHEN:
            return _blockKitchenTap;
        case EAreaType::BAR:
            return _blockBarTap;
        case EAreaType::MANAGEMENT:
            return _blockManagementTap;
        default:
            return _blockAllTileTaps;
    }
}

void FtueAreaModule::ListenForAreaPress() {
    switch (_areaType) {
        case EAreaType::KITCHEN:
            return SetFlagOn(Kitchen::_pInstance()->_OnPressed, _isAreaPressed);
        case EAreaType::BAR:
            return SetFlagOn(Bar::_pInstance()->_OnPressed, _isAreaPressed);
        case EAreaType::MANAGEMENT:
            return SetFlagOn(Management::_pInstance()->_OnPressed, _isAreaPressed);
        default:
            // The event is shared by the tiles, so the flag does not tell which of them was
            // pressed.
            return SetFlagOn(*Tile::_OnTilePressed, _isAreaPressed);
    }
}

Routine FtueAreaModule::MoveCameraToArea() {
    const FtueData& data = *FtueController::_pFtueData();
    switch (_areaType) {
        case EAreaType::KITCHEN:
            MoveCamera(data.GetKitchenCameraData()._cameraPosition);
            break;
        case EAreaType::BAR:
            MoveCamera(data.GetBarCameraData()._cameraPosition);
            break;
        case EAreaType::MANAGEMENT:
            MoveCamera(data.GetManagementCameraData()._cameraPosition);
            break;
        default:
            // This move is awaited itself, so it returns before the zoom reset and the fixed wait,
            // which serve the three areas whose MoveCamera is not awaited.
            co_await FocusCamera(data.GetTileCameraData());
            co_return;
    }
    ResetZoom();
    co_await WaitSeconds(CAMERA_SECONDS);
}

// ---- its panel

ScreenOverlayAreas& FtueAreaModule::Panel() { return *ScreenOverlayAreas::_pInstance(); }

Routine FtueAreaModule::AskToOpenPanel() {
    // A ring timer lies right where the hand points, and would take the tap.
    ScreenCafeRoot::_pInstance()->ShowBubbles(false);
    // Forgets earlier presses, so that one made from now on is what counts, and lifts the tap
    // block while the hand points.
    _isAreaPressed = _isUpgradePanelOpen = AreaTapBlock() = false;
    co_await PointUntil(
        [this] {
            return Target{Area()->_pTapPosition(), {}};
        },
        [this] { return _isAreaPressed && IsScreenShowing<ScreenOverlayAreas>(); });
    AreaTapBlock() = true;
    ScreenCafeRoot::_pInstance()->ShowBubbles(true);
}

Routine FtueAreaModule::WaitForPanel(Ref<Button> focused) {
    DisableAllButtonsExcept(focused);
    // Either is enough: a panel that is already at rest must not hold up the step if its event
    // came before the flag was cleared.
    co_await WaitUntil([this] { return _isUpgradePanelOpen || !Panel()._pIsPlayingAnimation(); });
}

Routine FtueAreaModule::GiveFreeStep(GameDefines::EAreaUpgradeType upgradeType) {
    _upgradeSlot = Panel().GetUpgradeSlot(upgradeType, _areaType);
    const Ref<Button> button = _upgradeSlot->_pUpgradeButton();
    // At once: a quick player presses while the panel slides in, and again.
    Listen(button->_onClick, [this] {
        _isItemPurchased = true;
        // The first click ends the offer, so that the next press is not free as well.
        SetSlotFree(false);
    });
    SetSlotFree(true);
    co_await WaitForPanel(button);
    // When the purchase was made while the panel slid in, the condition already holds here.
    co_await PointOnlyAt(button, [this] { return _isItemPurchased; });
}

Routine FtueAreaModule::AskToClosePanel() { return AskForPress(Panel()._pCloseButton()); }

void FtueAreaModule::SetAreaFree(bool isFree) { Panel().ToggleAreaPurchaseOrUpgradeFree(_areaType, isFree); }

void FtueAreaModule::SetSlotFree(bool isFree) {
    // There is no slot until GiveFreeStep has chosen one, yet OnFinish calls this in any case.
    if (!_upgradeSlot) return;
    _upgradeSlot->_pIsFree(isFree);
    // A slot that is not showing just keeps the new value, without being redrawn.
    if (_upgradeSlot->IsActiveAndEnabled()) _upgradeSlot->Refresh();
}
