#pragma once

#include "core/pools/ePooledObjects.h"
#include "platform/object/Component.h"

/// Returns its object to the pool when the particle effect on it has stopped. The file binds the effect's event to it:
/// "_onStopped": "OnParticleSystemStopped".
class ReturnToPoolHelper final : public Component {
public:
    void OnParticleSystemStopped();

private:
    ePooledObjects _type = ePooledObjects::CUSTOMER;

    FIELDS(Component, _type)
    HANDLERS(OnParticleSystemStopped)
};
