/*
 * Copies the template for each request, or answers an empty reference when no template is set.
 */
#include "core/pools/BasicPrefabInstantiator.h"

#include "platform/object/Registration.h"

namespace TovixEngine {

REGISTER(BasicPrefabInstantiator)

Ref<SceneObject> BasicPrefabInstantiator::CreateInstance() {
    return _prefab ? Ref<SceneObject>(SceneObject::Copy(*_prefab)) : Ref<SceneObject>();
}

}  // namespace TovixEngine
