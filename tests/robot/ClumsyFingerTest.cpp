#include <fmt/format.h>
#include <gtest/gtest.h>

#include <string>

#include "cafe/CafeController.h"
#include "cafe/areas/AdGuy.h"
#include "cafe/bubbles/WorldBubble.h"
#include "economy/currency/CurrencyController.h"
#include "platform/base/Random.h"
#include "platform/input/Input.h"
#include "platform/input/Pointers.h"
#include "platform/input/Screen.h"
#include "platform/ui/Button.h"
#include "tests/robot/Robot.h"
#include "tests/support/GameRun.h"

namespace {
constexpr double FRAME = 1 / 30.0;
/// Of one tap, in frames.
constexpr int LONGEST_PRESS = 12, QUICK_PRESS = 2, REST = 20, SHORTEST_GAP = 3, LONGEST_GAP = 10;
/// In pixels of a window that is 540 wide.
constexpr float TREMBLING = 6;

/// Guests are hurried and called with every tap, and every tap on an arrow is a step.
bool DoesEveryTapCount(Vec2 point) {
    const Ref<SceneObject> hit = Pointers::HitTest(point).object;
    if (!hit || hit->GetAbove<WorldBubble>() || hit->GetAbove<AdGuy>()) return true;
    const Ref<Button> button = hit->GetAbove<Button>();
    return button && (button->Name() == "Left" || button->Name() == "Right");
}

/// Presses for 0.1 to 0.4 s. A clumsy one also trembles, and taps twice where once is enough. Both come down and let go
/// at the same moments, since the game goes on meanwhile.
class Finger {
public:
    Finger(GameRun& game, bool isClumsy) : _game(game), _isClumsy(isClumsy) {
        game.finger = [this](Vec2 point) { Tap(point); };
    }

private:
    void Tap(Vec2 point) {
        const bool isOnce = DoesEveryTapCount(point);
        const int press = QUICK_PRESS + _dice.Below(LONGEST_PRESS - QUICK_PRESS + 1);
        const int gap = SHORTEST_GAP + _dice.Below(LONGEST_GAP - SHORTEST_GAP + 1);
        Press(point, press);
        if (!_isClumsy || isOnce) return Wait(REST);
        Wait(gap);
        Press(point, QUICK_PRESS);
        Wait(REST - gap - QUICK_PRESS - 1);
    }
    void Press(Vec2 point, int frames) {
        Feed(DisplayEvent::Kind::POINTER_DOWN, point);
        for (int frame = 1; frame < frames; ++frame) Feed(DisplayEvent::Kind::POINTER_MOVE, point);
        Feed(DisplayEvent::Kind::POINTER_UP, point);
    }
    void Feed(DisplayEvent::Kind kind, Vec2 point) {
        // Beside the point may lie something else, and that would be another tap.
        const bool trembles = _isClumsy && kind != DisplayEvent::Kind::POINTER_DOWN;
        const Vec2 off = trembles ? Vec2(_tremor.Fraction() - 0.5, _tremor.Fraction() - 0.5) * TREMBLING : Vec2(0);
        Input::Feed({.kind = kind, .position = {point.x + off.x, Screen::Size().y - point.y - off.y}});
        _game.app.Frame(FRAME);
    }
    void Wait(int frames) {
        for (; frames > 0; --frames) _game.app.Frame(FRAME);
    }

    GameRun& _game;
    bool _isClumsy;
    /// The same throws for both fingers.
    RandomGenerator _dice{1};
    RandomGenerator _tremor{2};
};

std::string PurseAfterTenMinutes(bool isClumsy) {
    TestDevice device;
    device.isNewPlayer = true;
    GameRun game(device);
    const Finger finger(game, isClumsy);
    Robot robot(game, {.taps = RobotHand::Manner::EXACT});
    EXPECT_TRUE(robot.Play(600)) << robot.Trouble();
    CurrencyController& purse = *CurrencyController::_pInstance();
    return fmt::format("{} money, {} gold, {} tables", purse._pMoney(), purse._pGold(),
                       CafeController::NumOfTablesPurchased());
}
}  // namespace

TEST(ClumsyFingerTest, TenMinutesOfShakyAndDoublePressesEndWithTheSamePurseAsPerfectOnes) {
    EXPECT_EQ(PurseAfterTenMinutes(/*isClumsy=*/true), PurseAfterTenMinutes(/*isClumsy=*/false));
}
