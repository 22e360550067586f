/*
 * Supplies KitchenBase with what is particular to food: its types, its figures from the game data
 * and its share of the store room. Queueing, staffing and the pass stay in the base class, which
 * reaches this code through the virtual methods.
 */
#include "cafe/kitchen/Kitchen.h"

#include "cafe/CafeController.h"
#include "cafe/kitchen/StoreRoomController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/object/Registration.h"
#include "tutorial/FtueController.h"

REGISTER(Kitchen)

void Kitchen::OnCreate() {
    WithInstance::OnCreate();
    _areaType = EAreaType::KITCHEN;
    _storeRoomType = GameDefines::EStoreRoomType::FOOD;
    _staffMember = GameDefines::ECharacter::CHEF;
}

void Kitchen::OnPressed() {
    // A blocked tap returns before the base class sees it, so neither the area nor the listeners
    // of _OnPressed react.
    if (!CafeController::_pExists() || FtueController::IsSet(&FtueModuleBase::_pBlockKitchenTap)) return;
    KitchenBase::OnPressed();
    _OnPressed.Raise();
}

double Kitchen::GetAreaUpgradeCost() const {
    const GameData& data = *GameController::_pGameData();
    return LevelUpCost(data._pKitchenBaseUpgradeCost(), data._pKitchenUpgradeCostMultiplier(),
                       data._pKitchenUpgradeMegaUpgradeMultiplier());
}

double Kitchen::GetPrepSpeedForLevel() const { return GameController::_pGameData()->GetKitchenPrepSpeed(_level); }

void Kitchen::SetStoreRoomLevel(int level) {
    if (const auto store = StoreRoomController::_pInstance()) store->_pFoodStoreLevel(level);
}

void Kitchen::UpdateOrders() {
    const Ref<StoreRoomController> store = StoreRoomController::_pInstance();
    if (!store || _pNumQueuedOrders() == 0) return;
    const int available = store->_pNumFoodItems() - store->_pNumAllocatedFoodItems();
    // StartNextOrder answers with the number of items the started order needs, one for each guest,
    // or 0 when none could start; exactly that number is allocated.
    store->AllocateFoodItem(StartNextOrder(CafeController::_pChefs(), available));
}
