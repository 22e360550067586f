#pragma once

#include "screens/ScreenBaseProject.h"

/// The base of the screens that cover everything while a scene is loaded. The work behind them does not wait for the
/// display.
class ScreenLoading : public ScreenBaseProject {
public:
    void OnUpdate() override;

protected:
    void OnShowScreen() override;
    void OnExitScreen() override;

private:
    Ref<SceneObject> _spinner;

    FIELDS(ScreenBaseProject, _spinner)
};
