#include "tutorial/modules/FtueModuleLaplandEnd.h"

#include "cafe/CafeController.h"
#include "core/helpers/ReplaceAll.h"
#include "economy/currency/CurrencyController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/LocalisedNode.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/overlays/cafe/ScreenOverlayManager.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tutorial/FtueConditions.h"
#include "tutorial/FtueController.h"
#include "ui/sound/SoundFacade.h"

using GameDefines::ECafe;

namespace {
/// Of the manager's lines. The usual yellow of the letters behind an amount is made for dark boards.
constexpr Colour TEXT_COLOUR = Colour::Hex(0x3E2217);
}  // namespace

double FtueModuleLaplandEnd::GetAmount() {
    return CurrencyController::_pInstance()->GetCafeMoney(ECafe::LAPLAND) +
           CafeController::GetUnclaimedEarnings(ECafe::LAPLAND);
}

Routine FtueModuleLaplandEnd::FtueStage() {
    DisableHudExcept();
    co_await WaitSeconds(PAUSE);
    _blockAdsAndBoosts = true;
    co_await WaitWhile([] { return ScreenCafeRoot::_pInstance()->_pIsShowingLoadingScreen(); });
    co_await WaitSeconds(PAUSE);
    // A lesson that has begun meanwhile needs the manager for itself.
    co_await WaitUntil([] { return FtueConditions::IsCafeScreenOnTop() && !FtueController::_pIsFtueModuleActive(); });

    const double amount = GetAmount();
    ClosePanels();
    _managerText = ReplaceAll(LocalisedNodeText(std::string(LOCALISED_LAPLAND4)), "{X}",
                              GlobalDefines::DoubleToFormattedString(amount, TEXT_COLOUR));
    co_await Say(LOCALISED_LAPLAND4);

    PayOut(amount);
    EnableHud();
    OnFinish();
}

void FtueModuleLaplandEnd::PayOut(double amount) {
    CurrencyController& currency = *CurrencyController::_pInstance();
    const Vec3 from = ScreenOverlayManager::_pInstance()->_pButton()->Object().Position();
    currency.AddMoneyFromUiPositionWithExplosionPfx(amount, from, GameDefines::EAddCurrencyReason::FREE_MONEY);
    if (SoundFacade::_pExists()) SoundFacade::_pInstance()->PlayOneShotSFX("CASH");
    currency.RemoveAllMoneyFromCafe(ECafe::LAPLAND);
    CafeController::DropUnclaimedEarnings(ECafe::LAPLAND);
    // At once: what was dropped is gone from the save already, and the money is not in it yet.
    OnApplicationPauseManager::SaveNow();
}
