#include "screens/hud/loading/ScreenLoading.h"

#include "platform/frame/App.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(ScreenLoading)

void ScreenLoading::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    App::SetFrameRateUncapped(true);
}

void ScreenLoading::OnExitScreen() {
    App::SetFrameRateUncapped(false);
    ScreenBaseProject::OnExitScreen();
}

void ScreenLoading::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    TurnSpinner(_spinner);
}
