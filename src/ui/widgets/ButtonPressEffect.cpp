#include "ui/widgets/ButtonPressEffect.h"

#include "core/pools/ObjectPoolProject.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenCafeRoot.h"

REGISTER(ButtonPressEffect)

void ButtonPressEffect::OnCreate() {
    Component::OnCreate();
    _button = Object().Get<Button>();
    _button->_onClick.Add<&ButtonPressEffect::ButtonOnClick>(*this);
}

void ButtonPressEffect::ButtonOnClick() {
    if (_isDisabled) return;
    if (Has(EPressEffect::COIN_BURST)) BurstCoins();
    if (Has(EPressEffect::ANIMATION_CURVE) && Object().IsActiveInScene()) StartRoutine(FollowCurve());
}

void ButtonPressEffect::BurstCoins() {
    const Ref<ScreenCafeRoot> root = ScreenCafeRoot::_pInstance();
    const Ref<SceneObject> burst = root ? ObjectPoolProject::GetObjectFromPool(ePooledObjects::COIN_UI_BURST) : nullptr;
    if (!burst) return;
    burst->SetParent(&root->_pPopupRoot()->Object());
    burst->SetPosition(Object().Position());
    burst->SetLocalScale(Vec3(1));
}

Routine ButtonPressEffect::FollowCurve() {
    for (float t = 0; t < 1;) {
        _button->Object().SetLocalScale(Vec3(_animationCurve.At(t)));
        t += Clock::Delta();
        co_await NextFrame();
    }
}
