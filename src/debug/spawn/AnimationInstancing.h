#pragma once

#include <string>

#include "platform/object/Component.h"

class FigureRenderer;

/// Moves the figure on its object by a baked clip, which costs far less than an animator. Figures of one model are
/// drawn in one call, however many there are.
class AnimationInstancing final : public Component {
public:
    /// The object whose clip this one plays; none for its own.
    Ref<SceneObject> prototype;

    void OnStart() override;
    void OnUpdate() override;

private:
    void Wander();

    std::string _clip = "walk";
    /// It walks from one random place within this distance of the origin to the next, so that a crowd spreads out.
    float _wanderRadius = 0;
    float _speed = 2;

    Ref<FigureRenderer> _figure;
    Vec3 _goal{0};
    double _clipTime = 0;

    FIELDS(Component, prototype, _clip, _wanderRadius, _speed)
};
