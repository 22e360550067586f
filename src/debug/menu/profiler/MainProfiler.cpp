/*
 * Makes the shared profiler on first demand, and asks on every call for its object to be kept.
 */
#include "debug/menu/profiler/MainProfiler.h"

#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"

namespace TovixEngine {

REGISTER(MainProfiler)

Ref<MainProfiler> MainProfiler::_pInstance() {
    EnsureInstance(*_instance);
    ObjectRegistry::KeepForever((*_instance)->Object());
    return _instance;
}

}  // namespace TovixEngine
