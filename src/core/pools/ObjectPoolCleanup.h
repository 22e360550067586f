#pragma once

#include "core/pools/ePooledObjects.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

/// Returns its lent object to the pool when the player leaves the café.
class ObjectPoolCleanup final : public Component {
public:
    /// The café controller raises it together with its own event of that name, which the pools are too low to know.
    static inline PerRun<Event<>> _OnExitCafe;

    // Free copies are switched off and so do not listen.
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnExitCafe();

    ePooledObjects _poolType = ePooledObjects::CUSTOMER;

    FIELDS(Component, _poolType)
};
