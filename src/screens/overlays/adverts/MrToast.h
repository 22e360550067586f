#pragma once

#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Curve.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class Button;
class UiRect;

/// The mascot, who floats across the screen with an offer. ToastManager says when.
class MrToast final : public Component {
public:
    static inline PerRun<Event<>> _OnPressed;
    /// A flight has ended, by a tap or on the other side.
    static inline PerRun<Event<>> _OnExitScreen;

    /// In flight.
    bool _pIsActive() const { return _isActive; }

    /// Starts a flight from right to left, between these edges.
    void Trigger(float startPosX, float endPosX, float startPosMinY, float startPosMaxY);
    void ResetPosition();
    void HideToast();
    void OnBtnPressed();

    void OnCreate() override;
    void OnUpdate() override;

private:
    /// A flight begins and ends so far beyond the edges.
    static constexpr float POS_OFFSET_MARGIN_X = 180;
    /// Of a flight, at a speed of 1.
    static constexpr float PROGRESS_PER_SECOND = 0.05f;
    static constexpr float GLOW_DEGREES_PER_SECOND = 90;
    /// The keys of the horizontal curve that are moved to the edges.
    static constexpr std::size_t START_KEY = 0, END_KEY = 3;

    void CafeManagerInScene_OnExitCafe(GameDefines::ECafe cafe);

    Ref<UiRect> _glowRect;
    /// The place, by the flight's progress.
    Curve _animationCurveX, _animationCurveY;
    Ref<Button> _button;

    Ref<UiRect> _rectTransform;
    bool _isActive = false, _isPressed = false;
    float _startPosX = 0, _endPosX = 0, _startPosMinY = 0, _startPosMaxY = 0;
    float _animationProgress = 0;

    FIELDS(Component, _glowRect, _animationCurveX, _animationCurveY, _button)
    HANDLERS(OnBtnPressed)
};
