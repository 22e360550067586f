#pragma once

#include <vector>

#include "platform/object/Component.h"

class BundlePermanentHud;

/// One button on the HUD for all offers that do not end: it unfolds a tray with their buttons. The tray folds when the
/// player presses anything else, and the button goes with the last offer.
class OfferTray final : public Component {
public:
    void OnPressed();

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;

private:
    /// The last press was on the button or in the tray, and has opened nothing.
    bool IsInUse() const;

    Ref<SceneObject> _button;
    /// On in the template, so that its buttons hear of purchases from the start.
    Ref<SceneObject> _tray;

    std::vector<Ref<BundlePermanentHud>> _offers;

    FIELDS(Component, _button, _tray)
    HANDLERS(OnPressed)
};
