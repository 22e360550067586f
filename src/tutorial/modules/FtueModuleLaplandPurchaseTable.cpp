/*
 * Waits for the café, then its screen, then the end of loading, and says one line. After that it
 * opens table taps and points at the last tile in the café's list until a press is reported. The
 * listener from OnStart reports presses through _isTileTapped.
 */
#include "tutorial/modules/FtueModuleLaplandPurchaseTable.h"

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "platform/object/SceneObject.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tutorial/FtueController.h"

void FtueModuleLaplandPurchaseTable::OnStart() {
    SetFlagOn(*Tile::_OnTilePressed, _isTileTapped);
    FtueSeasonModule::OnStart();
}

Routine FtueModuleLaplandPurchaseTable::FtueStage() {
    // Who has found the way here needs no introduction.
    if (!FtueController::IsFtueModuleComplete(EModuleType::LAPLAND))
        FtueController::_pInstance()->ForceModuleCompleted(EModuleType::LAPLAND);
    co_await WaitUntil(&CafeController::_pExists);
    _blockAdsAndBoosts = true;
    co_await WaitUntil(&IsScreenShowing<ScreenCafeRoot>);
    co_await WaitWhile([] { return ScreenCafeRoot::_pInstance()->_pIsShowingLoadingScreen(); });
    co_await Say(LOCALISED_LAPLAND3);

    _blockAllTileTaps = false;
    // A press noted before this point would otherwise end the pointing at once.
    _isTileTapped = false;
    // Held by a copied reference in the lambda, so the target stays the same table for the whole
    // wait.
    const Ref<Tile> table = CafeController::_pInstance()->_pTiles().back();
    co_await PointUntil([table] { return Target{.position = table->Object().Position(), .screen = {}}; },
                        [this] { return _isTileTapped; });
    OnFinish();
}
