/*
 * Turns keys into commands that stage the café for filming: money, unlocks, furniture, screen size
 * and camera. OnUpdate looks the keys up in two tables and passes each command to DoCommand, which
 * hands those it does not know to DoCameraCommand. Commands for the café, the currency and the
 * camera do nothing while their controller is absent.
 */
#include "debug/cheats/MarketingCheats.h"

#include <array>
#include <limits>

#include "cafe/CafeController.h"
#include "core/singletons/Facades.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/camera/CameraController.h"
#include "platform/frame/Clock.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/world/WorldView.h"
#include "screens/ScreenBaseProject.h"
#include "tutorial/FtueController.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(MarketingCheats)

namespace {
using EKeyCommand = MarketingCheats::EKeyCommand;

struct KeyMapping {
    const char* key;
    EKeyCommand command;
};
// These repeat in every frame while the key is down; those in KEY_MAPPING_PRESS run once for each
// press.
constexpr KeyMapping KEY_MAPPING_HOLD[] = {
    {"Up", EKeyCommand::CAMERA_ZOOM_IN},
    {"Down", EKeyCommand::CAMERA_ZOOM_OUT},
    {"Right", EKeyCommand::CAMERA_ROTATE_RIGHT},
    {"Left", EKeyCommand::CAMERA_ROTATE_LEFT},
};
// A new command needs a case in DoCommand or DoCameraCommand as well, otherwise its key is
// silently ignored.
constexpr KeyMapping KEY_MAPPING_PRESS[] = {
    {"B", EKeyCommand::CYCLE_ASSIGN_FLOOR},
    {"E", EKeyCommand::TOGGLE_ANTIASING},
    {"F", EKeyCommand::FREEZE_GAMEPLAY},
    {"G", EKeyCommand::CYCLE_ASSIGN_CARPET},
    {"I", EKeyCommand::INFINITE_MONEY},
    {"J", EKeyCommand::CYCLE_ASSIGN_WALLPAPER},
    {"L", EKeyCommand::CYCLE_RESOLUTIONS},
    {"M", EKeyCommand::SPAWN_TABLE},
    {"N", EKeyCommand::SPAWN_CHAIR},
    {"O", EKeyCommand::CYCLE_ASSIGN_TABLE},
    {"P", EKeyCommand::ADD_EXTRA_STAFF},
    {"Q", EKeyCommand::QUIT_FTUE},
    {"R", EKeyCommand::RESTORE_CAMERA_POSITION},
    {"S", EKeyCommand::SAVE_CAMERA_POSITION},
    {"U", EKeyCommand::TOGGLE_UI},
    {"V", EKeyCommand::UPGRADE_ALL_AREAS},
    {"Y", EKeyCommand::UNLOCK_ALL_INVENTORY},
};
constexpr std::array SCREEN_RESOLUTIONS{Vec2(1125, 2436), Vec2(2048, 2732)};
constexpr int FILMING_SAMPLES = 8;

void ToggleAntiAliasing() {
    WorldRenderer::Quality quality = WorldView::Quality();
    // Any sample count other than 0 goes to 0, and 0 goes to 8. A scene that began with 4
    // therefore goes to 0 and then to 8, not back to 4.
    quality.samples = quality.samples == 0 ? FILMING_SAMPLES : 0;
    WorldView::SetQuality(quality);
}

void ToggleScreens() {
    if (const Ref<ScreenFacade> facade = Facades<ScreenFacade>::Instance())
        facade->Object().SetActive(!facade->Object().IsActive());
}

void FillTill() {
    if (!CurrencyController::_pExists()) return;
    // The amount is the largest finite double, not a real infinity.
    CurrencyController::_pInstance()->AddMoney(std::numeric_limits<double>::max(),
                                               GameDefines::EAddCurrencyReason::FREE_MONEY);
}

void InOpenCafe(void (CafeController::*action)()) {
    // Takes a member function, so one check for an open café serves all these commands.
    if (CafeController::_pExists()) (*CafeController::_pInstance().*action)();
}

void LeaveTutorial() {
    if (!CafeController::_pExists()) return;  // the globe's own screen is an overlay, too
    FtueController::QuitFtue();
    ScreenBaseProject::CloseAllOverlayScreens();
    CafeController::ExitCafe();
}
}  // namespace

void MarketingCheats::OnCreate() {
    Component::OnCreate();
    // Remembered before any cycling, because CycleResolutions returns to this size.
    _defaultScreenResolution = Screen::Size();
}

void MarketingCheats::OnUpdate() {
    Component::OnUpdate();
    // A name that is being typed is no command.
    if (Input::IsTextWanted()) return;
    for (const auto& [key, command] : KEY_MAPPING_PRESS) {
        if (Input::HasKeyGoneDown(key)) DoCommand(command);
    }
    // Several keys can act in one frame: with Left and Right both held, the two turns cancel each
    // other out.
    for (const auto& [key, command] : KEY_MAPPING_HOLD) {
        if (Input::IsKeyHeld(key)) DoCommand(command);
    }
}

void MarketingCheats::DoCommand(EKeyCommand command) {
    switch (command) {
        case EKeyCommand::TOGGLE_ANTIASING:
            return ToggleAntiAliasing();
        case EKeyCommand::TOGGLE_UI:
            return ToggleScreens();
        case EKeyCommand::INFINITE_MONEY:
            return FillTill();
        case EKeyCommand::FREEZE_GAMEPLAY:
            // Leaves a freeze at scale 1, whatever the scale was before: 2 becomes 0 and then 1.
            return Clock::SetScale(Clock::Scale() == 0 ? 1 : 0);
        case EKeyCommand::UNLOCK_ALL_INVENTORY:
            return InventoryController::UnlockAll();
        case EKeyCommand::UPGRADE_ALL_AREAS:
            return InOpenCafe(&CafeController::BoostAllAreasToNextMegaUpgrade);
        case EKeyCommand::ADD_EXTRA_STAFF:
            return InOpenCafe(&CafeController::AddAllExtraStaff);
        case EKeyCommand::CYCLE_RESOLUTIONS:
            return CycleResolutions();
        case EKeyCommand::SPAWN_TABLE:
            return InOpenCafe(&CafeController::UnlockNextTable);
        case EKeyCommand::SPAWN_CHAIR:
            return InOpenCafe(&CafeController::UnlockChairs);
        case EKeyCommand::CYCLE_ASSIGN_TABLE:
            return InOpenCafe(&CafeController::AssignTables);
        case EKeyCommand::CYCLE_ASSIGN_WALLPAPER:
            return InOpenCafe(&CafeController::CycleWallPaper);
        case EKeyCommand::CYCLE_ASSIGN_FLOOR:
            return InOpenCafe(&CafeController::CycleFloor);
        case EKeyCommand::CYCLE_ASSIGN_CARPET:
            return InOpenCafe(&CafeController::CycleCarpet);
        case EKeyCommand::QUIT_FTUE:
            return LeaveTutorial();
        default:
            return DoCameraCommand(command);
    }
}

void MarketingCheats::DoCameraCommand(EKeyCommand command) {
    const Ref<CameraController> camera = CameraController::_pInstance();
    if (!camera) return;
    SceneObject& rig = *camera->_pCameraRig();
    // Unscaled, so that the camera still moves round a frozen café.
    const float turn = CAMERA_ROTATE_SPEED * Clock::UnscaledDelta(), zoom = CAMERA_ZOOM_SPEED * Clock::UnscaledDelta();
    switch (command) {
        case EKeyCommand::CAMERA_ROTATE_LEFT:
            return rig.SetLocalRotation(rig.LocalRotation() * FromEuler(UP * turn));
        case EKeyCommand::CAMERA_ROTATE_RIGHT:
            return rig.SetLocalRotation(rig.LocalRotation() * FromEuler(UP * -turn));
        case EKeyCommand::CAMERA_ZOOM_IN:
            // The argument is this frame's step with a sign, negative to zoom in, and it grows
            // with the frame's length so that the speed does not depend on the frame rate.
            return camera->SetCameraFieldOfView(-zoom);
        case EKeyCommand::CAMERA_ZOOM_OUT:
            return camera->SetCameraFieldOfView(zoom);
        case EKeyCommand::SAVE_CAMERA_POSITION:
            // Keeps the position only; the rotation and the field of view are not saved.
            _cameraSavedPosition = rig.Position();
            return;
        case EKeyCommand::RESTORE_CAMERA_POSITION:
            return rig.SetPosition(_cameraSavedPosition);
        default:
            return;
    }
}

void MarketingCheats::CycleResolutions() {
    // One more state than there are listed sizes, since 0 stands for the default. With two sizes
    // the index runs 0, 1, 2, 0: 1 picks 1125 by 2436, 2 picks 2048 by 2732, and then the original
    // size returns.
    _screenResolutionIndex = (_screenResolutionIndex + 1) % (SCREEN_RESOLUTIONS.size() + 1);
    Screen::RequestSize(_screenResolutionIndex == 0 ? _defaultScreenResolution
                                                    : SCREEN_RESOLUTIONS[_screenResolutionIndex - 1]);
}
