#pragma once

#include "platform/input/TouchScript.h"

class App;
class Stage;
struct Options;

/// Turns the time that passes into frames of the game and pictures on the stage.
class GameLoop {
public:
    GameLoop(App& app, Stage& stage, Options& options) : _app(app), _stage(stage), _options(options) {}

    /// Until the game quits, a signal asks it to, or the options' time is over. False when the touches could not
    /// be recorded.
    bool Run();
    /// One round, after so many real seconds.
    void Step(double passed);

    /// From now on the signals that end a program are a quit like any other.
    static void CatchSignals();

private:
    bool HasSlept(double passed) const;
    /// Nobody told of the sleep beforehand, so the game hears of the pause with the clock as it stood then.
    void PauseAsOf(double secondsAgo);
    /// Whether the time since the last round is not to be made up for.
    bool NoticeStall(double passed);
    void RunFrames(double passed);
    bool IsPictureDue() const;
    double ShortestRound() const;

    App& _app;
    Stage& _stage;
    Options& _options;
    TouchScript _record;
    double _time = 0;
    double _secondsSincePicture = 0;
    /// The same, but for the round that drew it.
    double _secondsWithoutDrawing = 0;
    bool _wasDrawn = false;
    double _slowSpellLeft = 0;
};
