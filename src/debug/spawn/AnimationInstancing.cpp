/*
 * Copies the joints of a shared baked frame into its own figure in every update. Until the clip is
 * baked, the joints are left alone, though the figure already walks and its time runs on.
 */
#include "debug/spawn/AnimationInstancing.h"

#include <algorithm>

#include "debug/spawn/AnimationManager.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/world/FigureRenderer.h"

REGISTER(AnimationInstancing)

void AnimationInstancing::OnStart() {
    Component::OnStart();
    _figure = Object().Get<FigureRenderer>();
    if (const auto original = prototype ? prototype->Get<AnimationInstancing>() : Ref<AnimationInstancing>())
        _clip = original->_clip;
    // A random start keeps figures with the same clip from moving in step.
    _clipTime = Random::Value();
    _goal = Object().Position();
}

void AnimationInstancing::OnUpdate() {
    Component::OnUpdate();
    if (_wanderRadius > 0) Wander();
    _clipTime += Clock::Delta();
    const BakedAnimation* animation = AnimationManager::_pInstance()->Find(_clip);
    if (!animation || !_figure) return;
    const std::span<Mat4> joints = _figure->MoveJoints();
    std::copy_n(animation->At(_clipTime).begin(), joints.size(), joints.begin());
}

void AnimationInstancing::Wander() {
    const Vec3 here = Object().Position();
    // The goal starts as the figure's own position, so the first update already picks a new one.
    // The zero keeps goals at height 0.
    if (IsSamePoint(here, _goal)) {
        _goal = Random::InSphere() * Vec3(_wanderRadius, 0, _wanderRadius);
        Object().SetForward(_goal - here);
    }
    Object().SetPosition(MoveTowards(here, _goal, _speed * Clock::Delta()));
}
