#pragma once

#include "platform/object/Component.h"

/// The HUD's button of the reward for watching adverts. It goes with the adverts, once the last reward is claimed.
class WatchAdGoalHud final : public Component {
public:
    void OnPressed();

    void OnUpdate() override;

private:
    /// Lit while the reward can be claimed.
    Ref<SceneObject> _alertPip;

    FIELDS(Component, _alertPip)
    HANDLERS(OnPressed)
};
