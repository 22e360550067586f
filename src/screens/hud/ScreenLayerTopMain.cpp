#include "screens/hud/ScreenLayerTopMain.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(ScreenLayerTopMain)

void ScreenLayerTopMain::OnCreate() {
    ScreenBaseProject::OnCreate();
    if (!_pInstance()) _instance = this;
}
