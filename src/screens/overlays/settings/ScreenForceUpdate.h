#pragma once

#include "screens/ScreenBaseProject.h"

/// Tells the player that this version of the game is too old to start. Closing it ends the game.
class ScreenForceUpdate final : public ScreenBaseProject {
public:
    void OnClickCloseBtn();

    void OnCreate() override;

private:
    FIELDS(ScreenBaseProject)
    HANDLERS(OnClickCloseBtn)
};
