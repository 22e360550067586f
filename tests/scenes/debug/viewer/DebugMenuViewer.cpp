#include "DebugMenuViewer.h"

#include "debug/cheats/DebugMenu.h"
#include "debug/cheats/ScreenFacadeToggle.h"
#include "debug/menu/TovixDebugMenuManager.h"
#include "platform/frame/Routine.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/Gui.h"

REGISTER(DebugMenuViewer)

void DebugMenuViewer::OnCreate() {
    WithInstance::OnCreate();
    if (IsInstance()) return;
    // The menu has loaded its own scene. The tools are there already, and so are the game's services, which stay for
    // the whole run: the game goes on from where they leave it.
    SceneObject::Destroy(Object());
    Scenes::LoadInBackground("FrontEnd");
}

void DebugMenuViewer::OnStart() {
    Component::OnStart();
    ObjectRegistry::KeepForever(Object());
    StartRoutine(StartGameAndOpen());
}

Routine DebugMenuViewer::StartGameAndOpen() {
    const auto loading = Scenes::LoadInBackground(_firstScene);
    while (!loading->IsDone() || Scenes::Active() == _firstScene) co_await NextFrame();
    if (Object().Get<DebugMenu>()) DebugMenu::AddDebugMenu();
    // The game's start-up jobs are listed in its own scene, which knows nothing of this one.
    if (const auto toggle = Object().Get<ScreenFacadeToggle>()) toggle->OnStartInitialising();
    TovixDebugMenuManager::_pInstance()->OnShow();
}

void DebugMenuViewer::OnUpdate() {
    Component::OnUpdate();
    const Ref<TovixDebugMenuManager> menu = TovixDebugMenuManager::_pInstance();
    menu->FollowScreenSize();
    const bool isWanted = menu->IsMenuLaunchInputHeld_Keyboard() || menu->IsMenuLaunchInputHeld_TouchScreen();
    if (isWanted && !menu->_pIsShowing()) menu->OnShow();
}

void DebugMenuViewer::OnGui() {
    Component::OnGui();
    const Ref<TovixDebugMenuManager> menu = TovixDebugMenuManager::_pInstance();
    const auto page = menu->TopMenu();
    if (!page) return;
    Gui::Box({0, 0, Screen::Size().x, Screen::Size().y}, {}, {.background = menu->Backdrop().WithAlpha(0.88f)});
    page->OnGUI();
}
