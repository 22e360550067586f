/*
 * Shows how many adverts the player has watched towards a target and hands out a reward when the
 * goal can be claimed. GoalsController holds the count, the target and the claimable state, and
 * Refresh copies them to the screen. SetReward decides between a dish and gold and stores the
 * choice in _isMenuReward, which OnBtnClaim then follows. After a claim the progress is reset and
 * the screen is refreshed in place, so it stays open.
 */
#include "screens/overlays/adverts/ScreenOverlayAdWatchGoal.h"

#include <fmt/format.h>

#include "core/helpers/ColourTag.h"
#include "core/helpers/ReplaceAll.h"
#include "economy/currency/CurrencyController.h"
#include "economy/goals/GoalsController.h"
#include "economy/inventory/ResearchController.h"
#include "gamedata/CafeMenuItem.h"
#include "platform/object/Registration.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "screens/Elements.h"
#include "screens/overlays/OverlayParts.h"
#include "ui/UIData.h"

REGISTER(ScreenOverlayAdWatchGoal)

void ScreenOverlayAdWatchGoal::OnCreate() {
    WithInstance::OnCreate();
    ToggleRewardPopupActive(false);
}

// ---- showing

void ScreenOverlayAdWatchGoal::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LockCamera();
    // The target is wrapped in a colour tag before it replaces {X}, so that the number alone is
    // coloured.
    const std::string target =
        fmt::format("{0}{1}</color>", ColourTag(UIData::_pBtnBlue()), GoalsController::_pAdWatchTarget());
    Elements::SetText(_txtDescription, ReplaceAll(Localise(LOCALISED_DESC_NODE), "{X}", target));
    Refresh();
}

void ScreenOverlayAdWatchGoal::Refresh() {
    const int watched = GoalsController::_pNumOfAdsWatched(), target = GoalsController::_pAdWatchTarget();
    Elements::SetText(_txtProgress, fmt::format("{0}/{1}", watched, target));
    // The casts avoid integer division: 3 of 5 gives 0.6, where integers would give 0. A target of
    // zero or less shows a full bar instead of dividing by it.
    _progressBar->SetValue(target > 0 ? static_cast<float>(watched) / static_cast<float>(target) : 1);

    const bool isClaimable = GoalsController::_pIsWatchAdGoalClaimable();
    // The button's response, its sprite and the shine all follow one flag, so they can't disagree.
    _claimBtnCanvas->SetInteractable(isClaimable);
    Elements::SetSprite(_claimBtnCanvas->Get<Image>(),
                        isClaimable ? UIData::GetButtonSpriteUpgrade() : UIData::GetButtonSpriteInactiveSolid());
    Elements::SetActive(_uiShiny, isClaimable);
    SetReward();
}

void ScreenOverlayAdWatchGoal::SetReward() {
    if (!_imgCoin || !_imgMenu || !_txtReward) return;
    // While some menu research is open the reward is a dish; after that it is gold. The text and
    // the two pictures below follow this choice.
    _isMenuReward = !ResearchController::IsAllMenuResearchComplete();
    _txtReward->SetText(_isMenuReward ? "1 " + Localise(LOCALISED_NODE_DISH)
                                      : OverlayParts::ShortestNumber(GOLD_REWARD));
    _imgCoin->Object().SetActive(!_isMenuReward);
    _imgMenu->Object().SetActive(_isMenuReward);
}

void ScreenOverlayAdWatchGoal::ToggleRewardPopupActive(bool isActive) { Elements::SetActive(_rewardPopup, isActive); }

// ---- buttons

void ScreenOverlayAdWatchGoal::OnBtnClaim() {
    if (!ResearchController::_pExists() || !_rewardPopupTitle || !_rewardPopupImage || !_rewardPopupBuff) return;
    // The goal is tested again here, so that a press does not rely on the button's state alone.
    if (!GoalsController::_pIsWatchAdGoalClaimable()) return;
    if (_isMenuReward) {
        GiveDish();
    } else {
        CurrencyController::_pInstance()->AddGoldFromUiPositionWithExplosionPfx(
            GOLD_REWARD, _claimBtnCanvas->Object().Position(), GameDefines::EAddCurrencyReason::REWARD);
    }
    // The reset must come before Refresh, which reads the count and the claimable state again.
    // Refresh also chooses the next reward, since the dish just given may have been the last.
    GoalsController::ResetWatchAdProgress();
    Refresh();
}

void ScreenOverlayAdWatchGoal::GiveDish() {
    _menuItem = ResearchController::_pInstance()->ResearchFoodItemImmediately();
    // The popup is revealed only if the research returned a dish.
    if (_menuItem)
        OverlayParts::RevealDish(*_menuItem, _rewardPopup, _rewardPopupTitle, _rewardPopupBuff, _rewardPopupImage);
}

void ScreenOverlayAdWatchGoal::OnBtnClose() {
    if (_pIsShowing()) EndFlow();
}
