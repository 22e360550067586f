#include "services/device/SwapSceneObjectOnLowFidelity.h"

#include "platform/object/Registration.h"

REGISTER(SwapSceneObjectOnLowFidelity)

void SwapSceneObjectOnLowFidelity::OnLowFidelity() {
    originalGO->SetActive(false);
    lowFiGO->SetActive(true);
}
