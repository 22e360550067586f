#pragma once

#include "core/singletons/WithInstance.h"
#include "platform/frame/Routine.h"
#include "platform/object/Component.h"

/// Runs routines for code that is no component. They end with this one, and so with its scene.
class CorountineHelper final : public WithInstance<CorountineHelper> {
public:
    /// A routine that still runs is stopped first, and goes on from the point that it had reached.
    Routine BeginCoroutine(Routine routine);
    void EndCoroutine(const Routine& routine) { routine.Stop(); }

private:
    FIELDS(Component)
};
