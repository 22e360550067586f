/*
 * Fills in the parts of KitchenBase that differ for drinks: the area, store room and staff types,
 * the costs and speeds from the game data, and the stock that orders draw on. The base class calls
 * UpdateOrders in its own update.
 */
#include "cafe/kitchen/Bar.h"

#include "cafe/CafeController.h"
#include "cafe/kitchen/StoreRoomController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/object/Registration.h"
#include "tutorial/FtueController.h"

REGISTER(Bar)

void Bar::OnCreate() {
    WithInstance::OnCreate();
    // Has to be set before KitchenBase::Initialise, which chooses the highest level by it.
    _areaType = EAreaType::BAR;
    _storeRoomType = GameDefines::EStoreRoomType::DRINK;
    _staffMember = GameDefines::ECharacter::BARISTA;
}

void Bar::OnPressed() {
    if (!CafeController::_pExists() || FtueController::IsSet(&FtueModuleBase::_pBlockBarTap)) return;
    KitchenBase::OnPressed();
    _OnPressed.Raise();
}

double Bar::GetAreaUpgradeCost() const {
    const GameData& data = *GameController::_pGameData();
    return LevelUpCost(data._pBarBaseUpgradeCost(), data._pBarUpgradeCostMultiplier(),
                       data._pBarUpgradeMegaUpgradeMultiplier());
}

double Bar::GetPrepSpeedForLevel() const { return GameController::_pGameData()->GetBarPrepSpeed(_level); }

void Bar::SetStoreRoomLevel(int level) {
    if (const auto store = StoreRoomController::_pInstance()) store->_pDrinkStoreLevel(level);
}

void Bar::UpdateOrders() {
    const Ref<StoreRoomController> store = StoreRoomController::_pInstance();
    if (!store || _pNumQueuedOrders() == 0) return;
    // Drinks already allocated cannot be promised twice: with 10 in store and 4 allocated, an
    // order for up to 6 guests can start.
    const int available = store->_pNumDrinkItems() - store->_pNumAllocatedDrinkItems();
    store->AllocateDrinkItem(StartNextOrder(CafeController::_pBarmen(), available));
}
