#pragma once

#include <string_view>
#include <vector>

#include "core/pools/PrefabPool.h"
#include "core/pools/ePooledObjects.h"
#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"

/// The game's pools by name: the children of this object, each named like a value of ePooledObjects. As a start-up job
/// it gets one of them ready in each frame; whoever borrows comes after it.
class ObjectPoolProject final : public WithInstance<ObjectPoolProject, Component, KeepInstance::LAST>,
                                public InitialisationProxy::ITarget {
public:
    /// The pool's policy says what comes when nothing is free. None when there is no such pool.
    static Ref<SceneObject> GetObjectFromPool(ePooledObjects pool);
    /// Without such a pool the object is destroyed. Nothing happens for an object that is gone.
    static void ReturnObjectToPool(ePooledObjects pool, Ref<SceneObject> object);
    /// How many are lent.
    static int GetActiveObjectCount(ePooledObjects pool);

    bool _pPoolsReadyForUse() const { return _poolChildrenPopulated; }

    InitialisationState _pInitialisationState() const override { return _initialisationState; }
    void _pInitialisationState(InitialisationState state) override { _initialisationState = state; }
    void OnStartInitialising() override;
    InitialisationState OnUpdateInitialising() override;

private:
    static constexpr std::string_view DEBUG_LOG_PREFIX = "ObjectPoolProject - ";

    static Ref<PrefabPool> LookUpPoolForUse(ePooledObjects pool, std::string_view operation);
    Ref<PrefabPool> FindPool(ePooledObjects pool) const;

    /// Templates of pools that become children at the start.
    std::vector<Ref<SceneObject>> _poolObject;
    InitialisationState _initialisationState = InitialisationState::WAITING_TO_START;
    ePooledObjects _currentPoolInit = ePooledObjects::CUSTOMER;
    bool _poolObjectsPopulated = false;
    bool _poolChildrenPopulated = false;

    FIELDS(Component, _poolObject)
};
