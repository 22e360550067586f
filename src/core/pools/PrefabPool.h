#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/pools/IObjectInstantiator.h"
#include "core/pools/ObjectPool.h"
#include "core/startup/InitialisationState.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

/// Copies of templates, made in advance. They are lent and returned instead of created and destroyed.
///
/// Free copies are switched off and lie under the pool. The settings come from the scene, or from code before
/// Initialize.
class PrefabPool : public Component, public TovixEngine::IObjectInstantiator {
public:
    /// What happens when nothing is free: nothing, the copy that was lent longest ago is lent again without a word to
    /// whoever has it, or the pool grows by one, by its first size or by its present size.
    MEMBER_ENUM(EInstantiateFailedPolicy, FAIL, USE_OLDEST, GROW_BY_ONE, GROW_BY_ORIG, GROW_DOUBLE)

    struct PrefabInfo {
        Ref<SceneObject> _prefab;
        int _count = 0;
        RECORD(_prefab, _count)
    };

    /// The mark for "no position", where a copy is until it is parked.
    static constexpr Vec3 INVALID_VECTOR_3{9.666f, 9.666f, 9.666f};

    // ---- settings

    TovixEngine::EInitializeType _initType = TovixEngine::EInitializeType::MANUAL;
    std::vector<PrefabInfo> _prefabs;
    /// The name of every copy; empty for the template's.
    std::string _instanceName;
    bool _isShuffleInstances = false;
    /// The copies are in the scene file already, listed in _instances.
    bool _isCreateOffline = false;
    /// Off when somebody else switches and moves the copies, told by the events.
    bool _isEnableDefaultInstanceStateSetting = true;
    /// Where free copies lie; none for the pool's own object.
    Ref<SceneObject> _instanceContainerOverride;
    EInstantiateFailedPolicy _onInstantiateFailed = EInstantiateFailedPolicy::FAIL;
    /// Growing is expected and needs no warning.
    bool _isGrowOk = false;
    bool _isTrackUsage = false;

    /// A copy is lent. It gets its place only after this.
    Event<SceneObject&> _OnSetInstanceStateAllocated;
    /// A copy was made or returned.
    Event<SceneObject&> _OnSetInstanceStateFree;

    // ----

    /// Makes the copies, once.
    void Initialize();
    /// Only when the pool is one that waits to be told.
    void SafeInitialize();
    bool _pIsInitialised() const { return _isInitialized; }
    int _pActiveCount() const { return _instancePool ? _instancePool->ActiveCount() : 0; }

    /// None when nothing is free and the policy gives none either.
    Ref<SceneObject> AllocateFromPool();
    Ref<SceneObject> AllocateFromPool(Vec3 position, Quat rotation);
    Ref<SceneObject> Instantiate() { return AllocateFromPool(); }
    Ref<SceneObject> Instantiate(Vec3 position, Quat rotation) { return AllocateFromPool(position, rotation); }
    /// Once for each time that it was lent: a copy returned twice is taken from its next borrower.
    void ReturnToPool(SceneObject& copy);
    void Destroy(SceneObject& copy) { ReturnToPool(copy); }
    void ReturnAllToPool();
    void DestroyAllInstances() { ReturnAllToPool(); }

    Ref<SceneObject> CreateInstance() override { return AllocateFromPool(); }
    void DestroyInstance(SceneObject& object) override { ReturnToPool(object); }
    bool _pCanReuseInstances() const override { return _onInstantiateFailed == EInstantiateFailedPolicy::USE_OLDEST; }

    /// Logs how well the size fits, when usage is tracked.
    void ReportUsage() const;

    void OnCreate() override;
    void OnStart() override;

private:
    struct UsageData {
        int _minFreeCount;
        int _growCount = 0;
    };

    std::string _pLogTag() const { return "[PrefabPool:" + Name() + "] "; }
    bool _pCanGrow() const { return _onInstantiateFailed >= EInstantiateFailedPolicy::GROW_BY_ONE; }
    SceneObject& _pInstanceContainerTransform() const;
    int CopyCount() const { return static_cast<int>(_instances.size()); }
    std::string GrowthText() const;

    void MakeInstances();
    Ref<SceneObject> MakeInstance(const Ref<SceneObject>& original);
    void BuildPool();
    Ref<SceneObject> TakeFree();
    Ref<SceneObject> ReuseOldest();
    Ref<SceneObject> Grow();
    void SetInstanceStateAllocated(SceneObject& copy);
    void SetInstanceStateFree(SceneObject& copy);

    std::vector<Ref<SceneObject>> _instances;
    int _origInstanceCount = 0;
    int _growCloneInstanceIdx = 0;
    bool _isInitialized = false;
    std::unique_ptr<TovixEngine::ObjectPool<Ref<SceneObject>>> _instancePool;
    std::optional<UsageData> _usageData;

    FIELDS(Component, _initType, _prefabs, _instanceName, _isShuffleInstances, _isCreateOffline,
           _isEnableDefaultInstanceStateSetting, _instanceContainerOverride, _onInstantiateFailed, _isGrowOk,
           _isTrackUsage, _instances)
};
