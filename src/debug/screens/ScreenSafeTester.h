#pragma once

#include <array>
#include <string>

#include "platform/base/Enum.h"
#include "platform/base/Maths.h"
#include "platform/object/Component.h"

class UiRect;

/// Fits a panel to the safe area of the screen, or to that of a phone with a notch.
class ScreenSafeTester final : public Component {
public:
    MEMBER_ENUM(SimDevice, None, iPhoneX, iPhoneXsMax, Pixel3XL_LSL, Pixel3XL_LSR)

    /// By the name of a SimDevice. The object inspector does the same through the field.
    void Simulate(const std::string& device);
    void Refresh();
    /// In pixels, from the lower left corner.
    Rect GetSafeArea() const;
    void ApplySafeArea(Rect rect);

    /// A simulation that was left on in a file never reaches a run.
    void OnCreate() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnFieldsChanged() override;

private:
    /// Shares of the screen: in portrait, and in landscape.
    using Preset = std::array<Rect, 2>;
    static constexpr Preset _iPhoneX{{{0, 0.04187192f, 1, 0.9039409f}, {0.054187194f, 0.056f, 0.89162564f, 0.944f}}};
    static constexpr Preset _iPhoneXsMax{
        {{0, 0.03794643f, 1, 0.9129464f}, {0.04910714f, 0.050724637f, 0.90178573f, 0.9492754f}}};
    static constexpr Preset _pixel3XL_LSL{{{0, 0, 1, 0.94222975f}, {0, 0, 0.94222975f, 1}}};
    static constexpr Preset _pixel3XL_LSR{{{0, 0, 1, 0.94222975f}, {0.05777027f, 0, 0.94222975f, 1}}};

    void EndSimulation();

    SimDevice _device = SimDevice::None;
    Ref<UiRect> _panel;
    Rect _lastSafeArea;

    FIELDS(Component, _device, _panel)
    HANDLERS(Simulate)
};
