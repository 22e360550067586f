#pragma once

#include <string>

#include "core/singletons/WithInstance.h"

/// Opens and draws the debug menu, which the game itself never does.
class DebugMenuViewer final : public WithInstance<DebugMenuViewer> {
public:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnGui() override;

private:
    Routine StartGameAndOpen();

    /// The menu opens when the game has gone on from this scene, so that the services have their pages by then.
    std::string _firstScene;

    FIELDS(Component, _firstScene)
};
