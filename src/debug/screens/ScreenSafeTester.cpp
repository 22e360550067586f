/*
 * Anchors a panel to a safe area, either the real one or the preset of a simulated device. A
 * change of the device is followed by Refresh, which asks GetSafeArea and applies the answer only
 * if it differs from the last one. Disabling or destroying the component ends the simulation.
 */
#include "debug/screens/ScreenSafeTester.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/ui/UiRect.h"

REGISTER(ScreenSafeTester)

void ScreenSafeTester::OnCreate() {
    Component::OnCreate();
    if (_device != SimDevice::None) EndSimulation();
}

void ScreenSafeTester::OnDisable() {
    Component::OnDisable();
    EndSimulation();
}

void ScreenSafeTester::OnDestroy() {
    Component::OnDestroy();
    EndSimulation();
}

void ScreenSafeTester::OnFieldsChanged() {
    Component::OnFieldsChanged();
    Refresh();
}

void ScreenSafeTester::Simulate(const std::string& device) {
    // An unknown name ends the simulation.
    _device = EnumFromText<SimDevice>(device).value_or(SimDevice::None);
    Refresh();
}

void ScreenSafeTester::EndSimulation() {
    _device = SimDevice::None;
    Refresh();
}

void ScreenSafeTester::Refresh() {
    const Rect safeArea = GetSafeArea();
    if (safeArea != _lastSafeArea) ApplySafeArea(safeArea);
}

Rect ScreenSafeTester::GetSafeArea() const {
    if (_device == SimDevice::None) return Screen::SafeArea();
    static constexpr std::array PRESETS{_iPhoneX, _iPhoneXsMax, _pixel3XL_LSL, _pixel3XL_LSR};
    const Vec2 size = Screen::Size();
    // None has the value 0, so the first preset belongs to the value 1. A square screen counts as
    // landscape.
    const Rect share = PRESETS.at(static_cast<std::size_t>(_device) - 1)[size.y > size.x ? 0 : 1];
    return {share.x * size.x, share.y * size.y, share.width * size.x, share.height * size.y};
}

void ScreenSafeTester::ApplySafeArea(Rect rect) {
    _lastSafeArea = rect;
    const Vec2 size = Screen::Size(), corner(rect.x, rect.y);
    // Anchors are shares of the screen: on 1000 by 2000 pixels, an area at y 100 that is 1800 high
    // reaches from 0.05 to 0.95.
    if (_panel) _panel->SetAnchors(corner / size, (corner + Vec2(rect.width, rect.height)) / size);
    Log::Info(fmt::format("New safe area applied to {0}: x={1}, y={2}, w={3}, h={4} on full extents w={5}, h={6}",
                          Name(), rect.x, rect.y, rect.width, rect.height, size.x, size.y));
}
