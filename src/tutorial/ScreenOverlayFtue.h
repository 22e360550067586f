#pragma once

#include "core/singletons/WithInstance.h"
#include "platform/base/Maths.h"
#include "screens/ScreenBaseProject.h"

/// The hand that points at what the player must tap. Taps go through it. It stays where it is put, whatever the camera
/// does afterwards.
class ScreenOverlayFtue final : public WithInstance<ScreenOverlayFtue, ScreenBaseProject> {
public:
    /// A position behind the camera leaves the hand where it was.
    void ShowFtueHandAtWorldPosition(Vec3 position, bool showHighlighter);
    void ShowFtueHandAtUiPosition(Vec3 position, bool showHighlighter);
    void EndFlowWithFade() { _isFadeIn = false; }

    /// Showing, and not fading out.
    bool IsPointing() const { return _pIsShowing() && _isFadeIn; }
    /// In pixels from the window's lower left corner.
    Vec2 Fingertip() const;

    void OnCreate() override;
    void OnUpdate() override;

private:
    /// Per second.
    static constexpr float FADE_SPEED = 5;

    void ShowHand();
    void TurnHandIntoView();

    Ref<UiRect> _ftueHandRect;
    Ref<CanvasGroup> _canvasGroup;
    Ref<SceneObject> _highlighter;
    bool _isFadeIn = false;

    FIELDS(ScreenBaseProject, _ftueHandRect, _canvasGroup, _highlighter)
};
