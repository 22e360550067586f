#pragma once

#include <cstdint>

#include "platform/object/Component.h"

/// Keeps a sign or a bar that stands in the world turned to the player, however its parent turns.
class FaceCamera final : public Component {
public:
    /// After the camera has moved.
    static constexpr int LATE_ORDER = 20;

    void OnLateUpdate() override;

private:
    /// What the camera's turn and the object's place were when it last turned.
    Quat _cameraRotation = NO_TURN;
    std::uint32_t _placeVersion = 0;

    FIELDS(Component)
};
