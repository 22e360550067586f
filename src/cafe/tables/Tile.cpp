/*
 * Runs the buying, levels and looks of a table place. Initialise builds the save keys from the
 * tile's index, loads the level and the five tracks, and applies them without effects. Later
 * changes come in through LevelUp and ProcessAreaUpgrade, which update the visuals and income and
 * then raise events for the rest of the game. SetTableUpgrade is the one path by which a track's
 * level becomes visible, for restored and new steps alike. Lessons can hide the tile, which
 * changes its marker and whether it takes taps.
 */
#include "cafe/tables/Tile.h"

#include <fmt/format.h>

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "cafe/SavedValues.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/areas/WorldTaps.h"
#include "cafe/tables/Table.h"
#include "economy/currency/CurrencyController.h"
#include "economy/goals/GoalsController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Sequence.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/world/ParticleEffect.h"
#include "tutorial/FtueController.h"
#include "tutorial/FtueModuleBase.h"
#include "ui/haptics/HapticManager.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(Tile)

namespace {

constexpr float MARKER_DELAY = 1;
constexpr float MARKER_GROW_SECONDS = 0.5f;
constexpr Vec3 TILE_PUNCH_DEGREES{0, 25, 0};
constexpr float TILE_PUNCH_SECONDS = 1;

/// The turn about y by which a flat picture faces the kind of camera in use.
float YawTowardsCamera() {
    constexpr float ORTHOGRAPHIC = -35;
    constexpr float ANGLED = -22;
    const Ref<GameData> gameData = GameController::_pGameData();
    if (!gameData) return 0;
    // The orthographic camera wins when both settings are on. Without game data the picture is not
    // turned.
    if (gameData->_pUseOrthographicCamera()) return ORTHOGRAPHIC;
    return gameData->_pUseAngledPerspectiveLargeCafe() ? ANGLED : 0;
}

}  // namespace

void Tile::OnCreate() {
    CafeAreaBase::OnCreate();
    // These three events outlive the tile, so OnDestroy has to remove each handler that is added
    // here.
    CafeController::_OnExitCafe->Add<&Tile::OnExitCafe>(*this);
    FtueController::_OnModuleStart->Add<&Tile::OnFtueModuleStart>(*this);
    FtueController::_OnModuleFinish->Add<&Tile::OnFtueModuleFinish>(*this);
    if (_foodImage) _foodImage->Object().SetActive(false);
    if (_foodUiTrans) _foodUiTrans->SetLocalEuler({0, YawTowardsCamera(), 0});
}

void Tile::OnDestroy() {
    CafeAreaBase::OnDestroy();
    CafeController::_OnExitCafe->RemoveAll(*this);
    FtueController::_OnModuleStart->RemoveAll(*this);
    FtueController::_OnModuleFinish->RemoveAll(*this);
}

std::string Tile::_pName() const {
    // _tableNumber counts from 0, so the value 2 is shown as 3.
    return fmt::format("{} {}", LocalisationFacade::Instance()->GetString(LOCALISED_NODE_TABLE_PREF), _tableNumber + 1);
}

// ---- opening the café

void Tile::Initialise() {
    const GameDefines::ECafe cafe = GameController::_pCurrentCafe();
    // Comes first because _saveKey, _boostEventId and TableNumberKey all end in this index. A
    // different index would read another table's save.
    _tileIndex = CafeController::_pInstance()->GetTileSaveIndex(*this);
    _maxLevel = GlobalDefines::MAX_TABLE_LEVEL;
    _saveKey = fmt::format("{}{}", MakeSaveKey(), _tileIndex);
    _boostEventId =
        fmt::format("{}{}{}{}", GlobalDefines::SK_AREA_BOOST_TIMER, EnumText(cafe), EnumText(_areaType), _tileIndex);
    Load();
    using enum GameDefines::EAreaUpgradeType;
    for (const EAreaUpgradeType track : {SEAT, DECOR, CONDIMENT, PLANTS, LIGHTING}) AddUpgrade(track);
    // A saved number is held to the range from 0 to MAX_TABLES_IN_CAFE - 1, with the present
    // number as the fallback.
    _tableNumber = SavedValues::LoadNumber(TableNumberKey(), _tableNumber, 0, GlobalDefines::MAX_TABLES_IN_CAFE - 1);
    _menuItem = InventoryController::GetRandomMenuItem(cafe);
    _currentTableItem = LoadTileCurrentTableInventoryItem();

    RefreshTapMarker();
    SetTableMenuItemVisual(false);
    // True marks a restore, which keeps SetSeatLevel from playing its pop and sound when the café
    // opens.
    ApplyAllUpgrades(true);
}

void Tile::Restore() {
    CafeAreaBase::Restore();
    SetTimesForLevel();
    if (IsBought()) {
        InstallTable(false);
        // Guests appear at once only if no remaining lesson blocks automatic seating; if
        // FtueController is not there, none are placed.
        const bool mayHaveGuests =
            FtueController::_pExists() && !FtueController::IsAnyRemainingModulesBlockAutoSeating();
        if (mayHaveGuests) AddRandomAmountOfCustomersToTable();
    }
    // Only the tile's own figure is worked out here. UpdateIncome would also set the café's idle
    // income.
    SetIncome();
}

bool Tile::HasSavedLevel() const { return SaveManager::HasKey(_saveKey); }

std::string Tile::TableNumberKey() const {
    return fmt::format("{}{}{}", EnumText(GameController::_pCurrentCafe()), GlobalDefines::SK_TILE_PURCHASED_ORDER,
                       _tileIndex);
}

// The furniture is lent from a pool, so it goes back when the café is left.
void Tile::OnExitCafe(GameDefines::ECafe) { ReturnTable(); }

// ---- levels

void Tile::LevelUp() {
    CafeAreaBase::LevelUp();
    // Levels start at 0, so reaching 0 is the purchase itself and not an upgrade.
    if (_level == 0) OnTablePurchased();
    _OnAreaUpgrade->Raise();
}

void Tile::OnLevelUp() {
    SetTimesForLevel();
    if (_upgradeAnimation) _upgradeAnimation->Play(UPGRADE_ANIMATION);
    if (_level == 0) {
        SetTableMenuItemVisual(true);
        RefreshTapMarker();
    } else {
        // Left out at level 0, which keeps the purchase from counting as a level change.
        _OnLevelChanged->Raise();
    }
}

void Tile::SetTimesForLevel() {
    const GameData& gameData = *GameController::_pGameData();
    _eatingTime = gameData.GetTableEatSpeed(_level);
    _jobTime = gameData.GetTableOrderSpeed(_level);
    _eventTimer.SetJobTime(static_cast<float>(_jobTime));
}

void Tile::OnTablePurchased() {
    // The count includes this table by now: for the third purchase it is 3, which gives the number
    // 2.
    _tableNumber = CafeController::NumOfTablesPurchased() - 1;
    // Before the advert that a new table may bring, during which the game can be closed.
    SaveManager::SaveField(TableNumberKey(), _tableNumber);
    // Set before SetupTable, so the new table starts from the first seat layout.
    _seatLevel = 0;
    SetTableMenuItemVisual(true);
    RefreshTapMarker();
    SetupTable();
    // False lets the seat track play its pop and sound, as this is a fresh purchase.
    ApplyAllUpgrades(false);
    GameController::_pTotalNumTablesPurchased(GameController::_pTotalNumTablesPurchased() + 1);
    if (CafeController::_pExists()) GameController::_OnTablePurchased->Raise(GameController::_pCurrentCafe());
    PlayCafeSound(GlobalDefines::AUDIOGROUP_MEGA_UPGRADE);
    UpdateIncome();
    GoalsController::OnTablePurchase(*this);
    _OnTilePurchase->Raise();
}

void Tile::ProcessMegaUpgrade() {
    CafeAreaBase::ProcessMegaUpgrade();
    PlayPunchAnimation();
}

bool Tile::IsUpgradeBoostAvailable() const {
    const int next = GetNextMegaUpgradeLevel();
    // The boost opens 11 levels ahead. With the next mega upgrade at 25 it is available from level
    // 14 on, but not at 25 itself.
    return _level >= next - UPGRADE_BOOST_ACTIVATION_LEVEL && _level != next;
}

// ---- tracks

void Tile::ProcessAreaUpgrade(EAreaUpgradeType upgradeType, int level) {
    CafeAreaBase::ProcessAreaUpgrade(upgradeType, level);
    // Goes before UpdateIncome and the event, so listeners find the new step already in place.
    SetTableUpgrade(upgradeType, level, false);
    if (_tableSpinAnimation) _tableSpinAnimation->Play();
    UpdateIncome();
    _OnAreaUpgrade->Raise();
}

void Tile::RestoreAreaUpgrade(EAreaUpgradeType upgradeType, int level) {
    CafeAreaBase::RestoreAreaUpgrade(upgradeType, level);
    SetTableUpgrade(upgradeType, level, true);
    SetTableMenuItemVisual(true);
    RefreshTapMarker();
}

void Tile::ApplyAllUpgrades(bool isRestore) {
    for (const auto& upgrade : _upgrades) SetTableUpgrade(upgrade->_pUpgradeType(), upgrade->_pLevel(), isRestore);
}

void Tile::SetTableUpgrade(EAreaUpgradeType upgradeType, int level, bool isRestore) {
    // Until the table is bought, the four decoration tracks get NOT_BOUGHT in place of their
    // level. Seats use the real level, which has to be remembered even while no table stands.
    const int shown = IsBought() ? level : NOT_BOUGHT;
    switch (upgradeType) {
        case EAreaUpgradeType::SEAT:
            SetSeatLevel(level, isRestore);
            break;
        case EAreaUpgradeType::DECOR:
            ShowOnly(_upgradesDecor, shown);
            break;
        case EAreaUpgradeType::CONDIMENT:
            ShowOnly(_upgradesCondiments, shown);
            break;
        case EAreaUpgradeType::LIGHTING:
            ShowOnly(_upgradesLighting, shown);
            break;
        case EAreaUpgradeType::PLANTS:
            ShowOnly(_upgradesPlants, shown);
            break;
        default:
            break;
    }
}

void Tile::SetSeatLevel(int level, bool isRestore) {
    _seatLevel = level;
    if (_table) _table->SetTableSeatLayout(level);
    // Follows the change of layout, because the guests have to move to the seats that are now
    // current.
    ReseatCustomers();
    if (isRestore) return;
    if (_upgradeAnimation) _upgradeAnimation->Play(POP_ANIMATION);
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_POP);
}

void Tile::SetIncome() {
    // A place that is not bought keeps its _income as it was, since the sum is only started afresh
    // after this check.
    if (_upgrades.empty() || !IsBought()) return;
    // Starting from 0 lets this run any number of times without adding the tracks up twice.
    _income = 0;
    for (const auto& upgrade : _upgrades) _income += upgrade->GetUpgradeIncome();
}

void Tile::UpdateIncome() {
    SetIncome();
    if (CurrencyController::_pExists()) CurrencyController::SetCafeIdleIncome(GameController::_pCurrentCafe());
}

float Tile::GetTotalProgressNormalised() const {
    int reached = 0;
    int all = 0;
    for (const auto& upgrade : _upgrades) {
        // A track at level 0 already counts as one step. Two tracks at levels 0 and 2, each with a
        // maximum of 5, give (1 + 3) / 10 = 0.4.
        reached += upgrade->_pLevel() + 1;
        all += upgrade->_pMaxLevel();
    }
    // Without tracks the sum is 0, and the check avoids a division by it.
    return all > 0 ? static_cast<float>(reached) / static_cast<float>(all) : 0;
}

// ---- looks

void Tile::RefreshTapMarker() {
    if (!_tapMarker) return;
    // A lesson that hides tiles takes the marker away too, except on the tutorial's own table.
    const bool isWanted = !IsBought() && (!_isHidden || _isFtueTile);
    // Many callers ask for a refresh. Stopping when nothing changes keeps a visible marker from
    // shrinking and growing again each time.
    if (isWanted == _tapMarker->IsActive()) return;
    _tapMarker->SetActive(isWanted);
    if (!isWanted) return;
    Tween::KillAllOf(*_tapMarker);
    // Starts at no size, so the marker stays unseen through the delay of 1 second and then grows
    // for half a second.
    _tapMarker->SetLocalScale(Vec3(0));
    Sequence().Wait(MARKER_DELAY).Append(Tween::Scale(*_tapMarker, 1, MARKER_GROW_SECONDS).Eased(Ease::OUT_BOUNCE));
}

void Tile::SetTableMenuItemVisual(bool play) {
    // Before the purchase the food picture stays hidden, as OnCreate left it.
    if (!IsBought()) return;
    if (_foodImage) {
        _foodImage->Object().SetActive(true);
        if (_menuItem) _foodImage->SetSprite(_menuItem->_pIcon());
    }
    if (play && _foodImageAnimation) _foodImageAnimation->Play();
}

void Tile::PlayPunchAnimation() {
    Tween::KillAllOf(Object());
    // A punch that was cut short leaves the tile partly turned. Going back to zero first keeps
    // such leftovers from adding up.
    Object().SetLocalEuler(Vec3(0));
    Tween::PunchRotation(Object(), TILE_PUNCH_DEGREES, TILE_PUNCH_SECONDS).OnComplete(*this, [this] {
        Object().SetLocalEuler(Vec3(0));
    });
}

// ---- taps and lessons

bool Tile::CanBePressed() const {
    if (_isHidden || WorldTaps::IsCameraPanning() || FtueController::_pBlockAllTileTaps()) return false;
    // The tutorial's table gets past the block that spares it, but not past _pBlockAllTileTaps,
    // which is checked above for every tile.
    return WorldTaps::DoesCameraAllow() && (_isFtueTile || !FtueController::_pBlockTileTapsExceptFtue());
}

void Tile::OnPressed() {
    if (!CanBePressed()) return;
    HapticManager::DoHaptic(eHapticType::SELECTION);
    CafeAreaBase::OnPressed();
    _OnTilePressed->Raise(*this);
}

void Tile::OnFtueModuleStart(FtueModuleBase& module) {
    // A module that does not hide tiles leaves the flag as it is; it is cleared when a module
    // finishes.
    if (!_isFtueTile && module._pHideTilesExceptFtue()) _isHidden = true;
    RefreshTapMarker();
}

void Tile::OnFtueModuleFinish(FtueModuleBase&) {
    _isHidden = false;
    // Brings the marker back, with its delay and growth, if the place is still for sale and the
    // marker was hidden.
    RefreshTapMarker();
}
