#pragma once

#include "platform/object/Component.h"

class Canvas;

/// Has a canvas seen, and pressed, through the main camera, as all canvases are that stand in the world.
class WorldSpaceUI final : public Component {
public:
    void OnCreate() override;

private:
    Ref<Canvas> _canvas;

    FIELDS(Component, _canvas)
};
