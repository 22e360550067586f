#pragma once

#include <optional>

#include "platform/base/Maths.h"
#include "platform/frame/Tween.h"
#include "platform/object/Component.h"

class UiRect;

/// An element of the interface that rises from a place in the café. It belongs there: when the view moves, it moves
/// along.
class FloatingElement : public Component {
public:
    /// From now on it moves with this place, until it leaves it or goes back to its pool.
    void StayWith(Vec3 worldPosition);
    void LeavePlace() { _worldPosition.reset(); }

    void OnEnable() override;
    void OnLateUpdate() override;

    /// After the camera has moved.
    static constexpr int LATE_ORDER = 100;

protected:
    /// In the world units of the canvas.
    Tween Rise(float height, float seconds);
    /// The view has moved, and the element with it.
    virtual void OnMovedAlong() {}

    /// The part that rises.
    Ref<UiRect> _rectTransform;

private:
    float Risen() const { return _risen; }
    void SetRisen(float height);

    std::optional<Vec3> _worldPosition;
    Vec3 _canvasPoint{0};
    float _risen = 0;

    FIELDS(Component, _rectTransform)
};
