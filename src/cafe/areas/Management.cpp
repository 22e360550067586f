/*
 * Sets up the manager and the office's two upgrade tracks, and starts the manager's trips for
 * money. Initialise creates him from the café's prefab, loads the level, adds the tracks and then
 * sends him off if bags already wait. Waiter upgrades go to CafeController and offline earnings
 * upgrades to BuffModifierController, whether restored or bought. The arrival methods pass his
 * progress on as events.
 */
#include "cafe/areas/Management.h"

#include <string_view>

#include "cafe/CafeController.h"
#include "cafe/SavedValues.h"
#include "cafe/areas/MoneyCollectionPointController.h"
#include "cafe/people/Manager.h"
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/world/ParticleEffect.h"
#include "tutorial/FtueController.h"

REGISTER(Management)

namespace {

constexpr std::string_view VAULT_DOOR_OPEN = "VaultDoorOpen";
constexpr std::string_view VAULT_DOOR_CLOSE = "VaultDoorClose";

bool IsLargeAngledFirstCafe() {
    const Ref<GameData> data = GameController::_pGameData();
    return data && data->_pUseLargeCafe() && data->_pUseAngledPerspectiveLargeCafe() &&
           GameController::_pCurrentCafe() == GameDefines::ECafe::VARI_REREDAR;
}

}  // namespace

void Management::OnCreate() {
    WithInstance::OnCreate();
    if (_focusPoint && IsLargeAngledFirstCafe()) _focusPoint->SetLocalPosition(FOCUS_POINT_PERSPECTIVE_ANGLED);
}

void Management::Initialise() {
    CafeAreaBase::Initialise();
    const Ref<CafeData> cafeData = GameController::_pCurrentCafeData();
    // Without café data nothing below is set up: no manager, no tracks and no level loaded.
    if (!cafeData) return;
    _manager =
        SceneObject::Copy(*cafeData->_pManagerPrefab(), _vaultPoint->Position(), NO_TURN, &Object()).Get<Manager>();

    _maxLevel = GlobalDefines::MAX_MANAGEMENT_LEVEL;
    _saveKey = MakeSaveKey();
    Load();
    AddUpgrade(EAreaUpgradeType::EXTRA_STAFF);
    AddUpgrade(EAreaUpgradeType::OFFLINE_EARNINGS);
    SetAreaUpgradeObjs();
    UpdateManagerMoveSpeed();
    // The collection point may hold bags from the last visit, with no new drop to start a trip.
    TryTriggerManagerCollectMoney();
    // Comes last, so listeners find the manager and his speed ready; without café data it is not
    // raised.
    _OnInitialised->Raise();
}

void Management::RestoreAreaUpgrade(EAreaUpgradeType type, int level) {
    CafeAreaBase::RestoreAreaUpgrade(type, level);
    if (type == EAreaUpgradeType::OFFLINE_EARNINGS) {
        SetOfflineEarningsUpgradeLevel(level);
    } else if (type == EAreaUpgradeType::EXTRA_STAFF) {
        _waiterLevel = level;
        // Level 0 already brings a waiter: level 2 adds three, and -1, for not bought, adds none.
        for (int i = 0; i <= level; ++i) CafeController::_pInstance()->AddStaff(GameDefines::ECharacter::WAITER, true);
    }
}

void Management::ProcessAreaUpgrade(EAreaUpgradeType type, int level) {
    CafeAreaBase::ProcessAreaUpgrade(type, level);
    if (type == EAreaUpgradeType::OFFLINE_EARNINGS) {
        SetOfflineEarningsUpgradeLevel(level);
    } else if (type == EAreaUpgradeType::EXTRA_STAFF) {
        _waiterLevel = level;
        // A purchase adds just the one waiter of the new level, since the earlier ones are already
        // there.
        CafeController::_pInstance()->AddStaff(GameDefines::ECharacter::WAITER, false);
    }
}

void Management::SetOfflineEarningsUpgradeLevel(int level) {
    BuffModifierController::SetManagementOfflineEarningsCapModLevel(GameController::_pCurrentCafe(), level);
}

int Management::LoadOfflineEarningsUpgradeLevel(GameDefines::ECafe cafe) {
    constexpr auto TRACK = EAreaUpgradeType::OFFLINE_EARNINGS;
    const Ref<GameData> data = GameController::_pGameData();
    // Must be built as CafeAreaUpgrade::LevelKey builds it, or the level saved by a purchase is
    // not found.
    const std::string key = MakeSaveKey(cafe, EAreaType::MANAGEMENT) + EnumText(TRACK);
    return data ? SavedValues::LoadNumber(key, 0, 0, data->GetAreaUpgradeMaxLevel(TRACK)) : 0;
}

void Management::OnLevelUp() {
    CafeAreaBase::OnLevelUp();
    UpdateManagerMoveSpeed();
}

void Management::UpdateManagerMoveSpeed() {
    // Follows _level, so it has to run after Load and after each level up.
    _managerMoveSpeed = GameController::_pGameData()->GetManagerMoveSpeed(_level);
}

double Management::GetAreaUpgradeCost() const {
    const GameData& data = *GameController::_pGameData();
    return LevelUpCost(data._pManagementBaseUpgradeCost(), data._pManagementUpgradeCostMultiplier(),
                       data._pManagementUpgradeMegaUpgradeMultiplier());
}

void Management::OnPressed() {
    if (!CafeController::_pExists() || FtueController::IsSet(&FtueModuleBase::_pBlockManagementTap)) return;
    CafeAreaBase::OnPressed();
    _OnPressed.Raise();
}

Vec3 Management::_pManagerPosition() const { return _manager->Position(); }

void Management::TryTriggerManagerCollectMoney() {
    const Ref<MoneyCollectionPointController> moneySpot = MoneyCollectionPointController::_pInstance();
    // A manager who is already under way is left alone; calling again then changes nothing.
    if (moneySpot && _manager && moneySpot->_pMoneyBags() > 0 && _manager->_pState() == Character::EState::IDLE) {
        _manager->SwitchState(Character::EState::WALK_TO_MONEY_COLLECTION_POINT);
    }
}

void Management::OnMangerReachCollectionPoint() { _OnManagerReachCollectionPoint->Raise(); }

void Management::OnManagerReachVault() {
    PlayVaultDoorAnimation(true);
    _OnManagerReachVault->Raise();
}

void Management::PlayVaultDoorAnimation(bool isOpen) {
    const std::string_view clip = isOpen ? VAULT_DOOR_OPEN : VAULT_DOOR_CLOSE;
    // Asking for the clip that is already playing does not start it again.
    if (_vaultDoorAnimation && !_vaultDoorAnimation->IsPlaying(clip)) _vaultDoorAnimation->Play(clip);
}

void Management::PlayCashExplosionPfx() {
    if (_cashExplosionPfx) _cashExplosionPfx->Play();
}
