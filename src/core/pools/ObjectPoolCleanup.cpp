/*
 * Listens for the exit event only between OnEnable and OnDisable, and answers it by handing its
 * own object to the pool named by _poolType.
 */
#include "core/pools/ObjectPoolCleanup.h"

#include "core/pools/ObjectPoolProject.h"
#include "platform/object/Registration.h"

REGISTER(ObjectPoolCleanup)

void ObjectPoolCleanup::OnEnable() {
    Component::OnEnable();
    _OnExitCafe->Add<&ObjectPoolCleanup::OnExitCafe>(*this);
}

void ObjectPoolCleanup::OnDisable() {
    _OnExitCafe->Remove<&ObjectPoolCleanup::OnExitCafe>(*this);
    Component::OnDisable();
}

void ObjectPoolCleanup::OnExitCafe() { ObjectPoolProject::ReturnObjectToPool(_poolType, Object()); }
