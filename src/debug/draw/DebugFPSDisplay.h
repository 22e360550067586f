#pragma once

#include <string>

#include "debug/draw/FrameRateTracker.h"
#include "platform/base/Colour.h"
#include "platform/base/Enum.h"
#include "platform/object/Component.h"
#include "platform/ui/Alignment.h"

class RichText;

/// Shows the frames a second, over everything or in a text of the scene.
class DebugFPSDisplay final : public Component {
public:
    MEMBER_ENUM(EDisplayType, NULL_, ONGUI, UITEXT, MESHTEXT_3D, MESHTEXT_UI)

    static constexpr float FPS_MEASURE_PERIOD_DEFAULT = 0.5f;
    static constexpr int FPS_DECIMAL_PLACES_DEFAULT = 0;
    static constexpr Alignment FPS_ONGUI_TEXT_POS_DEFAULT = Alignment::TOP;
    static constexpr int FPS_ONGUI_FONT_SIZE_DEFAULT = 40;
    static constexpr Colour FPS_ONGUI_TEXT_COLOUR_DEFAULT{};

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnGui() override;

private:
    std::string _pCurrentFpsString() const;
    /// None for the types that need no text.
    Ref<RichText> ChosenText() const;

    float _measurePeriod = FPS_MEASURE_PERIOD_DEFAULT;
    int _decimalPlaces = FPS_DECIMAL_PLACES_DEFAULT;
    EDisplayType _displayType = EDisplayType::ONGUI;
    Alignment _onGuiTextPos = FPS_ONGUI_TEXT_POS_DEFAULT;
    /// In shares of the screen, y down.
    Vec2 _onGuiTextPosAdjustNorm{0};
    int _onGuiFontSize = FPS_ONGUI_FONT_SIZE_DEFAULT;
    Colour _onGuiTextColour = FPS_ONGUI_TEXT_COLOUR_DEFAULT;
    Ref<RichText> _engineUIText, _meshText3D, _meshTextUi;
    /// Holds those texts; hidden unless one of them is in use.
    Ref<SceneObject> _uiRoot;
    TovixEngine::FrameRateTracker _frameRateTracker;

    FIELDS(Component, _measurePeriod, _decimalPlaces, _displayType, _onGuiTextPos, _onGuiTextPosAdjustNorm,
           _onGuiFontSize, _onGuiTextColour, _engineUIText, _meshText3D, _meshTextUi, _uiRoot)
};
