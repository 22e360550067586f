/*
 * Declares a component that keeps hold of its last animation, so that a new one can stop it;
 * either part may be missing.
 */
#pragma once

#include "platform/frame/Tween.h"
#include "platform/object/Component.h"

/// Gives a table and its cloth a twirl.
class TableDecorLevel final : public Component {
public:
    void PlayVisualUpgradeAnimation();

private:
    static constexpr Vec3 PUNCH_DEGREES{0, 180, 0};
    static constexpr float PUNCH_SECONDS = 1;

    Ref<SceneObject> _tableObj, _tableCloth;
    Tween _visualUpgradeSequence;

    FIELDS(Component, _tableObj, _tableCloth)
    HANDLERS(PlayVisualUpgradeAnimation)
};
