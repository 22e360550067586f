#pragma once

#include <cstddef>

#include "platform/base/Maths.h"
#include "platform/object/Component.h"

/// Keys for those who film the game: they steer the camera, hide the screens, and fill and dress the café.
class MarketingCheats final : public Component {
public:
    enum class EKeyCommand {
        CAMERA_ROTATE_LEFT,
        CAMERA_ROTATE_RIGHT,
        CAMERA_ZOOM_IN,
        CAMERA_ZOOM_OUT,
        SAVE_CAMERA_POSITION,
        RESTORE_CAMERA_POSITION,
        TOGGLE_ANTIASING,
        TOGGLE_UI,
        INFINITE_MONEY,
        FREEZE_GAMEPLAY,
        UNLOCK_ALL_INVENTORY,
        UPGRADE_ALL_AREAS,
        ADD_EXTRA_STAFF,
        CYCLE_RESOLUTIONS,
        SPAWN_TABLE,
        SPAWN_CHAIR,
        CYCLE_ASSIGN_TABLE,
        CYCLE_ASSIGN_WALLPAPER,
        CYCLE_ASSIGN_FLOOR,
        CYCLE_ASSIGN_CARPET,
        QUIT_FTUE
    };

    /// Nothing happens while what the command works on is not there.
    void DoCommand(EKeyCommand command);

    void OnCreate() override;
    void OnUpdate() override;

private:
    /// Degrees a second.
    static constexpr float CAMERA_ROTATE_SPEED = 20;
    static constexpr float CAMERA_ZOOM_SPEED = 10;

    void DoCameraCommand(EKeyCommand command);
    void CycleResolutions();

    Vec3 _cameraSavedPosition{0};
    Vec2 _defaultScreenResolution{0};
    /// 0 is the default; the listed sizes follow.
    std::size_t _screenResolutionIndex = 0;

    FIELDS(Component)
};
