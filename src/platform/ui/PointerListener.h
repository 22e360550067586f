#pragma once

#include "platform/object/PointerEvent.h"
#include "platform/object/SceneEvent.h"
#include "platform/ui/UiPart.h"

/// Tells others of the touches on its object, beside a control and whether that responds or not.
class PointerListener final : public UiPart {
public:
    SceneEvent<const PointerEvent&> _onEnter, _onExit, _onDown, _onUp, _onClick;

    Presses GetPresses() const override { return Presses::TAKEN; }
    void OnPointerEnter(const PointerEvent& event) override { _onEnter.Raise(event); }
    void OnPointerExit(const PointerEvent& event) override { _onExit.Raise(event); }
    void OnPointerDown(const PointerEvent& event) override { _onDown.Raise(event); }
    void OnPointerUp(const PointerEvent& event) override { _onUp.Raise(event); }
    void OnPointerClick(const PointerEvent& event) override { _onClick.Raise(event); }

private:
    FIELDS(UiPart, _onEnter, _onExit, _onDown, _onUp, _onClick)
};
