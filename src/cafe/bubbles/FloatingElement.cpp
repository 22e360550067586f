/*
 * Keeps a canvas element with a point of the café while it also rises. StayWith stores the world
 * point and its canvas position; OnLateUpdate projects the point again and adds the difference to
 * the element. Both movements are relative steps, so they add up without overwriting each other.
 */
#include "cafe/bubbles/FloatingElement.h"

#include "platform/object/Registration.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenCafeRoot.h"

REGISTER(FloatingElement)

void FloatingElement::OnEnable() {
    Component::OnEnable();
    // An element that is used again would otherwise still follow the place of its last use.
    LeavePlace();
}

void FloatingElement::StayWith(Vec3 worldPosition) {
    const Ref<ScreenCafeRoot> root = ScreenCafeRoot::_pInstance();
    if (root && root->WorldToCanvasPoint(worldPosition, _canvasPoint)) _worldPosition = worldPosition;
}

void FloatingElement::OnLateUpdate() {
    Component::OnLateUpdate();
    const Ref<ScreenCafeRoot> root = ScreenCafeRoot::_pInstance();
    Vec3 place;
    if (!_worldPosition || !root || !root->WorldToCanvasPoint(*_worldPosition, place)) return;
    const Vec3 way = place - _canvasPoint;
    if (way == Vec3(0)) return;
    _canvasPoint = place;
    SetPosition(Position() + way);
    OnMovedAlong();
}

Tween FloatingElement::Rise(float height, float seconds) {
    _risen = 0;
    return Tween::To<&FloatingElement::Risen, &FloatingElement::SetRisen>(*this, height, seconds);
}

/// Step by step, as the place may move meanwhile.
void FloatingElement::SetRisen(float height) {
    // Adds just the part not yet covered: with _risen at 4, a height of 10 moves it up by 6.
    _rectTransform->SetPosition(_rectTransform->Position() + UP * (height - _risen));
    _risen = height;
}
