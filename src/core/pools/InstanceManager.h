/*
 * Lends components that sit on the copies of a PrefabPool and keeps a list of those that are out.
 * Initialisation runs at the stage _initType selects, connects the manager to the pool's events
 * and readies the pool. CreateInstance appends the component to the list and stores its place in
 * the component itself, so DestroyInstance can unlink it without a search before the copy goes
 * back to the pool. List and stored place must change together, as HasLent judges by them alone.
 */
#pragma once

#include <optional>
#include <stdexcept>

#include "core/pools/ObjectPool.h"
#include "core/pools/PrefabPool.h"
#include "core/singletons/WithInstance.h"
#include "core/startup/InitialisationProxy.h"
#include "platform/base/Log.h"

namespace TovixEngine {

// Lets an instance ask for its own return without knowing the manager's type. The manager hands
// itself over when it lends and withdraws when it takes back.
template <class T>
class IObjectDestroyer {
public:
    virtual ~IObjectDestroyer() = default;
    virtual void DestroyObject(T& object) = 0;
};

/// What a component implements that an InstanceManager lends.
template <class T>
class IInstance {
public:
    virtual ~IInstance() = default;
    /// Where the manager keeps the instance's place; empty while it is not lent.
    virtual std::optional<ObjectPoolPlace<Ref<T>>>& _pInstanceListNode() = 0;
    /// The manager that has lent it, or none.
    virtual void _pInstanceDestroyer(Ref<IObjectDestroyer<T>> destroyer) = 0;
    // Comes after the place and the destroyer are set and after the manager's own hook.
    virtual void OnInstanceCreated() = 0;
    // Comes first on return, while the instance is still listed and can still reach its manager.
    virtual void OnDestroyInstance() = 0;
};

/// InstanceManager<InstanceT> lends components from the copies of a pool and keeps a list of them;
/// InstanceManager<SingletonT, InstanceT> is one of which there is only one: SingletonT is the manager's own class.
template <class... Types>
class InstanceManager;

template <class InstanceT>
class InstanceManager<InstanceT>
    : public Component, public IObjectDestroyer<InstanceT>, public InitialisationProxy::ITarget {
public:
    /// For a manager that waits to be told.
    void Initialize() {
        if (_initType == EInitializeType::MANUAL) {
            _Initialize();
        } else {
            Log::Error("[InstanceManager] Initialize: Unexpected init type: " + EnumText(_initType));
        }
    }
    void SetPrefabPool(Ref<PrefabPool> newPrefabPool) {
        if (newPrefabPool == _prefabPool) return;
        _prefabPool = newPrefabPool;
        // Before initialisation the pool is only stored, and _Initialize sets it up later.
        if (!_isInitialized) return;
        Log::Warning("[InstanceManager] SetPrefabPool: Reinitializing prefab pool");
        InitPrefabPool();
    }

    /// None when the pool gives no copy, or one without the component.
    Ref<InstanceT> CreateInstance() {
        const Ref<SceneObject> copy = _prefabPool->AllocateFromPool();
        const Ref<InstanceT> instance = copy ? copy->template Get<InstanceT>() : Ref<InstanceT>();
        if (!instance) return {};
        // Without this the list would hold the instance twice, and the stored place would lead
        // only to the newer node.
        if (HasLent(*instance)) _activeList.erase(*instance->_pInstanceListNode());  // the pool has reused it
        _activeList.push_back({instance, &_activeList});
        // List iterators survive insertions and the removal of other nodes, so the place stays
        // valid until its own node is erased.
        instance->_pInstanceListNode() = std::prev(_activeList.end());
        instance->_pInstanceDestroyer(*this);
        OnInstanceCreated(*instance);
        // Called through the interface, this works even where InstanceT overrides the method
        // privately.
        static_cast<IInstance<InstanceT>&>(*instance).OnInstanceCreated();
        return instance;
    }
    /// Throws for an instance that this manager has not lent.
    void DestroyInstance(InstanceT& instance) {
        // A second return of the same instance ends here too, since its place is already empty.
        if (!HasLent(instance))
            throw std::invalid_argument("InstanceManager: the instance is not lent by this manager");
        auto& place = instance._pInstanceListNode();
        static_cast<IInstance<InstanceT>&>(instance).OnDestroyInstance();
        OnDestroyInstance(instance);
        // Erased before the reset, which would lose the iterator. As place is a reference, the
        // reset clears the instance's own copy.
        _activeList.erase(*place);
        place.reset();
        instance._pInstanceDestroyer(nullptr);
        // Comes last, so that the pool receives a copy that no longer counts as lent.
        _prefabPool->ReturnToPool(instance.Object());
    }
    void DestroyObject(InstanceT& object) override { DestroyInstance(object); }
    /// An instance may take others with it. Those that went with their scene are only forgotten.
    void DestroyAllInstances() {
        // Walks a snapshot, because each return erases from _activeList. If A returns B in its
        // callback, B then fails HasLent and is skipped.
        for (const Ref<InstanceT>& instance : _pInstances()) {
            if (instance && HasLent(*instance)) DestroyInstance(*instance);
        }
        _activeList.remove_if([](const auto& node) { return !node.object; });
    }

    /// The lent ones, oldest first.
    const ObjectPoolList<Ref<InstanceT>>& _pInstanceList() const { return _activeList; }
    std::vector<Ref<InstanceT>> _pInstances() const {
        std::vector<Ref<InstanceT>> instances;
        for (const auto& node : _activeList) instances.push_back(node.object);
        return instances;
    }

    InitialisationState _pInitialisationState() const override { return _initState; }
    void _pInitialisationState(InitialisationState state) override { _initState = state; }
    // Finishes within the call. For the other init types it does no work but still reports
    // FINISHED.
    void OnStartInitialising() override {
        _initState = InitialisationState::INITIALISING;
        if (_initType == EInitializeType::INIT_FACADE) _Initialize();
        _initState = InitialisationState::FINISHED;
    }
    InitialisationState OnUpdateInitialising() override { return _initState; }

    void OnCreate() override {
        Component::OnCreate();
        if (_initType == EInitializeType::AWAKE) _Initialize();
    }
    void OnStart() override {
        Component::OnStart();
        if (_initType == EInitializeType::START) _Initialize();
    }

protected:
    // Runs before the pool is set up, so an override can still choose the pool.
    virtual void OnInitializeManager() {}
    virtual void OnManagerInitialized() {}
    virtual void OnInstanceCreated(InstanceT& /*instance*/) {}
    virtual void OnDestroyInstance(InstanceT& /*instance*/) {}
    virtual void OnSetInstanceStateAllocated(InstanceT& instance) { instance.Object().SetActive(true); }
    virtual void OnSetInstanceStateFree(InstanceT& instance) { instance.Object().SetActive(false); }

private:
    bool HasLent(InstanceT& instance) const {
        // Tells this manager's instances from another's by the list their node names. A place that
        // is set must belong to a living node, as it is followed here.
        const auto& place = instance._pInstanceListNode();
        return place && (*place)->list == &_activeList;
    }

    void _Initialize() {
        // Only a warning: the hooks and the pool setup run again.
        if (_isInitialized) Log::Warning("[InstanceManager] _Initialize: Reinitializing");
        OnInitializeManager();
        InitPrefabPool();
        _isInitialized = true;
        OnManagerInitialized();
    }
    void InitPrefabPool() {
        // The manager still counts as initialised without a pool; SetPrefabPool then sets one up
        // as soon as it is given.
        if (!_prefabPool) return;
        // Both handlers are added before SafeInitialize so that they are in place for events
        // raised during it.
        _prefabPool->_OnSetInstanceStateAllocated.Add(*this, [this](SceneObject& copy) {
            if (const Ref<InstanceT> instance = copy.Get<InstanceT>()) OnSetInstanceStateAllocated(*instance);
        });
        _prefabPool->_OnSetInstanceStateFree.Add(*this, [this](SceneObject& copy) {
            if (const Ref<InstanceT> instance = copy.Get<InstanceT>()) OnSetInstanceStateFree(*instance);
        });
        _prefabPool->SafeInitialize();
    }

    EInitializeType _initType = EInitializeType::AWAKE;
    Ref<PrefabPool> _prefabPool;
    bool _isInitialized = false;
    ObjectPoolList<Ref<InstanceT>> _activeList;
    InitialisationState _initState = InitialisationState::WAITING_TO_START;

    FIELDS(Component, _initType, _prefabPool)
};

template <class SingletonT, class InstanceT>
class InstanceManager<SingletonT, InstanceT> : public WithInstance<SingletonT, InstanceManager<InstanceT>> {
    using Base = WithInstance<SingletonT, InstanceManager<InstanceT>>;

public:
    void OnCreate() override {
        // A second manager destroys its object and skips the base OnCreate, leaving the first one
        // in charge.
        if (Base::_pExists()) return SceneObject::Destroy(this->Object());
        Base::OnCreate();
    }
};

}  // namespace TovixEngine
