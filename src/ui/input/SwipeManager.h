#pragma once

#include "platform/base/Maths.h"
#include "platform/io/DateTime.h"
#include "platform/object/Component.h"
#include "platform/object/SceneEvent.h"

/// Turns quick drags into swipes. A diagonal one counts in both of its directions.
class SwipeManager final : public Component {
public:
    /// In pixels along an axis.
    float swipeThreshold = 50;
    /// The longest press that can be a swipe.
    float timeThreshold = 0.3f;
    SceneEvent<> OnSwipeLeft, OnSwipeRight, OnSwipeUp, OnSwipeDown;

    void OnUpdate() override;

private:
    void CheckSwipe();

    // Mind the names: "down" is the latest point of a press, "up" the one where it began.
    Vec2 _touchDownPosition{0}, _touchUpPosition{0};
    DateTime _touchDownTime, _touchUpTime;

    FIELDS(Component, swipeThreshold, timeThreshold, OnSwipeLeft, OnSwipeRight, OnSwipeUp, OnSwipeDown)
};
