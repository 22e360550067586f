#pragma once

#include <string>

#include "core/singletons/WithInstance.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"
#include "screens/ScreenBaseProject.h"

class ClipPlayer;
class RichText;

/// The panel in which the manager speaks to the player during lessons. A tap sends it away, but not so soon that a
/// player who is tapping the café would miss the line.
class ScreenOverlayManager final : public WithInstance<ScreenOverlayManager, ScreenBaseProject> {
public:
    /// The player has dismissed the panel. Not raised when a lesson closes it.
    static inline PerRun<Event<>> _OnCloseScreen;

    /// The whole panel.
    Ref<Button> _pButton() const { return _button; }

    /// A panel that is fading out comes back with the new line.
    void SetManagerTextAndShowScreen(const std::string& text);
    void RefreshText(const std::string& text);
    void CloseScreen();

    void BtnOnClose();

    void OnUpdate() override;

private:
    /// Per second.
    static constexpr float FADE_SPEED = 8;
    /// Real seconds.
    static constexpr double MIN_TIME_ON_SCREEN = 1.5;

    void OnShowScreen() override;
    void UpdateFade();
    bool CanBeDismissed() const;

    Ref<RichText> _managerText;
    Ref<CanvasGroup> _canvasGroup;
    /// Tells that a tap dismisses the panel.
    Ref<SceneObject> _continue;
    /// Takes that tap on all the rest of the screen.
    Ref<SceneObject> _outside;
    Ref<Button> _button;
    Ref<ClipPlayer> _textAnimation;
    bool _isFadingOut = false;
    double _shownTime = 0;

    FIELDS(ScreenBaseProject, _managerText, _canvasGroup, _continue, _outside, _button, _textAnimation)
    HANDLERS(BtnOnClose)
};
