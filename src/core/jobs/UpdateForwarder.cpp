/*
 * Marks its object to be kept when created, then calls the stored function on each update, if one
 * is set.
 */
#include "core/jobs/UpdateForwarder.h"

#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"

REGISTER(UpdateForwarder)

void UpdateForwarder::OnCreate() {
    Component::OnCreate();
    ObjectRegistry::KeepForever(Object());
}

void UpdateForwarder::OnUpdate() {
    Component::OnUpdate();
    if (!OnUpdateFunction) return;
    const auto function = OnUpdateFunction;  // it may replace itself
    function();
}
