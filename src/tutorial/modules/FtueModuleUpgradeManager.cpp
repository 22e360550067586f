/*
 * Decides when management's free levels may be offered: at least one table bought, at least
 * MONEY_REQUIRED in hand and management still at level 0.
 */
#include "tutorial/modules/FtueModuleUpgradeManager.h"

#include "cafe/CafeController.h"
#include "cafe/areas/Management.h"
#include "economy/currency/CurrencyController.h"
#include "tutorial/FtueConditions.h"

bool FtueModuleUpgradeManager::CanStart() {
    if (!FtueConditions::IsFirstCafeReady() || !FtueConditions::HasCafeScreens() ||
        !FtueConditions::IsCafeScreenOnTop())
        return false;
    if (CafeController::NumOfTablesPurchased() < 1 || CurrencyController::_pInstance()->_pMoney() < MONEY_REQUIRED)
        return false;
    const Ref<Management> management = Management::_pInstance();
    if (!management) return false;
    // Above level 0 there is nothing left to teach, so the module is skipped, not just held back.
    return management->_pLevel() > 0 ? SkipAsNotNeeded() : FtueConditions::IsAreasOverlayIdle();
}
