#include "services/device/LowFidelityComponent.h"

#include "platform/object/Registration.h"
#include "services/device/FidelityFacade.h"

REGISTER(LowFidelityComponent)

void LowFidelityComponent::OnCreate() {
    Component::OnCreate();
    const Ref<FidelityFacade> fidelity = FidelityFacade::_pInstance();
    if (fidelity && fidelity->_pIsLowFidelity()) OnLowFidelity();
}
