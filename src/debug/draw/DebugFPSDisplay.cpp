/*
 * Shows the frame rate that a FrameRateTracker measures. OnStart sets the tracker up and OnUpdate
 * feeds it; the figure then goes either to the text object chosen by the display type or, for
 * ONGUI, to a label drawn in OnGui.
 */
#include "debug/draw/DebugFPSDisplay.h"

#include "platform/input/Screen.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Gui.h"
#include "platform/ui/RichText.h"

REGISTER(DebugFPSDisplay)

void DebugFPSDisplay::OnCreate() {
    Component::OnCreate();
    if (_uiRoot) _uiRoot->SetActive(false);
}

void DebugFPSDisplay::OnStart() {
    Component::OnStart();
    // Built anew so that it takes the _measurePeriod set by now.
    _frameRateTracker = TovixEngine::FrameRateTracker(_measurePeriod);
    _frameRateTracker.Reset();
}

void DebugFPSDisplay::OnUpdate() {
    Component::OnUpdate();
    _frameRateTracker.Update();
    const Ref<RichText> text = ChosenText();
    // A chosen type whose text is missing hides the root as well.
    if (_uiRoot) _uiRoot->SetActive(static_cast<bool>(text));
    if (text) text->SetText(_pCurrentFpsString());
}

void DebugFPSDisplay::OnGui() {
    Component::OnGui();
    if (_displayType != EDisplayType::ONGUI) return;
    const GuiStyle _onGuiSkin{.fontSize = static_cast<float>(_onGuiFontSize), .textColour = _onGuiTextColour};
    const std::string text = _pCurrentFpsString();
    const Vec2 size = Gui::Measure(text, _onGuiSkin);
    // Turns y round, to count down from the top.
    const Vec2 anchor(ShareOf(_onGuiTextPos).x, 1 - ShareOf(_onGuiTextPos).y);
    // Taking off the same share of the text size keeps the label on screen: at share 0.5, a text
    // 200 wide on a screen 1000 wide starts at 400.
    const Vec2 corner = (anchor + _onGuiTextPosAdjustNorm) * Screen::Size() - anchor * size;
    Gui::Label({corner.x, corner.y, size.x, size.y}, text, _onGuiSkin);
}

std::string DebugFPSDisplay::_pCurrentFpsString() const {
    return NumberText::Fixed(_frameRateTracker._pCurrentFps(), _decimalPlaces);
}

Ref<RichText> DebugFPSDisplay::ChosenText() const {
    switch (_displayType) {
        case EDisplayType::UITEXT:
            return _engineUIText;
        case EDisplayType::MESHTEXT_3D:
            return _meshText3D;
        case EDisplayType::MESHTEXT_UI:
            return _meshTextUi;
        default:
            return {};
    }
}
