#pragma once

#include "platform/ui/UiPart.h"
#include "ui/input/DpadUI.h"

/// Something that the arrow keys can reach. It belongs to the nearest screen above it, and wears a ring meanwhile.
class FocusTarget final : public UiPart, public TovixEngine::DpadUI::IElement {
public:
    TovixEngine::DpadUI::IScreen* _pScreen() const override {
        return Object().GetAbove<TovixEngine::DpadUI::IScreen>().Get();
    }
    Rect _pRect() const override { return Rectangle().ScreenRect(); }
    int _pDepth() const override { return 0; }
    bool _pIsVisible() const override { return IsActiveAndEnabled(); }
    void RefreshRect() override {}
    void OnGainedFocus() override { _ring->SetActive(true); }
    void OnLostFocus() override { _ring->SetActive(false); }

private:
    Ref<SceneObject> _ring;

    FIELDS(UiPart, _ring)
};
