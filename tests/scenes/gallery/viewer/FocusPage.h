#pragma once

#include <vector>

#include "platform/object/Component.h"
#include "tests/scenes/gallery/viewer/FocusTarget.h"
#include "ui/input/AnalogDpad.h"
#include "ui/input/DpadUI.h"

/// Lets the arrow keys move a focus between the targets below it; Return presses the one that has it.
class FocusPage final : public Component, public TovixEngine::DpadUI::IScreen {
    using IElement = TovixEngine::DpadUI::IElement;

public:
    Ref<FocusTarget> Focus() const { return static_cast<FocusTarget*>(_navigator._pFocusElement()); }
    /// For a row that goes back to its pool, and will show something else.
    void TakeFocusFrom(const SceneObject& target);

    int _pElementCount() const override { return static_cast<int>(_targets.size()); }
    IElement* GetElement(int index) const override { return _targets.at(index).Get(); }
    IElement* _pInitialFocusElement() const override { return nullptr; }
    int _pDepth() const override { return 0; }
    bool _pIsBlocking() const override { return true; }
    bool _pIsScrollingHorizontal() const override { return false; }
    bool _pIsScrollingVertical() const override { return true; }
    bool GetBlockingElementDepth(int& /*depth*/) const override { return false; }
    void OnElementGainedFocus(IElement&) override {}
    void OnElementLostFocus(IElement&) override {}

    void OnStart() override;
    void OnUpdate() override;

private:
    void Move(Vec2 direction);

    TovixEngine::DpadUI _navigator{"Gallery"};
    AnalogDpad _keys;
    std::vector<Ref<FocusTarget>> _targets;

    FIELDS(Component)
};
