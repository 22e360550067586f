#include "cafe/ObjectPoolCleanup.h"

#include "cafe/CafeController.h"
#include "core/pools/ObjectPoolProject.h"
#include "platform/object/Registration.h"

REGISTER(ObjectPoolCleanup)

void ObjectPoolCleanup::OnEnable() {
    Component::OnEnable();
    CafeController::_OnExitCafe->Add<&ObjectPoolCleanup::OnExitCafe>(*this);
}

void ObjectPoolCleanup::OnDisable() {
    CafeController::_OnExitCafe->Remove<&ObjectPoolCleanup::OnExitCafe>(*this);
    Component::OnDisable();
}

void ObjectPoolCleanup::OnExitCafe(GameDefines::ECafe) { ObjectPoolProject::ReturnObjectToPool(_poolType, Object()); }
