/*
 * Holds one count for staff and one for the menu. A change of money or gold sets each back to 0
 * and tells its listeners, and the two adding methods then raise it by one for each affordable
 * item they are given.
 */
#include "screens/hud/NotificationManager.h"

#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(NotificationManager)

void NotificationManager::OnCreate() {
    Component::OnCreate();
    CurrencyController::_OnMoneyValueChanged->Add<&NotificationManager::UpdateNotificationPips>(*this);
    CurrencyController::_OnGoldValueChanged->Add<&NotificationManager::UpdateNotificationPips>(*this);
}

void NotificationManager::UpdateNotificationPips() {
    _cafeData = GameController::_pCurrentCafeData();
    // Without a current café the counts stay as they are and nobody is told.
    if (!_cafeData) return;
    // The count is cleared before the event, so a listener that adds items while it is raised
    // starts from 0.
    _staffNotificationValue = 0;
    _OnStaffNotificationUpdate.Raise(_staffNotificationValue);
    _menuNotificationValue = 0;
    _OnMenuNotificationUpdate.Raise(_menuNotificationValue);
}

void NotificationManager::UpdateStaffNotificationValue(double moneyCost, double goldCost) {
    if (CanAfford(moneyCost, goldCost)) ++_staffNotificationValue;
}

void NotificationManager::UpdateMenuNotificationValue(double moneyCost, double goldCost) {
    if (CanAfford(moneyCost, goldCost)) ++_menuNotificationValue;
}

bool NotificationManager::CanAfford(double moneyCost, double goldCost) {
    const Ref<CurrencyController> currency = CurrencyController::_pInstance();
    if (!currency) return false;
    // An item that either currency can pay for counts once, and one with both prices at 0 does not
    // count.
    return (moneyCost > 0 && currency->HasMoney(moneyCost)) || (goldCost > 0 && currency->HasGold(goldCost));
}
