#include "platform/ui/Slider.h"

#include <cmath>

#include "platform/object/Registration.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"

REGISTER(Slider)

void Slider::SetValue(float value) {
    if (_isWhole) value = std::round(value);
    value = glm::max(glm::min(value, _max), _min);
    if (value == _value || std::isnan(value)) return;
    _value = value;
    Show();
    _onChanged.Raise(value);
}

void Slider::SetRange(float min, float max) {
    if (_min == min && _max == max) return;
    _min = min;
    _max = max;
    SetValue(_value);
    Show();
}

float Slider::Share() const { return _max > _min ? glm::clamp((_value - _min) / (_max - _min), 0.0f, 1.0f) : 0; }

void Slider::Show() {
    if (_fill) _fill->SetFillAmount(Share());
    if (_handle) _handle->SetAnchors({Share(), _handle->AnchorMin().y}, {Share(), _handle->AnchorMax().y});
}

void Slider::OnEnable() {
    Control::OnEnable();
    Show();
}

void Slider::Follow(const PointerEvent& event) {
    const UiRect* track = _handle ? _handle->Parent() : &Rectangle();
    const Ref<Canvas> canvas = Rectangle().FindCanvas();
    const auto place = canvas ? canvas->ToWorld(event.position) : std::nullopt;
    if (!place || !track || track->Width() <= 0) return;
    SetValue(_min + (_max - _min) * ((track->Object().ToLocal(*place).x - track->LocalRect().x) / track->Width()));
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Control::OnPointerDown(event);
    if (IsResponsive()) Follow(event);
}

void Slider::OnDrag(const PointerEvent& event) {
    Control::OnDrag(event);
    if (IsResponsive()) Follow(event);
}
