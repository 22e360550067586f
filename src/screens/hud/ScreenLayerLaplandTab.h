#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/ScreenBaseProject.h"

class RichText;

/// The tab that counts the season down and leads straight to its café. It is seen while the player looks at the café
/// itself, once the lesson about the seasonal café is complete.
class ScreenLayerLaplandTab final : public WithInstance<ScreenLayerLaplandTab, ScreenBaseProject> {
public:
    Ref<Button> _pButton() const { return _button; }
    void _pButton(Ref<Button> button) { _button = button; }

    void OnPressed();

    void OnUpdate() override;

private:
    void ShowTimeLeft();
    void Fade(bool isVisible);
    void SetLook(float alpha, bool isUsable);

    Ref<RichText> _timerText;
    Ref<CanvasGroup> _canvasGroup;
    Ref<Button> _button;
    Ref<SceneObject> _particleSystemObj;

    FIELDS(ScreenBaseProject, _timerText, _canvasGroup, _button, _particleSystemObj)
    HANDLERS(OnPressed)
};
