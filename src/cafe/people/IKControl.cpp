/*
 * Listens to the animator's hand-placing event while enabled, and on each call pulls the hands
 * towards the chosen hold points by a weight that SetIkActive fades up or down.
 */
#include "cafe/people/IKControl.h"

#include "platform/animation/FigureAnimator.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"

REGISTER(IKControl)

void IKControl::OnEnable() {
    Component::OnEnable();
    if (_animator) _animator->_OnPlaceHands.Add<&IKControl::OnPlaceHands>(*this);
}

void IKControl::OnDisable() {
    if (_animator) _animator->_OnPlaceHands.Remove<&IKControl::OnPlaceHands>(*this);
    Component::OnDisable();
}

void IKControl::SetIkActive(bool isActive, bool isHoldRightOnly) {
    _isIkActive = isActive;
    _isHoldRightOnly = isHoldRightOnly;
    Tween::To<&IKControl::_weight>(*this, isActive ? 1.0f : 0.0f, FADE_SECONDS);
}

void IKControl::OnPlaceHands() {
    // Once inactive, the targets stay as they were, so the hands ease away from the last hold
    // points until the weight reaches 0.
    if (_isIkActive) {
        _rightTarget = _isHoldRightOnly ? _holdRightOnly : _holdRight;
        _leftTarget = _isHoldRightOnly ? Ref<SceneObject>() : _holdLeft;
    }
    Hold(FigureRenderer::Hand::RIGHT, _rightTarget);
    Hold(FigureRenderer::Hand::LEFT, _leftTarget);
}

void IKControl::Hold(FigureRenderer::Hand hand, const Ref<SceneObject>& target) {
    if (_weight > 0 && target) _animator->HoldAt(hand, target->Position(), _weight);
}
