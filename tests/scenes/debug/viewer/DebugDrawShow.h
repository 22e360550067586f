#pragma once

#include "platform/object/Component.h"

/// Draws one of each debug shape, with its name over it.
class DebugDrawShow final : public Component {
public:
    void OnUpdate() override;

    FIELDS(Component)
};
