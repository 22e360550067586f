#pragma once

#include "platform/object/Component.h"

/// Keeps its object when the scene changes. It belongs on root objects.
class DontDestroyOnLoad final : public Component {
public:
    void OnCreate() override;

private:
    FIELDS(Component)
};
