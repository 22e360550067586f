/*
 * Moves the listed assets out of the instance and ties the cached list to its lifetime.
 */
#include "core/singletons/TovixScriptableObjectReference.h"

#include <utility>

#include "platform/object/Registration.h"

REGISTER(TovixScriptableObjectReference)

std::vector<Ref<DataAsset>> TovixScriptableObjectReference::GetAllScriptableObjects() {
    const Ref<TovixScriptableObjectReference> instance = _pInstance();
    return instance ? std::exchange(instance->_scriptableObjects, {}) : std::vector<Ref<DataAsset>>();
}

void TovixScriptableObjectReference::OnDestroy() {
    TovixMonoSingleton::OnDestroy();
    // Unset differs from empty: the next GetScriptableObject asks for the list again.
    _scriptableObjectsArray->reset();
}
