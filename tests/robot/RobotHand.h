#pragma once

#include <functional>
#include <initializer_list>
#include <optional>
#include <string_view>

#include "platform/base/Maths.h"
#include "platform/object/Ref.h"

class Button;
class GameRun;
class SceneObject;

/// The robot's finger. It touches only what is in view and not covered, and says whether it did. After a touch it rests
/// for as long as a person needs to see what has happened.
class RobotHand {
public:
    enum class Manner {
        /// It taps briefly, and right on the spot.
        EXACT,
        /// It taps as people do: for longer or shorter, a little off the spot, and now and then twice.
        HUMAN,
    };

    explicit RobotHand(GameRun& game, Manner manner = Manner::EXACT) : _game(game), _manner(manner) {}

    // ---- the interface

    bool Press(Ref<Button> button);
    /// By its path below the main canvas.
    bool Press(std::string_view path);
    /// The first button below the object that has one of the names, tried in their order.
    bool PressAny(SceneObject& root, std::initializer_list<std::string_view> names);
    /// Keeps it down until the condition holds, or the button stops responding.
    bool Hold(Ref<Button> button, const std::function<bool()>& isEnough);
    /// One stroke over the list that the element is in, to bring it nearer to the middle.
    void ScrollTowards(SceneObject& element);

    // ---- the world

    /// Taps a spot of the object's hit box that no bubble, bar or other object covers.
    bool TapInWorld(SceneObject& object);
    /// One stroke over the café or the globe, to bring the point nearer to the middle.
    void DragTowards(Vec3 point);

    // ---- anywhere. Points are pixels from the lower left corner.

    void Tap(Vec2 point);
    void Rest();

private:
    static std::optional<Vec2> FreeSpotOn(Ref<Button> button);
    static std::optional<Vec2> FreeSpotOn(SceneObject& object);
    void TapLikeAPerson(Vec2 point);
    void Drag(Vec2 from, Vec2 to);

    GameRun& _game;
    const Manner _manner;
};
