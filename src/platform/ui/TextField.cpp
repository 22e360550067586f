/*
 * Lets a player type into a string and shows it on a label. A press or BeginEditing starts the
 * editing, OnUpdate then gathers the input of each frame, and EndEditing stops it and raises the
 * final text. Typed text and SetText both go through Change, which filters, shortens and compares
 * before it shows the text and raises _onChanged.
 */
#include "platform/ui/TextField.h"

#include <cmath>
#include <optional>

#include "platform/base/PerRun.h"
#include "platform/frame/Clock.h"
#include "platform/input/Input.h"
#include "platform/io/Text.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"

REGISTER(TextField)

namespace {
// Keeps HasKeyboard true for the rest of the frame in which a Return ended the editing, so that
// others who ask do not act on the same key.
PerRun<std::optional<long long>> frameLastEdited;

/// The place after that many characters.
std::size_t EndOf(const std::string& text, int characters) {
    // A count below one gives 0, so Backspace in an empty text, which asks for -1 characters,
    // leaves it empty.
    std::size_t at = 0;
    for (int i = 0; i < characters && at < text.size(); ++i) Text::Next(text, at);
    return at;
}
int CountCharacters(const std::string& text) {
    int count = 0;
    for (std::size_t at = 0; at < text.size(); ++count) Text::Next(text, at);
    return count;
}
}  // namespace

void TextField::Change(std::string text) {
    std::erase_if(text, [](char c) { return c == '\n' || c == '\r' || c == '\t'; });
    // The limit is in characters and resize wants bytes; EndOf converts, so no character is cut in
    // half.
    if (_mostCharacters > 0) text.resize(EndOf(text, _mostCharacters));
    if (text == _text) return;
    _text = std::move(text);
    Show();
    _onChanged.Raise(_text);
}

void TextField::SetText(std::string_view text) { Change(std::string(text)); }

void TextField::Show() {
    if (_placeholder) _placeholder->SetActive(_text.empty() && !_isEditing);
    if (!_label) return;
    const std::string shown = WithoutTags(_text);
    _label->SetText(_hasCaret ? shown + "|" : shown);
}

std::string TextField::WithoutTags(std::string_view text) {
    std::string shown;
    for (const char c : text) {
        shown += c;
        if (c == '<') shown += "\u200B";  // has no width
    }
    return shown;
}

bool TextField::HasKeyboard() {
    const Ref<TextField> selected = Selected().As<TextField>();
    return (selected && selected->_isEditing) || *frameLastEdited == Clock::Frame();
}

void TextField::BeginEditing() {
    if (_isEditing || !IsActiveAndEnabled()) return;
    _isEditing = true;
    Select();
    Input::WantText(true);
    Show();
}

void TextField::EndEditing() {
    if (!_isEditing) return;
    // Cleared before the event, so a listener already finds the editing over.
    _isEditing = _hasCaret = false;
    Input::WantText(false);
    Show();
    _onEnded.Raise(_text);
}

void TextField::OnUpdate() {
    Control::OnUpdate();
    if (!_isEditing) return;
    *frameLastEdited = Clock::Frame();
    std::string text = _text + Input::Text();
    bool isOver = Selected() != Ref<Control>(*this) || !IsResponsive();
    for (const std::string& key : Input::KeysGoneDown()) {
        if (key == "Backspace") text.resize(EndOf(text, CountCharacters(text) - 1));
        isOver |= key == "Return" || key == "Escape";
    }
    Change(std::move(text));
    // The caret is seen in the first half of each second; the label is set anew only when that
    // flips.
    const bool hasCaret = std::fmod(Clock::UnscaledTime(), 1) < 0.5;
    if (hasCaret != _hasCaret) {
        _hasCaret = hasCaret;
        Show();
    }
    // Comes after Change, so letters typed in the same frame as Return are still in the final
    // text.
    if (isOver) EndEditing();
}

void TextField::OnEnable() {
    Control::OnEnable();
    Show();
}

void TextField::OnDisable() {
    EndEditing();
    Control::OnDisable();
}

void TextField::OnPointerClick(const PointerEvent& event) {
    Control::OnPointerClick(event);
    if (IsResponsive()) BeginEditing();
}
