#pragma once

#include "core/pools/PrefabPool.h"
#include "platform/base/PerRun.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/TypeName.h"

/// A pool that makes itself on first use, on an object of its own that outlives scenes. The subclass names the
/// template, whose copies have a PrefabType.
template <class PoolType, class PrefabType>
class OnDemandPrefabPool : public PrefabPool {
public:
    static constexpr int INIT_POOL_SIZE = 16;

    static Ref<PoolType> _pInstance() {
        if (!*_sInstance) {
            SceneObject& object = SceneObject::Make(ShortTypeName<PoolType>());
            ObjectRegistry::KeepForever(object);
            _sInstance = Ref<PoolType>(object.Add<PoolType>());
        }
        return _sInstance;
    }

    Ref<PrefabType> InstantiateTyped() {
        const Ref<SceneObject> copy = AllocateFromPool();
        return copy ? copy->template Get<PrefabType>() : Ref<PrefabType>();
    }
    using PrefabPool::Destroy;
    void Destroy(PrefabType& instance) { ReturnToPool(instance.Object()); }

    void OnCreate() override {
        Component::OnCreate();
        InitialiseBase();
    }

protected:
    /// None leaves the pool without copies.
    virtual Ref<SceneObject> _pPrefab() const = 0;

private:
    void InitialiseBase() {
        const Ref<SceneObject> prefab = _pPrefab();
        if (!prefab) return;
        _initType = TovixEngine::EInitializeType::MANUAL;
        _prefabs = {{prefab, INIT_POOL_SIZE}};
        _instanceName = prefab->Name() + " (Clone)";
        _isShuffleInstances = false;
        _isCreateOffline = false;
        _onInstantiateFailed = EInstantiateFailedPolicy::GROW_DOUBLE;
        _isGrowOk = true;
        Initialize();
    }

    static inline PerRun<Ref<PoolType>> _sInstance;
};
