/*
 * Decides whether a store room runs short and then guides the player through one free STORE_ROOM
 * step. CanStart has IsStoreRoomUpgradeRequired look at the kitchen first and the bar second, and
 * FtueStage leads through the panel, from opening to closing.
 */
#include "tutorial/modules/FtueModuleUpgradeFoodStore.h"

#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/kitchen/StoreRoomController.h"
#include "tutorial/FtueConditions.h"

bool FtueModuleUpgradeFoodStore::CanStart() {
    if (!FtueConditions::IsFirstCafeReady() || !FtueConditions::HasCafeScreens() ||
        !FtueConditions::IsCafeScreenOnTop())
        return false;
    const Ref<StoreRoomController> stores = StoreRoomController::_pInstance();
    // Either store above level 0 is enough to refuse: drink at 1 and food at 0 gives false.
    if (!stores || !stores->_pIsInitialised() || stores->_pDrinkStoreLevel() > 0 || stores->_pFoodStoreLevel() > 0)
        return false;
    // The requirement is asked last because it can write _areaType; && keeps that from happening
    // while the overlay is busy.
    return FtueConditions::IsAreasOverlayIdle() && IsStoreRoomUpgradeRequired();
}

bool FtueModuleUpgradeFoodStore::IsStoreRoomUpgradeRequired() {
    const Ref<StoreRoomController> stores = StoreRoomController::_pInstance();
    const Ref<Kitchen> kitchen = Kitchen::_pInstance();
    if (!stores || !kitchen) return false;
    if (kitchen->_pNotEnoughItemsToStartOrder() || stores->_pNumFoodItems() == 0) {
        _areaType = EAreaType::KITCHEN;
        return true;
    }
    const Ref<Bar> bar = Bar::_pInstance();
    return bar && (bar->_pNotEnoughItemsToStartOrder() || stores->_pNumDrinkItems() == 0);
}

Routine FtueModuleUpgradeFoodStore::FtueStage() {
    DisableHudExcept();
    co_await ReturnToCafe();
    co_await Say(LOCALISED_NODE_UPGRADE_FOOD);
    co_await MoveCameraToArea();
    co_await AskToOpenPanel();
    co_await GiveFreeStep(GameDefines::EAreaUpgradeType::STORE_ROOM);
    co_await AskToClosePanel();
    EnableHud();
    OnFinish();
}
