#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "platform/base/Maths.h"
#include "tests/support/GameRun.h"
#include "tests/support/TestDevice.h"
#include "tutorial/FtueModuleBase.h"

/// Plays the lessons from an empty save. Between them it closes what is open, and builds the café up until the next one
/// is due. Every tap that a lesson asks for must be in the window, and reach something that answers.
class NewPlayer {
public:
    using Lesson = FtueModuleBase::EModuleType;
    static constexpr Vec2 PHONE{540, 1170}, TABLET{768, 1024}, LANDSCAPE{1280, 720};
    /// In the order in which they are registered.
    static const std::vector<Lesson> LESSONS;

    /// One lesson may be switched off, as the remote configuration does it, and switches of its "GameData" on.
    explicit NewPlayer(Vec2 window = PHONE, Lesson switchedOff = Lesson::INVALID,
                       std::vector<std::string> switches = {});

    /// False when that takes longer than any player would wait.
    bool PlayUntil(const std::function<bool()>& isDone);
    bool PlayThrough(Lesson lesson);
    bool PlayAllLessons();
    /// No lesson runs, no button is locked, nothing is free.
    void ExpectNothingLeftOver();
    /// For the message of a failure.
    std::string Situation() const;

    // What may happen at any step.
    void Quit();
    void BeKilled();
    void LeaveForMap();
    /// For an hour, which does not count as game time.
    void BeAway();
    /// Presses the back key, and taps all over the window but on the target and the map's button.
    void TapEverywhereElse();

    /// Called before each tap that a lesson asks for, with the number of taps that it has had.
    std::function<void(Lesson, int taps)> beforeTap;
    /// Waits until it has earned what it buys. Otherwise that comes for nothing.
    bool paysItsWay = false;
    bool isBroke = false;
    /// Taps at random and presses the back key while a lesson asks for nothing.
    bool isImpatient = false;

    TestDevice device;
    std::unique_ptr<GameRun> game;
    std::map<Lesson, int> taps;
    /// Of game time, since the first start.
    double Seconds() const;

private:
    void Start();
    void Step();
    void FollowLesson();
    void Fidget();
    void TapUnlessOnMapButton(Vec2 point);
    static void ExpectReachable(Vec2 point);
    bool CloseTopOverlay();
    void BuildUp();
    bool TryPay(double price) const;

    Vec2 _window;
    Lesson _switchedOff;
    std::vector<std::string> _switches;
    DateTime _startedAt = device.now;
};
