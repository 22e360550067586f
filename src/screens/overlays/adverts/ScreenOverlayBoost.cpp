#include "screens/overlays/adverts/ScreenOverlayBoost.h"

#include "platform/object/Registration.h"

REGISTER(ScreenOverlayBoost)

void ScreenOverlayBoost::OnCreate() {
    ScreenBaseProject::OnCreate();
    if (!_pInstance()) _instance = this;
    // TODO: the screen itself.
}
