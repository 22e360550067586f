#pragma once

#include "platform/object/Component.h"
#include "platform/world/FigureRenderer.h"

class FigureAnimator;

/// Makes a figure's hands reach for what it carries, and lets go softly.
class IKControl final : public Component {
public:
    void SetIkActive(bool isActive, bool isHoldRightOnly = false);

    void OnEnable() override;
    void OnDisable() override;

private:
    static constexpr float FADE_SECONDS = 0.5f;

    void OnPlaceHands();
    void Hold(FigureRenderer::Hand hand, const Ref<SceneObject>& target);

    Ref<FigureAnimator> _animator;
    Ref<SceneObject> _holdLeft, _holdRight, _holdRightOnly;
    bool _isIkActive = false;
    bool _isHoldRightOnly = false;
    /// Where the hands are, also while they let go.
    Ref<SceneObject> _leftTarget, _rightTarget;
    float _weight = 0;

    FIELDS(Component, _animator, _holdLeft, _holdRight, _holdRightOnly)
};
