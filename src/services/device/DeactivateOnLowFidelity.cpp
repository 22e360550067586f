#include "services/device/DeactivateOnLowFidelity.h"

#include "platform/object/Registration.h"

REGISTER(DeactivateOnLowFidelity)

void DeactivateOnLowFidelity::OnLowFidelity() {
    if (_components.empty()) Object().SetActive(false);
    for (const Ref<Component>& component : _components) {
        if (component) component->SetEnabled(false);
    }
}
