#include "cafe/areas/AreaLook.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(AreaLook)

void AreaLook::OnEnable() {
    for (const Ref<SceneObject>& model : _models) {
        if (model) model->SetActive(true);
    }
}
