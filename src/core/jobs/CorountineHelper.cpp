#include "core/jobs/CorountineHelper.h"

#include "platform/object/Registration.h"

REGISTER(CorountineHelper)

void CorountineHelper::OnCreate() {
    Component::OnCreate();
    if (!_pExists()) _instance = Ref<CorountineHelper>(this);
}

void CorountineHelper::OnDestroy() {
    if (_pInstance() == Ref<CorountineHelper>(this)) _instance = Ref<CorountineHelper>();
    Component::OnDestroy();
}

Routine CorountineHelper::BeginCoroutine(Routine routine) {
    routine.Stop();
    return StartRoutine(std::move(routine));
}
