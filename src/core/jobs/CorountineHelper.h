#pragma once

#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "platform/object/Component.h"

/// Runs routines for code that is no component. They end with this one, and so with its scene.
class CorountineHelper final : public Component {
public:
    /// The first one made. It is never made by asking for it.
    static Ref<CorountineHelper> _pInstance() { return _instance; }
    static bool _pExists() { return static_cast<bool>(_pInstance()); }

    void OnCreate() override;
    void OnDestroy() override;

    /// A routine that still runs is stopped first, and goes on from the point that it had reached.
    Routine BeginCoroutine(Routine routine);
    void EndCoroutine(const Routine& routine) { routine.Stop(); }

private:
    static inline PerRun<Ref<CorountineHelper>> _instance;

    FIELDS(Component)
};
