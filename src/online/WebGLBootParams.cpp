#include "online/WebGLBootParams.h"

#include "platform/object/Registration.h"
#include "platform/object/World.h"

REGISTER(WebGLBootParams)

void WebGLBootParams::OnCreate() {
    InitialisationObject::OnCreate();
    World::KeepForever(Object());
}
