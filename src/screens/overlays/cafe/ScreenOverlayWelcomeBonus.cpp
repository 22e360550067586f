/*
 * Pays a café's starting money from a popup, and notes in the save that a showing still awaits its
 * claim. OnShowScreen sets a flag for the current café and works out the reward; a claim erases
 * the flag, pays that same amount and closes the popup. GiveReward relies on OnShowScreen having
 * filled _reward, as it computes nothing itself.
 */
#include "screens/overlays/cafe/ScreenOverlayWelcomeBonus.h"

#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "persistence/SaveManager.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/overlays/OverlayParts.h"
#include "ui/AmountTexts.h"

REGISTER(ScreenOverlayWelcomeBonus)

namespace {
// The key is built from the café that is open at the time of the call, so the flag has to be set
// and erased while the same café is open.
std::string UnclaimedWelcomeKey() { return "UNCLAIMED_WELCOME_BONUS_" + EnumText(GameController::_pCurrentCafe()); }
}  // namespace

bool ScreenOverlayWelcomeBonus::IsUnclaimed() { return SaveManager::HasKey(UnclaimedWelcomeKey()); }

void ScreenOverlayWelcomeBonus::OnShowScreen() {
    PopupScreen::OnShowScreen();
    if (_mainPanel) _mainPanel->Object().SetLocalScale(Vec3(1));
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    if (!cafe) return;
    SaveManager::SaveField(UnclaimedWelcomeKey(), true);
    // Buffs are applied once, here, so the text and the payment agree even if a buff changes while
    // the popup is up.
    _reward = BuffModifierController::ApplyModifersToCurrencyValue(GameDefines::ERevenueStream::INGAME_EARNINGS,
                                                                   cafe->_pWelcomeBonus(), cafe->_pCafe());
    OverlayParts::SetTextAndLayOut(_txtAmount, MoneyText(_reward));
    OverlayParts::ShowCafe(_txtRestaurant, _imgRestaurantFlag, _imgRestaurant);
}

void ScreenOverlayWelcomeBonus::OnBtnClaim() {
    if (_isComplete) return;
    PlaySound("INTERACT");
    CameraController::OnUIButtonPressed();
    GiveReward();
    CloseScreen();
}

void ScreenOverlayWelcomeBonus::GiveReward() {
    SaveManager::DeleteKey(UnclaimedWelcomeKey());
    if (CurrencyController::_pExists() && _cashRect) {
        CurrencyController::_pInstance()->AddMoneyFromUiPositionWithExplosionPfx(
            _reward, _cashRect->Object().Position(), GameDefines::EAddCurrencyReason::WELCOME_BONUS);
    }
    PlaySound("CASH");
}
