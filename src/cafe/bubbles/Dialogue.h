#pragma once

#include <string>

#include "gamedata/GameDefines.h"
#include "platform/frame/Tween.h"
#include "platform/object/Component.h"

class CanvasGroup;
class RichText;
class UiRect;

/// A spoken line: it rises a little, fades, and goes back to its pool by itself.
class Dialogue final : public Component {
public:
    /// A line that would cover another one, or be one too many, is over at once.
    void Setup(const std::string& text, Vec3 uiPosition);

    void OnCreate() override;

private:
    bool HasRoom() const;
    bool IsReadable() const;
    void ReturnToPool();
    void OnExitCafe(GameDefines::ECafe cafe);

    Ref<RichText> _dialogueText;
    Ref<CanvasGroup> _canvasGroup;
    /// The part that rises.
    Ref<UiRect> _rectTransform;
    Ref<UiRect> _rect;
    Tween _sequence;

    FIELDS(Component, _dialogueText, _canvasGroup, _rectTransform)
};
