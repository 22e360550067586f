#pragma once

#include <string>

#include "platform/object/Component.h"

/// Opens and draws the debug menu, which the game itself never does.
class DebugMenuViewer final : public Component {
public:
    void OnStart() override;
    void OnUpdate() override;
    void OnGui() override;

private:
    Routine StartGameAndOpen();

    /// The menu opens when the game has gone on from this scene, so that the services have their pages by then.
    std::string _firstScene;

    FIELDS(Component, _firstScene)
};
