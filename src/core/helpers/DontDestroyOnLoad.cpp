/*
 * Hands its object to the registry for permanent keeping when it is created.
 */
#include "core/helpers/DontDestroyOnLoad.h"

#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"

REGISTER(DontDestroyOnLoad)

void DontDestroyOnLoad::OnCreate() {
    Component::OnCreate();
    ObjectRegistry::KeepForever(Object());
}
