#pragma once

#include <string>

#include "cafe/bubbles/FloatingElement.h"
#include "gamedata/GameDefines.h"

class CanvasGroup;
class RichText;

/// A spoken line: it rises a little, fades, and goes back to its pool by itself.
class Dialogue final : public FloatingElement {
public:
    /// A line that would cover another one, or be one too many, is over at once.
    void Setup(const std::string& text, Vec3 uiPosition);

    void OnCreate() override;
    void OnUpdate() override;

private:
    void OnMovedAlong() override { _hasMovedAlong = true; }
    /// No readable line is closer than this many times its height, and there are not too many.
    bool HasRoom(float heights) const;
    bool IsReadable() const;
    void ReturnToPool();
    void OnExitCafe(GameDefines::ECafe cafe);

    Ref<RichText> _dialogueText;
    Ref<CanvasGroup> _canvasGroup;
    Ref<UiRect> _rect;
    Tween _sequence;
    bool _hasMovedAlong = false;

    FIELDS(FloatingElement, _dialogueText, _canvasGroup)
};
