#pragma once

#include "platform/object/Component.h"

namespace TovixEngine {

/// Makes all presses come through an OverridableInput on its own object.
class OverridableInputModule final : public Component {
public:
    void OnCreate() override;

    FIELDS(Component)
};

}  // namespace TovixEngine
