#pragma once

#include <string>

#include "platform/object/Component.h"
#include "platform/object/Event.h"
#include "platform/ui/Image.h"

class Button;
class SceneObject;

/// A button that asks for a rewarded video. It is grey while none is ready, and says "free" to a player who need not
/// watch one. Its screen listens to _OnPressed and shows the video.
class AdButton final : public Component {
public:
    Event<> _OnPressed;

    Ref<Button> _pButton() const { return _button; }
    /// Shows the free label. It has no say in whether the button can be pressed.
    bool _pForceFreeForFtue() const { return _forceFreeForFtue; }
    void _pForceFreeForFtue(bool value) { _forceFreeForFtue = value; }

    void BtnOnPressed();

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    bool IsFree() const;
    static bool IsVideoAtHand();
    void UpdateLabels();
    void UpdateButton();

    Ref<SceneObject> _watchAdTextObj, _freeTextObj;
    Ref<Image> _iconImage;
    std::string _defaultText;

    Ref<Button> _button;
    Ref<Image> _face;
    /// The face's gleam, which tells that a video is ready.
    ImageMaterial _readyMaterial;
    bool _forceFreeForFtue = false;

    FIELDS(Component, _watchAdTextObj, _freeTextObj, _iconImage, _defaultText)
    HANDLERS(BtnOnPressed)
};
