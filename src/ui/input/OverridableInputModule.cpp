#include "ui/input/OverridableInputModule.h"

#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "ui/input/OverridableInput.h"

namespace TovixEngine {

REGISTER(OverridableInputModule)

void OverridableInputModule::OnCreate() {
    Component::OnCreate();
    Pointers::UseSource(Object().Add<OverridableInput>());
}

}  // namespace TovixEngine
