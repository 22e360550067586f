/*
 * Fills the overlay that shows a café's menu: its header, its cards, its star rating, the way to
 * the next star and the income bonus. The cards are copied from a prefab once and kept, so an
 * opening sets up as many as the menu needs and switches off the rest. Items and counts come from
 * InventoryController, stars and bonus from StarRatingController, and the star and bonus parts are
 * skipped while the latter does not exist. The stars fill in a routine that goes on after
 * OnShowScreen has returned. _isComplete is set on closing and cleared on the next opening.
 */
#include "screens/overlays/cafe/ScreenOverlayCafeMenu.h"

#include <fmt/format.h>

#include <string>

#include "cafe/CafeController.h"
#include "core/helpers/ReplaceAll.h"
#include "economy/inventory/InventoryController.h"
#include "economy/inventory/ResearchController.h"
#include "economy/inventory/StarRatingController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Sequence.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/Slider.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/overlays/OverlayParts.h"
#include "screens/overlays/cafe/CafeItemCard.h"
#include "ui/screens/ScreenInOutAnimation.h"

REGISTER(ScreenOverlayCafeMenu)

namespace {

// The first star waits for both times, so it fills after 0.75 seconds. With a rating of 3 the last
// one fills after 0.5 + 3 * 0.25 = 1.25 seconds.
constexpr float SECONDS_BEFORE_STARS = 0.5f;
constexpr float SECONDS_PER_STAR = 0.25f;

/// Drinks first, as one of the inventory's lists has them.
InventoryController::Items DrinksAndDishes(decltype(&InventoryController::GetAllInventoryItemsOfType) listOfType) {
    InventoryController::Items items;
    for (const auto type : {GameDefines::EInventoryType::DRINK, GameDefines::EInventoryType::FOOD}) {
        // A type for which the inventory has no list adds nothing, and the other type still
        // counts.
        if (const auto list = listOfType(type, GameController::_pCurrentCafe())) {
            items.insert(items.end(), list->begin(), list->end());
        }
    }
    return items;
}

void PunchStar(SceneObject& star) {
    constexpr float GROWTH = 1.1f, GROWTH_SECONDS = 0.25f;
    constexpr float WOBBLE_DEGREES = 45, WOBBLE_SECONDS = 1;
    // Tweens left from an earlier punch are ended and the scale is put back to one, so that the
    // new punch starts from the star's normal size and repeated punches do not add up.
    Tween::FinishAllSilentlyOf(star);
    star.SetLocalScale(Vec3(1));
    Sequence()
        .Append(Tween::PunchScale(star, Vec3(GROWTH), GROWTH_SECONDS))
        .Append(Tween::PunchRotation(star, {0, 0, WOBBLE_DEGREES}, WOBBLE_SECONDS));
}

}  // namespace

void ScreenOverlayCafeMenu::OnCreate() {
    WithInstance::OnCreate();
    _screenAnimation = Get<ScreenInOutAnimation>();
    // Done ahead, so that opening a menu of usual length does not have to copy any cards.
    MakeCards(MAX_CARDS);
}

// The count is a total and not a number to add: with 40 cards there, 45 makes five more and 30
// makes none. Cards are not removed here, so an index stays with its card. Without the prefab or
// the parent the list stays as it is, possibly shorter than asked for.
void ScreenOverlayCafeMenu::MakeCards(std::size_t count) {
    if (!_prefabCafeItemCard || !_transContent) return;
    while (_cafeItemCards.size() < count) {
        _cafeItemCards.push_back(SceneObject::Copy(*_prefabCafeItemCard, &*_transContent).Get<CafeItemCard>());
    }
}

void ScreenOverlayCafeMenu::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    LockCamera();
    // The screen object is used again, and without this the close button would stay dead after the
    // first closing.
    _isComplete = false;
    if (_screenAnimation) _screenAnimation->AnimateIn();
    if (_anim) _anim->Play(ANIM_IN);
    if (GameController::_pCurrentCafeData() && GameController::_pGameData() && CafeController::_pExists()) {
        OverlayParts::ShowCafe(_txtRestaurant, _imgRestaurantFlag, _imgRestaurant);
    }
    if (ResearchController::_pExists()) ShowDishes();
    // The scroll position is set and the layout rebuilt only after ShowDishes, because that
    // decides how many cards are switched on.
    if (_scrollRect) _scrollRect->SetVerticalPosition(1);
    if (_contentRect) _contentRect->RebuildLayout();
    SetStarRating();
    SetNextStarProgress();
    SetIncomeBonusText();
}

void ScreenOverlayCafeMenu::ShowDishes() {
    const GameDefines::ECafe cafe = GameController::_pCurrentCafe();
    Elements::SetText(_txtUnlockedDishes, fmt::format("{} {}/{}", Localise(LOCALISED_NODE_UNLOCKED_DISH),
                                                      InventoryController::GetNumInventoryMenuItems(cafe),
                                                      InventoryController::GetNumAvailableMenuItems(cafe)));

    const InventoryController::Items owned = DrinksAndDishes(&InventoryController::GetAllInventoryItemsOfType);
    const InventoryController::Items hidden = DrinksAndDishes(&InventoryController::GetAllAvailableLockedItemsOfType);
    // Owned items take the first cards and hidden ones follow. With 12 owned and 5 hidden, card 12
    // gets hidden[0], card 16 gets hidden[4], and the cards from 17 on are switched off.
    const std::size_t count = owned.size() + hidden.size();
    MakeCards(count);
    // Runs over all cards and not just the first count, since a café with a longer menu may have
    // left more of them switched on.
    for (std::size_t i = 0; i < _cafeItemCards.size(); ++i) {
        const Ref<CafeItemCard> card = _cafeItemCards[i];
        if (!card) continue;
        const bool isOwned = i < owned.size();
        if (i < count) card->SetupCard(isOwned ? owned[i] : hidden[i - owned.size()], isOwned);
        card->Object().SetActive(i < count);
        if (i < count) OverlayParts::RaiseCard(card->Object(), static_cast<int>(i));
    }
}

// ---- stars

void ScreenOverlayCafeMenu::SetStarRating() {
    // FillStars indexes _stars without a check of its own. This guard covers it as long as the
    // rating is at most NUM_STARS.
    if (std::ssize(_stars) < StarRatingController::NUM_STARS || !_starFullSprite || !_starEmptySprite) return;
    if (!StarRatingController::_pExists()) return;
    // An earlier opening may have left stars full, so all start empty before the routine fills
    // them.
    for (const Ref<Image>& star : _stars) star->SetSprite(_starEmptySprite);
    StartRoutine(FillStars(StarRatingController::_pInstance()->GetStarRating()));
}

Routine ScreenOverlayCafeMenu::FillStars(int rating) {
    co_await WaitSeconds(SECONDS_BEFORE_STARS);
    for (int i = 0; i < rating; ++i) {
        co_await WaitSeconds(SECONDS_PER_STAR);
        _stars[i]->SetSprite(_starFullSprite);
        PunchStar(_stars[i]->Object());
    }
}

void ScreenOverlayCafeMenu::SetNextStarProgress() {
    if (!_txtStarProgress || !_starProgressBar || !StarRatingController::_pExists()) return;
    const Ref<StarRatingController> rating = StarRatingController::_pInstance();
    // These stand when there is no next star: a range from 0 to 1 with the value 1 gives a full
    // bar.
    float minimum = 0, maximum = 1, value = 1;
    if (int missing = 0; rating->TryGetNextDishCount(missing)) {
        _txtStarProgress->Object().SetActive(true);
        // The singular has a text of its own without a number put in. With 3 dishes missing, {X}
        // becomes "3".
        _txtStarProgress->SetText(missing > 1
                                      ? ReplaceAll(Localise(LOCALISED_NODE_NEXT_STAR), "{X}", std::to_string(missing))
                                      : Localise(LOCALISED_NODE_NEXT_STAR_SINGLE));
        rating->TryGetStarProgressBarValue(minimum, maximum, value);
    } else {
        _txtStarProgress->SetText(Localise(LOCALISED_NODE_ALL_DISH_UNLOCK));
    }
    _starProgressBar->SetRange(minimum, maximum);
    _starProgressBar->SetValue(value);
}

void ScreenOverlayCafeMenu::SetIncomeBonusText() {
    if (!_txtCurrentIncomeBonus || !_txtNextIncomeBonus || !StarRatingController::_pExists()) return;
    const auto bonusText = [](double percentage) {
        return fmt::format("+{} {}", DisplayLocale::Current().Percent(OverlayParts::ShortestNumber(percentage)),
                           Localise(LOCALISED_NODE_EARNINGS));
    };
    const double current = StarRatingController::_pInstance()->GetIncomeBonusPercentage();
    const double next = StarRatingController::_pInstance()->GetNextIncomeBonusPercentage();
    _txtCurrentIncomeBonus->SetText(bonusText(current));
    // Without a higher bonus to come, both texts show the current one: 20 now and 0 next gives 20
    // twice.
    _txtNextIncomeBonus->SetText(bonusText(next > 0 ? next : current));
}

// ---- closing

void ScreenOverlayCafeMenu::OnBtnClose() {
    // The screen is still there while it fades out, and a second tap must not start the closing
    // again.
    if (_isComplete) return;
    PlaySound("INTERACT");
    CameraController::OnUIButtonPressed();
    CloseScreen();
}

// Can be called without the button, and then neither the click sound nor the camera's button
// notice happens. It releases the camera lock that OnShowScreen took, so each opening needs to end
// here.
void ScreenOverlayCafeMenu::CloseScreen() {
    _isComplete = true;
    if (_anim) _anim->Play(ANIM_OUT);
    OverlayParts::FadeOutAndEnd(*this, _screenAnimation);
    LockCamera(false);
}
