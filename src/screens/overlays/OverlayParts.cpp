#include "screens/overlays/OverlayParts.h"

#include <memory>
#include <optional>

#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GlobalDefines.h"
#include "online/ReplaceAll.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "services/ads/ProjectAdFacade.h"
#include "ui/PlainText.h"
#include "ui/UIData.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenInOutAnimation.h"

namespace OverlayParts {

void SetActive(const Ref<SceneObject>& object, bool isActive) {
    if (object) object->SetActive(isActive);
}

void SetSprite(const Ref<Image>& image, const Sprite& sprite) {
    if (image) image->SetSprite(sprite);
}

void SetText(const Ref<RichText>& label, std::string_view text) {
    if (label) label->SetText(text);
}

void SetTextAndLayOut(const Ref<RichText>& label, std::string_view text) {
    if (label) label->SetTextAndRebuildParentLayout(text);
}

void SetIconHidden(const Ref<Image>& icon, bool isHidden) {
    if (!icon) return;
    ImageMaterial material = icon->Material();
    material.mask = isHidden ? 1 : 0;
    icon->SetMaterial(material);
}

void SetGoldButtonUsable(const Ref<Button>& button, bool isUsable) {
    if (!button) return;
    button->SetInteractable(isUsable);
    SetSprite(button->Get<Image>(),
              isUsable ? UIData::GetButtonSpritePurchase() : UIData::GetButtonSpriteInactiveSolid());
}

void ShowCafe(const Ref<RichText>& name, const Ref<Image>& flag, const Ref<Image>& picture) {
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    SetSprite(picture, cafe->_pCafeRender());
    SetSprite(flag, cafe->_pFlag());
    SetTextAndLayOut(name, AsPlainText(cafe->_pName()));
}

std::string MoneyText(double amount) { return GlobalDefines::DoubleToFormattedString(amount, UIData::_pMoneyPrefix()); }

std::string ShortestNumber(double value) {
    return ReplaceAll(NumberText::Of(value), ".", DisplayLocale::Current().decimalSeparator);
}

void FadeOutAndEnd(ScreenBase& screen, const Ref<ScreenInOutAnimation>& fade) {
    const Callback<> end(screen, [screen = Ref(screen)] {
        // Somebody else may have closed it meanwhile.
        if (screen->_pIsShowing()) screen->EndFlow();
    });
    if (fade) {
        fade->AnimateOut(end);
    } else {
        end();
    }
}

void WatchVideo(const std::string& placement, const std::string& refusalError, Callback<bool> onOver) {
    const auto lastAnswer = std::make_shared<std::optional<bool>>();
    const auto answer = Callback<bool>::Unowned([lastAnswer, onOver](bool isRewarded) {
        if (*lastAnswer == true || *lastAnswer == isRewarded) return;
        *lastAnswer = isRewarded;
        onOver(isRewarded);
    });
    if (ProjectAdFacade::ShowRewardVideo(placement, answer)) return;
    Log::Error(refusalError);
    answer(false);
}

}  // namespace OverlayParts
