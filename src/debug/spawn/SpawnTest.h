#pragma once

#include "platform/object/Component.h"

class AnimationInstancing;

/// A test of strength: copies one walking figure 2,000 times.
class SpawnTest final : public Component {
public:
    void OnCreate() override;
    void OnStart() override;

private:
    static constexpr float SECONDS_BEFORE = 4;
    static constexpr int FRAMES = 20, COPIES_A_FRAME = 100;

    Routine Spawn();

    Ref<AnimationInstancing> _sceneAnimationInstance;

    FIELDS(Component, _sceneAnimationInstance)
};
