#pragma once

#include <string>
#include <string_view>

#include "platform/ui/Control.h"

class RichText;

/// A line of text that the player can change: a press begins, Return or a press elsewhere ends.
class TextField final : public Control {
public:
    const std::string& Text() const { return _text; }
    void SetText(std::string_view text);
    bool IsEditing() const { return _isEditing; }
    void BeginEditing();
    void EndEditing();
    /// One is being edited, or was in this frame: keys are meant for it and for nobody else.
    static bool HasKeyboard();
    /// What a player types must never act as a tag. It looks the same.
    static std::string WithoutTags(std::string_view text);

    SceneEvent<const std::string&> _onChanged;
    /// With the final text.
    SceneEvent<const std::string&> _onEnded;

    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnFieldsChanged() override { Show(); }

private:
    void Change(std::string text);
    void Show();

    std::string _text;
    /// Shows the text.
    Ref<RichText> _label;
    /// Shown while there is no text.
    Ref<SceneObject> _placeholder;
    /// In characters; 0: no limit.
    int _mostCharacters = 0;
    bool _isEditing = false;
    bool _hasCaret = false;

    FIELDS(Control, _text, _label, _placeholder, _mostCharacters, _onChanged, _onEnded)
};
