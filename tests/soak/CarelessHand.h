#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/base/Maths.h"
#include "platform/base/Random.h"
#include "platform/input/Input.h"

class GameRun;

/// A player without any care: taps everywhere, twice and with two fingers, presses the back key and minimises the
/// window in the middle of any movement. Points are pixels from the lower left corner.
class CarelessHand {
public:
    CarelessHand(GameRun& game, std::uint64_t seed) : _game(game), _dice(seed) {}

    /// One move, and up to half a second without one.
    void Fumble();
    /// One finger on each point, all in the same frame.
    void Touch(const std::vector<Vec2>& points);
    /// Two fingers, a second in the background, and two more taps.
    void Hammer(Vec2 point);

    /// Goes back to a café with nothing over it, as far as the game allows. False when it does not.
    bool CalmDown();
    /// Calms down, and tries the camera and the HUD's buttons. Answers what does not work; empty when all does.
    std::string FindDamage();
    /// The name of one that is seen over the café although it does not count as showing.
    static std::string StrayScreen();

private:
    Vec2 Anywhere();
    Vec2 Aim();
    void Move();
    void Fingers(DisplayEvent::Kind kind, const std::vector<Vec2>& points);
    void Back();
    void DragAndMinimise(Vec2 from, Vec2 to);
    void PressAnyButtonOnTop();
    bool IsCafeClear() const;
    bool DoesCameraFollow();

    GameRun& _game;
    RandomGenerator _dice;
};
