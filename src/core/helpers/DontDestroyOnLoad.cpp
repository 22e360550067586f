#include "core/helpers/DontDestroyOnLoad.h"

#include "platform/object/Registration.h"
#include "platform/object/ObjectRegistry.h"

REGISTER(DontDestroyOnLoad)

void DontDestroyOnLoad::OnCreate() {
    Component::OnCreate();
    ObjectRegistry::KeepForever(Object());
}
