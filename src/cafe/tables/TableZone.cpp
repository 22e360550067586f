/*
 * Keeps a part of the dining room locked until it is bought, then opens it for good. Initialise
 * reads the saved state and, for an open zone, lays the carpet and hands its tiles to the café. A
 * tap on a locked zone goes through OnPressed to the purchase panel, whose callback OnPurchased
 * leads to Unlock. Unlock does the same work as Initialise for an open zone, and also restores
 * bought tiles, saves, and has the walkable ground scanned anew. _isUnlocked steers all of this.
 */
#include "cafe/tables/TableZone.h"

#include <fmt/format.h>

#include <algorithm>

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "cafe/areas/WorldTaps.h"
#include "cafe/decor/FloorItem.h"
#include "cafe/tables/Table.h"
#include "cafe/tables/Tile.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/input/HitBox.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/world/ModelRenderer.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tutorial/FtueController.h"

REGISTER(TableZone)

void TableZone::OnCreate() {
    Component::OnCreate();
    _isUnlocked = _isInitUnlocked;
    SetObjsActive({_unlockPfx}, false);
}

void TableZone::Initialise() {
    // The key being there is enough; its value is not read. A zone that is open from the start
    // stays open without one.
    if (SaveManager::HasKey(SaveKey())) _isUnlocked = true;
    ShowLockState();
    if (!_isUnlocked) return;
    ApplyCarpetMaterial();
    AddTilesToCafe();
}

std::string TableZone::SaveKey() const {
    return GlobalDefines::SK_TABLE_ZONE + EnumText(GameController::_pCurrentCafe()) + EnumText(_position);
}

std::vector<Ref<Tile>> TableZone::Tiles() const {
    std::vector<Ref<Tile>> tiles;
    for (const Ref<CafeAreaBase>& area : _areaTiles) {
        // Entries that are missing or are another kind of area are left out, so the result can be
        // shorter than _areaTiles.
        if (const Ref<Tile> tile = area.As<Tile>()) tiles.push_back(tile);
    }
    return tiles;
}

void TableZone::SetObjsActive(std::initializer_list<Ref<SceneObject>> objects, bool isActive) {
    for (const Ref<SceneObject>& object : objects) {
        if (object) object->SetActive(isActive);
    }
}

void TableZone::ShowLockState() {
    // The two groups are always opposites: tiles and carpet for an open zone, tap area and lock
    // for a closed one.
    SetObjsActive({_tilesRoot, _carpetObj}, _isUnlocked);
    SetObjsActive({_tapAreaObj, _lockedObj}, !_isUnlocked);
}

void TableZone::AddTilesToCafe() {
    for (const Ref<Tile>& tile : Tiles()) {
        // The tile joins the café first, because its Initialise asks CafeController for its save
        // index.
        CafeController::_pInstance()->AddTableZoneTile(tile);
        tile->Initialise();
    }
}

void TableZone::ApplyCarpetMaterial() {
    if (!_carpetRenderer || !CafeController::_pExists()) return;
    const auto item =
        InventoryController::GetInventoryItemDataFromAnyCafe(CafeController::_pInstance()->_pCarpetItem());
    const Ref<FloorItem> carpet = item.As<FloorItem>();
    if (!carpet) return;
    _carpetRenderer->SetMaterial(carpet->_pMaterial());
    carpet->ShowMotifOn(*_carpetRenderer);
}

Vec3 TableZone::GetRandomWaiterWanderPosition() const {
    // A zone without wander points answers with the origin, so callers get a position in any case.
    if (_waiterWanderPoints.empty()) return Vec3(0);
    const int index = Random::Range(0, static_cast<int>(_waiterWanderPoints.size()));
    return _waiterWanderPoints[static_cast<std::size_t>(index)]->Position();
}

// ---- buying

bool TableZone::CanBePressed() const {
    // An open zone has nothing left to sell. The other conditions keep a tap from counting while
    // the camera moves, a lesson blocks tiles or another screen is in front.
    if (_isUnlocked || WorldTaps::IsCameraPanning()) return false;
    if (FtueController::_pBlockAllTileTaps() || FtueController::_pBlockTileTapsExceptFtue()) return false;
    return WorldTaps::DoesCameraAllow() && GameController::_pCurrentCafeData() && WorldTaps::IsCafeScreenShowing();
}

void TableZone::OnPressed() {
    if (!CanBePressed()) return;
    const CafeData& cafe = *GameController::_pCurrentCafeData();
    const bool isLeft = _position == EPosition::LEFT;
    // Whatever is not LEFT gets the right zone's prices.
    _purchaseCostMoney = isLeft ? cafe._pLeftTableZoneCost() : cafe._pRightTableZoneCost();
    _purchaseCostGold = isLeft ? cafe._pLeftTableZoneGoldCost() : cafe._pRightTableZoneGoldCost();
    if (!_tapAreaObj) return;

    ScreenCafeRoot::_pInstance()->ShowCafeUpgradePanel(_purchaseCostMoney, _purchaseCostGold, _tapAreaObj->Position(),
                                                       Callback<bool>::To<&TableZone::OnPurchased>(*this));
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_INTERACT);
    const GameData& gameData = *GameController::_pGameData();
    // The sideways shift needs both settings; with only one of them the camera goes to the plain
    // offset.
    const bool isAngled = gameData._pUseAngledPerspectiveLargeCafe() && gameData._pUseLargeCafe();
    MoveCameraHere(isAngled ? ANGLED_CAMERA_OFFSET_X : 0);
}

void TableZone::MoveCameraHere(float offsetX) const {
    const Ref<CameraController> camera = CameraController::_pInstance();
    if (camera && _tapAreaObj) camera->AutoMoveCamera(_tapAreaObj->Position() + CAMERA_OFFSET + Vec3(offsetX, 0, 0));
}

// The currency makes no difference here: money and gold both open the zone in the same way.
void TableZone::OnPurchased(bool /*isPurchasedMoney*/) {
    Unlock();
    if (const Ref<CurrencyController> currency = CurrencyController::_pInstance()) {
        currency->OnSomethingPurchased(EnumText(_position), 0);
    }
}

void TableZone::Unlock() {
    // A bundle can open the zone while its panel is still on offer.
    if (_isUnlocked) return;
    // Set before ShowLockState, which reads it to decide what is visible.
    _isUnlocked = true;
    ShowLockState();
    SetObjsActive({_unlockPfx}, true);
    ApplyCarpetMaterial();
    AddTilesToCafe();
    // Runs after all tiles have joined the café, since ValidateTile passes over those that are not
    // in its list.
    for (const Ref<Tile>& tile : Tiles()) ValidateTile(tile);
    CafeController::_pInstance()->CheckCafeExpansionBundleIsStillValid();

    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_REVEAL);
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_REWARD);
    // This is the key that Initialise looks for on the next visit.
    SaveManager::SaveField(SaveKey(), true);
    OnApplicationPauseManager::RequestSave();
    MoveCameraHere(0);
    // A routine, because the scan may have to wait for another one, while the rest of the opening
    // should be done at once.
    StartRoutine(RescanNavigation());
}

void TableZone::ValidateTile(Ref<Tile> tile) {
    const std::vector<Ref<Tile>>& tiles = CafeController::_pInstance()->_pTiles();
    if (!tile || std::ranges::find(tiles, tile) == tiles.end()) return;
    // Only a table that was bought and saved but is not standing yet is restored. One that already
    // has its table is left as it is, so its guests are not set up twice.
    if (tile->IsBought() && !tile->_pTable() && tile->HasSavedLevel()) tile->Restore();
}

Routine TableZone::RescanNavigation() {
    // A request that comes while another is pending would be dropped.
    if (GameController::_pIsScanningNav()) co_await WaitWhile(&GameController::_pIsScanningNav);
    if (_collider) {
        // Half the size is the reach from the centre: a box 10 wide passes 5.
        GameController::ScanNavWithBounds(_collider->Centre(), _collider->WorldSize() / 2.0f);
        co_return;
    }
    Log::Error(fmt::format("{} Collider not assigned. Needed to scan the Nav Mesh", LOG_PREFIX));
    // Without a box the scan is still asked for, only without bounds, so that the new floor is not
    // forgotten.
    GameController::ScanNavWithDelay(0);
}
