/*
 * Has the player open the table's panel, buy the table and close the panel again. CanStart finds
 * the tile or skips the lesson when a table is owned already. OnStart prepares the currency and
 * listens for the upgrade, and the script holds the pointer on the purchase button until that
 * event sets _isTileUpgraded.
 */
#include "tutorial/modules/FtueModulePurchaseTable.h"

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "economy/currency/CurrencyController.h"
#include "flow/camera/CameraController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/ui/Button.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "tutorial/FtueConditions.h"

void FtueModulePurchaseTable::Initialise() {
    BlockCafe();
    _blockAllPopupTaps = false;
    _blockTileTapsExceptFtue = _blockAutoAttract = _blockAutoSeating = true;
    _hideTilesExceptFtue = _hideBottomPanel = true;
}

bool FtueModulePurchaseTable::CanStart() {
    if (!FtueConditions::IsFirstCafeReady() || !FtueConditions::IsCafeScreenOnTop()) return false;
    // Asked before the tile is looked up, so a café with any table skips the lesson whether or not
    // a tile would be found.
    if (CafeController::NumOfTablesPurchased() > 0) return SkipAsNotNeeded();
    _tile = FtueConditions::FindFtueTile();
    if (!_tile) return false;
    return _tile->IsBought() ? SkipAsNotNeeded() : FtueConditions::IsAreasOverlayIdle();
}

void FtueModulePurchaseTable::OnStart() {
    CurrencyController::PrepareForFtue();
    SetFlagOn(*Tile::_OnAreaUpgrade, _isTileUpgraded);
    FtueAreaModule::OnStart();
}

Routine FtueModulePurchaseTable::FtueStage() {
    co_await ShowCafe();
    // Free before the panel can be opened, and until the purchase has been reported. Ending it
    // sooner would put the price back while the player is still to buy.
    SetAreaFree(true);
    co_await Say("FTUE_PURCHASE_TABLE");
    co_await MoveCameraToArea();
    co_await AskToOpenPanel();

    const Ref<Button> purchase = Panel()._pTablePurchaseButton();
    co_await WaitForPanel(purchase);
    co_await PointOnlyAt(purchase, [this] { return _isTileUpgraded; });
    SetAreaFree(false);
    co_await AskToClosePanel();

    ResetZoom();
    co_await WaitSeconds(CAMERA_SECONDS);
    OnFinish();
}

Routine FtueModulePurchaseTable::ShowCafe() {
    co_await WaitSeconds(OPENING_SECONDS);
    const Ref<CameraController> camera = CameraController::_pInstance();
    // Without a camera or a pan animation this is an empty reference, and only the two pauses
    // remain.
    if (const Ref<ClipPlayer> pan = camera ? camera->_pCameraPanAnimation() : Ref<ClipPlayer>()) {
        pan->Play();
        co_await WaitWhile([pan] { return pan->IsPlaying(); });
    }
    co_await WaitSeconds(PAUSE);
}
