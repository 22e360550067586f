/*
 * Makes copies of templates, lends them and parks them again on return. Initialize fills
 * _instances and builds _instancePool over it; the pool tracks which copies are free or lent,
 * while _instances keeps them all as sources for growth. A request tries the free copies first,
 * then the policy: reuse the oldest or grow. The two SetInstanceState methods switch a copy
 * between its states and raise the events.
 */
#include "core/pools/PrefabPool.h"

#include <algorithm>

#include <fmt/format.h>

#include "core/helpers/TextExtensions.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"

using TovixEngine::EInitializeType;

REGISTER(PrefabPool)

void PrefabPool::OnCreate() {
    Component::OnCreate();
    if (_initType == EInitializeType::AWAKE) Initialize();
}

void PrefabPool::OnStart() {
    Component::OnStart();
    if (_initType == EInitializeType::START) Initialize();
}

void PrefabPool::SafeInitialize() {
    if (_initType == EInitializeType::MANUAL) Initialize();
}

void PrefabPool::Initialize() {
    // Several hooks and callers can lead here; a second pass would drop the list of copies that
    // are already lent.
    if (_isInitialized) return;
    // Copies made offline are taken as _instances lists them: they are not parked here and raise
    // no event.
    if (!_isCreateOffline) MakeInstances();
    // Counted after the making, so failed copies are left out. Grow relies on this number for its
    // step and its turn.
    _origInstanceCount = CopyCount();
    BuildPool();
    if (_isTrackUsage) _usageData = UsageData{_instancePool->FreeCount()};
    _isInitialized = true;
}

SceneObject& PrefabPool::_pInstanceContainerTransform() const {
    return _instanceContainerOverride ? *_instanceContainerOverride : Object();
}

void PrefabPool::MakeInstances() {
    _instances.clear();
    for (std::size_t i = 0; i < _prefabs.size(); ++i) {
        const Ref<SceneObject> prefab = _prefabs[i]._prefab;
        // A prefab that was never set is skipped silently; one that was set but destroyed goes on
        // and warns once for each copy wanted.
        if (prefab == Ref<SceneObject>()) continue;
        for (int count = _prefabs[i]._count; count > 0; --count) {
            if (const Ref<SceneObject> copy = MakeInstance(prefab)) {
                _instances.push_back(copy);
            } else {
                Log::Warning(fmt::format("{}Failed to instantiate instance {} from prefab '{}'", _pLogTag(), i,
                                         prefab ? prefab->Name() : "destroyed"));
            }
        }
    }
    if (_isShuffleInstances) Extensions::Shuffle(_instances);
    _growCloneInstanceIdx = 0;
}

Ref<SceneObject> PrefabPool::MakeInstance(const Ref<SceneObject>& original) {
    if (!original) return {};
    SceneObject& copy = SceneObject::Copy(*original, &_pInstanceContainerTransform());
    // With the default state setting on, parking overwrites this at once; with it off, the mark
    // stays until a listener moves the copy.
    copy.SetPosition(INVALID_VECTOR_3);
    if (!_instanceName.empty()) copy.SetName(_instanceName);
    SetInstanceStateFree(copy);
    return copy;
}

void PrefabPool::BuildPool() {
    // The lambda keeps its own cursor, so copies that Grow appends follow on from the earlier
    // ones. The order of _instances must therefore stay fixed once the pool is built.
    const auto giveNext = [this, next = std::size_t(0)]() mutable { return _instances[next++]; };
    _instancePool = std::make_unique<TovixEngine::ObjectPool<Ref<SceneObject>>>(CopyCount(), giveNext, nullptr);
}

// ---- lending

Ref<SceneObject> PrefabPool::AllocateFromPool() {
    if (!_isInitialized) Log::Error(_pLogTag() + "Not initialized");
    if (const Ref<SceneObject> copy = TakeFree()) return copy;
    if (_pCanReuseInstances()) return ReuseOldest();
    return _pCanGrow() ? Grow() : Ref<SceneObject>();
}

Ref<SceneObject> PrefabPool::AllocateFromPool(Vec3 position, Quat rotation) {
    const Ref<SceneObject> copy = AllocateFromPool();
    if (copy) {
        copy->SetPosition(position);
        copy->SetRotation(rotation);
    }
    return copy;
}

Ref<SceneObject> PrefabPool::TakeFree() {
    while (_instancePool && _instancePool->FreeCount() > 0) {
        const Ref<SceneObject> copy = _instancePool->Allocate();
        if (!copy) continue;  // somebody destroyed it: it counts as lent for good
        // Read after the allocation, so it is the lowest number left over: 16 free copies with at
        // most 5 lent at once give 11.
        if (_usageData) _usageData->_minFreeCount = std::min(_usageData->_minFreeCount, _instancePool->FreeCount());
        SetInstanceStateAllocated(*copy);
        return copy;
    }
    return {};
}

Ref<SceneObject> PrefabPool::ReuseOldest() {
    // TakeFree lends a destroyed copy again while skipping it, so the active count does not shrink
    // and the tries need a limit. With 3 lent and the oldest destroyed, the second try succeeds;
    // with all 3 destroyed, the loop ends after three.
    for (int tries = _pActiveCount(); tries > 0; --tries) {
        _instancePool->FreeOldest(1);
        if (const Ref<SceneObject> copy = TakeFree()) return copy;
    }
    return {};
}

Ref<SceneObject> PrefabPool::Grow() {
    if (_instances.empty()) return {};
    int count = 1;
    // With 16 copies at first and 32 now, GROW_BY_ORIG adds 16 and GROW_DOUBLE adds 32.
    if (_onInstantiateFailed == EInstantiateFailedPolicy::GROW_BY_ORIG) count = _origInstanceCount;
    if (_onInstantiateFailed == EInstantiateFailedPolicy::GROW_DOUBLE) count = CopyCount();
    const int countBefore = CopyCount();
    for (; count > 0; --count) {
        // The copies are cloned as they are now, in turn.
        if (const Ref<SceneObject> copy = MakeInstance(_instances[static_cast<std::size_t>(_growCloneInstanceIdx)])) {
            _instances.push_back(copy);
        }
        // The turn wraps at the first size, so grown copies are not cloned themselves: 3 originals
        // are used as 0, 1, 2, 0. A destroyed source yields nothing but still uses its turn.
        if (++_growCloneInstanceIdx >= _origInstanceCount) _growCloneInstanceIdx = 0;
    }
    if (!_instancePool || CopyCount() == countBefore) return {};
    _instancePool->Size(CopyCount());
    if (_usageData) {
        ++_usageData->_growCount;
        // Inside the usage check because GrowthText reads _usageData.
        if (!_isGrowOk) Log::Warning(GrowthText());
    }
    return TakeFree();
}

void PrefabPool::ReturnToPool(SceneObject& copy) {
    // Parked before it is freed, so the copy is already reset when the pool can lend it again.
    SetInstanceStateFree(copy);
    if (_instancePool) _instancePool->Free(copy);
}

void PrefabPool::ReturnAllToPool() {
    if (!_instancePool) return;
    // Must come before FreeAll, after which the copies no longer count as active.
    for (const Ref<SceneObject>& copy : _instancePool->ActiveObjects()) {
        if (copy) SetInstanceStateFree(*copy);
    }
    _instancePool->FreeAll();
}

void PrefabPool::SetInstanceStateAllocated(SceneObject& copy) {
    if (_isEnableDefaultInstanceStateSetting) copy.SetActive(true);
    _OnSetInstanceStateAllocated.Raise(copy);
}

void PrefabPool::SetInstanceStateFree(SceneObject& copy) {
    if (_isEnableDefaultInstanceStateSetting) {
        copy.SetActive(false);
        copy.SetParent(&_pInstanceContainerTransform());
        copy.SetLocalPosition(Vec3(0));
    }
    // Raised last, so listeners find the default state already applied.
    _OnSetInstanceStateFree.Raise(copy);
}

// ---- for developers

std::string PrefabPool::GrowthText() const {
    return fmt::format("{}- Has grown {} times; currSize={}, origSize={}", _pLogTag(), _usageData->_growCount,
                       CopyCount(), _origInstanceCount);
}

void PrefabPool::ReportUsage() const {
    if (!_usageData) return;
    // Growth is reported first, since the lowest free count says little about the first size once
    // copies were added.
    if (_origInstanceCount < CopyCount()) {
        Log::Info(GrowthText());
    } else if (_usageData->_minFreeCount < 1) {
        Log::Info(_pLogTag() + "- Has Used ALL Allocations, Consider Raising");
    } else {
        Log::Info(fmt::format("{}- Has NOT Used Some Allocations: {}", _pLogTag(), _usageData->_minFreeCount));
    }
}
