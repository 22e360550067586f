#include "screens/overlays/adverts/ScreenOverlayApologeticFreeGold.h"

#include "platform/object/Registration.h"

REGISTER(ScreenOverlayApologeticFreeGold)

void ScreenOverlayApologeticFreeGold::OnCreate() {
    ScreenBaseProject::OnCreate();
    if (!_pInstance()) _instance = this;
    // TODO: the screen itself.
}
