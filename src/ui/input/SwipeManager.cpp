#include "ui/input/SwipeManager.h"

#include <cmath>

#include "platform/input/Input.h"
#include "platform/object/Registration.h"

REGISTER(SwipeManager)

void SwipeManager::OnUpdate() {
    Component::OnUpdate();
    // The held mouse button is among the touches.
    for (const Touch& touch : Input::Touches()) {
        if (touch.phase == Touch::Phase::BEGAN) {
            _touchDownPosition = _touchUpPosition = touch.position;
            _touchDownTime = DateTime::Now();
        } else if (touch.phase == Touch::Phase::ENDED) {
            _touchDownPosition = touch.position;
            _touchUpTime = DateTime::Now();
            CheckSwipe();
        }
    }
}

void SwipeManager::CheckSwipe() {
    if (static_cast<float>((_touchUpTime - _touchDownTime).TotalSeconds()) > timeThreshold) return;
    const Vec2 way = _touchDownPosition - _touchUpPosition;
    if (std::abs(way.x) > swipeThreshold) (way.x > 0 ? OnSwipeRight : OnSwipeLeft).Raise();
    if (std::abs(way.y) > swipeThreshold) (way.y > 0 ? OnSwipeUp : OnSwipeDown).Raise();
    _touchUpPosition = _touchDownPosition;
}
