#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "gamedata/GameDefines.h"
#include "platform/base/Log.h"
#include "platform/base/Maths.h"
#include "platform/frame/App.h"
#include "tests/support/TestDevice.h"

class UiRect;

/// One run of the whole game from its first scene, without a display. An error line fails the test. The lessons
/// are done, unless the device is that of a new player.
class GameRun {
public:
    /// The function sets what the command line would, before the first scene is loaded.
    explicit GameRun(TestDevice& device, Vec2 screenSize = {540, 960}, const std::function<void()>& setOptions = {});
    ~GameRun();

    /// For the options of a run that begins in this café. It is the player's then, and in season.
    static std::function<void()> StartingIn(GameDefines::ECafe cafe);

    /// Until the player can do something.
    void GoToCafe();
    /// The screens that show, from the lowest: "ScreenCafeRoot.ScreenOverlaySettings".
    std::string Location() const;

    /// By its path below the main canvas.
    static UiRect& Find(std::string_view path);
    static std::string TextAt(std::string_view path);

    /// A finger goes down and up, a frame each. Pixels from the lower left corner.
    void TapAt(Vec2 point);
    /// Does each tap in place of that quick and steady finger.
    std::function<void(Vec2 point)> finger;
    /// A finger on the element, this share of the way across it; then time for whatever it sets in motion.
    void Tap(std::string_view path, float across = 0.5f);
    void PressBack();

    /// In the background for so long.
    void StayAway(double seconds);
    /// For tests of what goes wrong: error lines are then the test's to look at.
    void AllowErrors() { _allowsErrors = true; }

    TestDevice& device;
    LogCapture log;
    App app;

private:
    DateTime Now();

    double _realTimeCounted = 0;
    bool _allowsErrors = false;
};
