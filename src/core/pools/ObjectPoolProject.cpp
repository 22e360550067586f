/*
 * Lends and takes back objects by enum value: the static calls go through LookUpPoolForUse to the
 * current instance and its child of that name. Start-up copies the templates in as children, then
 * readies one pool per update, with _currentPoolInit carrying the progress between updates.
 */
#include "core/pools/ObjectPoolProject.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

REGISTER(ObjectPoolProject)

Ref<PrefabPool> ObjectPoolProject::FindPool(ePooledObjects pool) const {
    const Ref<SceneObject> child = Object().Find(TableOf<ePooledObjects>().Text(static_cast<int>(pool)));
    return child ? child->Get<PrefabPool>() : Ref<PrefabPool>();
}

Ref<PrefabPool> ObjectPoolProject::LookUpPoolForUse(ePooledObjects pool, std::string_view operation) {
    const Ref<ObjectPoolProject> instance = _pInstance();
    const Ref<PrefabPool> found = instance ? instance->FindPool(pool) : Ref<PrefabPool>();
    // A missing instance and a missing child end alike: one log line and an empty reference, for
    // which each caller has its own fallback.
    if (!found)
        Log::Info(fmt::format("{}{}, pool requested not found: {}", DEBUG_LOG_PREFIX, operation, EnumText(pool)));
    return found;
}

Ref<SceneObject> ObjectPoolProject::GetObjectFromPool(ePooledObjects pool) {
    const Ref<PrefabPool> found = LookUpPoolForUse(pool, "GetObjectFromPool");
    return found ? found->Instantiate() : Ref<SceneObject>();
}

void ObjectPoolProject::ReturnObjectToPool(ePooledObjects pool, Ref<SceneObject> object) {
    if (!object) return;
    if (const Ref<PrefabPool> found = LookUpPoolForUse(pool, "ReturnObjectToPool")) {
        found->Destroy(*object);
    } else {
        SceneObject::Destroy(*object);
    }
}

int ObjectPoolProject::GetActiveObjectCount(ePooledObjects pool) {
    const Ref<PrefabPool> found = LookUpPoolForUse(pool, "GetActiveObjectCount");
    return found ? found->_pActiveCount() : 0;
}

void ObjectPoolProject::OnStartInitialising() {
    _initialisationState = InitialisationState::INITIALISING;
    // The flag keeps a second start from adding the same children again.
    if (_poolObjectsPopulated) return;
    for (const Ref<SceneObject>& pool : _poolObject) {
        if (pool) SceneObject::Copy(*pool).SetParent(&Object());
    }
    _poolObjectsPopulated = true;
}

InitialisationState ObjectPoolProject::OnUpdateInitialising() {
    // Tested before the work, so n pools take n + 1 updates: the extra one marks the end.
    if (_currentPoolInit >= ePooledObjects::NUM_POOLS) {
        _initialisationState = InitialisationState::FINISHED;
        _poolChildrenPopulated = true;
    } else {
        // A value without a pool is passed over but still uses up its update.
        if (const Ref<PrefabPool> pool = FindPool(_currentPoolInit)) pool->SafeInitialize();
        _currentPoolInit = static_cast<ePooledObjects>(static_cast<int>(_currentPoolInit) + 1);
    }
    return _initialisationState;
}
