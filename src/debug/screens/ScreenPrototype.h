#pragma once

#include "screens/ScreenBaseProject.h"

/// A title card for a prototype: after a few seconds, or sooner at a touch or a key, the scene "Game" is loaded.
class ScreenPrototype final : public ScreenBaseProject {
public:
    void OnUpdate() override;

protected:
    void OnShowScreen() override;

private:
    static constexpr float TIME_TO_SHOW_MIN = 1, TIME_TO_SHOW_MAX = 4;

    float _showTimer = 0;
    /// From being shown until the load is asked for.
    bool _isWaiting = false;

    FIELDS(ScreenBaseProject)
};
