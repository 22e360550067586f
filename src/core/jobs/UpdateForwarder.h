#pragma once

#include <functional>

#include "platform/object/Component.h"

/// Calls a function every frame, for code that is no component. Its object survives scene changes: whoever made it
/// destroys it.
class UpdateForwarder final : public Component {
public:
    std::function<void()> OnUpdateFunction;

    void OnCreate() override;
    void OnUpdate() override;

private:
    FIELDS(Component)
};
