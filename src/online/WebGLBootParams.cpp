#include "online/WebGLBootParams.h"

#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"

REGISTER(WebGLBootParams)

void WebGLBootParams::OnCreate() {
    InitialisationObject::OnCreate();
    ObjectRegistry::KeepForever(Object());
}
