#include "core/helpers/DontDestroyOnLoad.h"

#include "platform/object/Registration.h"
#include "platform/object/World.h"

REGISTER(DontDestroyOnLoad)

void DontDestroyOnLoad::OnCreate() {
    Component::OnCreate();
    World::KeepForever(Object());
}
