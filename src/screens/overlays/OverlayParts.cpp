/*
 * Provides small pieces that overlays are put together from: setters for labels, icons and
 * buttons, the header of a café, the reveal of a dish, the ways cards come in and screens go out,
 * and reward videos. They are free functions without state of their own, working on the parts that
 * the caller passes in. Where the end comes later, after a fade or a video, the remaining work
 * sits in a callback.
 */
#include "screens/overlays/OverlayParts.h"

#include <algorithm>
#include <memory>
#include <optional>

#include "cafe/CafeSound.h"
#include "core/helpers/ReplaceAll.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/CafeMenuItem.h"
#include "platform/base/Log.h"
#include "platform/frame/Tween.h"
#include "platform/io/NumberText.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/overlays/cafe/CafeItemCard.h"
#include "services/ads/AdFacade.h"
#include "services/ads/ProjectAdFacade.h"
#include "ui/PlainText.h"
#include "ui/UIData.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenInOutAnimation.h"

namespace OverlayParts {

namespace {
void RiseIntoPlace(UiRect& rect, float delay) {
    constexpr float RISE = 24, RISE_SECONDS = 0.25f;
    // Has to come before the position is read. Otherwise a rise that is still under way would have
    // its halfway point taken for the final place, and the part would stay off by up to 24 units.
    Tween::FinishAllSilentlyOf(rect);
    const Vec2 place = rect.AnchoredPosition();
    rect.SetAnchoredPosition(place - Vec2(0, RISE));
    Tween::To<&UiRect::AnchoredPosition, &UiRect::SetAnchoredPosition>(rect, place, RISE_SECONDS)
        .After(delay)
        .IgnoreKillAll();
}
}  // namespace

void SetTextAndLayOut(const Ref<RichText>& label, std::string_view text) {
    if (label) label->SetTextAndRebuildParentLayout(text);
}

void SetIconHidden(const Ref<Image>& icon, bool isHidden) {
    if (!icon) return;
    // Starts from the current material, so that everything but the mask stays as it was.
    ImageMaterial material = icon->Material();
    material.mask = isHidden ? 1 : 0;
    icon->SetMaterial(material);
}

void SetGoldButtonUsable(const Ref<Button>& button, bool isUsable) {
    if (!button) return;
    button->SetInteractable(isUsable);
    Elements::SetSprite(button->Get<Image>(),
                        isUsable ? UIData::GetButtonSpritePurchase() : UIData::GetButtonSpriteInactiveSolid());
}

void ShowCafe(const Ref<RichText>& name, const Ref<Image>& flag, const Ref<Image>& picture) {
    // Call this only while there is a current café, as its data is used without a check for null.
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    Elements::SetSprite(picture, cafe->_pCafeRender());
    Elements::SetSprite(flag, cafe->_pFlag());
    SetTextAndLayOut(name, AsPlainText(cafe->_pName()));
}

std::string ShortestNumber(double value) {
    // Where the decimal separator is a comma, "1.5" becomes "1,5".
    return ReplaceAll(NumberText::Of(value), ".", DisplayLocale::Current().decimalSeparator);
}

void RevealDish(const CafeMenuItem& dish, const Ref<SceneObject>& page, const Ref<RichText>& name,
                const Ref<RichText>& buff, const Ref<Image>& picture) {
    constexpr float CLOCHE_LIFTS_SECONDS = 1;
    Elements::SetText(name, dish.GetLocalisedMenuItemName());
    Elements::SetText(buff, CafeItemCard::BuffText(dish));
    Elements::SetSprite(picture, dish._pIcon());
    Elements::SetActive(page, true);
    PlayCafeSound("REVEAL", CLOCHE_LIFTS_SECONDS);
}

void RaiseCard(SceneObject& card, int place) {
    constexpr float FIRST_CARD_DELAY = 0.15f, SECONDS_APART = 0.05f;
    // Those further down are out of sight, and must stand still by the time that the list is scrolled.
    constexpr int LAST_PLACE_IN_SIGHT = 9;
    // Place 0 waits 0.15 seconds and place 4 waits 0.15 + 4 * 0.05 = 0.35. From place 9 on the
    // delay stays at 0.6, so even the last card of a long list is soon at rest.
    const float delay = FIRST_CARD_DELAY + SECONDS_APART * static_cast<float>(std::min(place, LAST_PLACE_IN_SIGHT));
    // The card itself is held in place by the list's layout.
    for (SceneObject* part : card.Children()) RiseIntoPlace(UiRect::Of(*part), delay);
}

void FadeOutAndEnd(ScreenBase& screen, const Ref<ScreenInOutAnimation>& fade) {
    const Callback<> end(screen, [screen = Ref(screen)] {
        // Somebody else may have closed it meanwhile.
        if (screen->_pIsShowing()) screen->EndFlow();
    });
    // Without an animation the screen ends at once, through the same check.
    if (fade) {
        fade->AnimateOut(end);
    } else {
        end();
    }
}

void UpdateVideoShine(const Ref<SceneObject>& shine) {
    if (const auto adverts = TovixEngine::Ads::AdFacade::_pInstance())
        Elements::SetActive(shine, adverts->_pRewardVideoReady());
}

void WatchVideo(const std::string& placement, const std::string& refusalError, Callback<bool> onOver) {
    // The answer may come after this function has returned, so the last one reported is kept on
    // the heap, shared with the callback.
    const auto lastAnswer = std::make_shared<std::optional<bool>>();
    const auto answer = Callback<bool>::Unowned([lastAnswer, onOver](bool isRewarded) {
        // A reward is final, and a repeated answer is dropped. True and then false calls onOver
        // once. False and then true calls it twice, so that a late reward still counts, and onOver
        // must be ready for that.
        if (*lastAnswer == true || *lastAnswer == isRewarded) return;
        *lastAnswer = isRewarded;
        onOver(isRewarded);
    });
    if (ProjectAdFacade::ShowRewardVideo(placement, answer)) return;
    Log::Error(refusalError);
    // A refused video must still reach onOver, or the caller would go on waiting. Going through
    // answer() drops this false if one was reported already.
    answer(false);
}

}  // namespace OverlayParts
