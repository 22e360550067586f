/*
 * Sets the app to hurried for as long as the loading screen shows, takes that back on exit, and
 * turns the spinner at every update.
 */
#include "screens/loading/ScreenLoading.h"

#include "platform/frame/App.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(ScreenLoading)

void ScreenLoading::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    App::SetHurried(true);
}

void ScreenLoading::OnExitScreen() {
    App::SetHurried(false);
    ScreenBaseProject::OnExitScreen();
}

void ScreenLoading::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    TurnSpinner(_spinner);
}
