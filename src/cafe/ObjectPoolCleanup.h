#pragma once

#include "core/pools/ePooledObjects.h"
#include "gamedata/GameDefines.h"
#include "platform/object/Component.h"

/// Returns its lent object to the pool when the player leaves the café.
class ObjectPoolCleanup final : public Component {
public:
    // Free copies are switched off and so do not listen.
    void OnEnable() override;
    void OnDisable() override;

private:
    void OnExitCafe(GameDefines::ECafe cafe);

    ePooledObjects _poolType = ePooledObjects::CUSTOMER;

    FIELDS(Component, _poolType)
};
