#pragma once

#include <initializer_list>
#include <string_view>

#include "platform/base/Maths.h"
#include "platform/object/Ref.h"

class Button;
class GameRun;
class SceneObject;

/// The robot's finger. It touches only what is in view and not covered, and says whether it did.
class RobotHand {
public:
    explicit RobotHand(GameRun& game) : _game(game) {}

    bool Press(Ref<Button> button);
    /// By its path below the main canvas.
    bool Press(std::string_view path);
    /// The first button below the object that has one of the names, tried in their order.
    bool PressAny(SceneObject& root, std::initializer_list<std::string_view> names);
    /// A part of the interface that takes presses without being a button.
    bool TapOn(SceneObject& element);
    /// Drags the café until the point is in the open.
    bool BringIntoView(Vec3 point);
    bool TapInCafe(Vec3 point);

private:
    /// Pixels from the lower left corner. The finger rests before it lifts, so nothing glides on.
    void Drag(Vec2 from, Vec2 to);

    GameRun& _game;
};
