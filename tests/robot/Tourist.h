#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "gamedata/GameDefines.h"
#include "tests/robot/RobotHand.h"

class GameRun;
class SceneObject;

/// Gets from screen to screen by touches. Where a touch does not land, it stays where it is.
class Tourist {
public:
    explicit Tourist(GameRun& run) : game(run), _hand(run) {}

    /// By their paths below the main canvas, one after the other.
    void Tap(std::initializer_list<std::string> paths);
    /// Scrolls the list that it is in until it can be pressed.
    void TapInList(std::string_view path);
    /// The finger stays down until the next return to the café.
    void Hold(std::string_view path);
    /// Drags the café or the globe until the object can be tapped.
    void TapInWorld(SceneObject& object);
    /// Of tables, the first that is bought.
    void TapArea(GameDefines::EAreaType type);
    void TapMarker(GameDefines::ECafe cafe);
    void Wait(double seconds);

    /// Does what the lessons ask until that screen is on top.
    void FollowLessonsTo(std::string_view screen);
    /// Takes what is given and closes the rest, until only the café and its layers show.
    void ReturnToCafe();

    std::string TopScreen() const;
    /// On top, under nothing but the lessons' hand, as a layer of the café, or as a cover while it loads.
    bool IsLookingAt(const std::string& screen) const;

    GameRun& game;

private:
    RobotHand _hand;
    bool _isHolding = false;
};
