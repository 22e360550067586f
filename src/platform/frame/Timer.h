#pragma once

#include <memory>

#include "platform/object/Callback.h"

/// A call that comes again and again, in game time:
///
///     Timer::Every(0.75, Callback<>::To<&Street::SpawnPasserBy>(*this));
///
/// It ends with the owner of the call and, unlike a routine, goes on while that is switched off. Calls come after the
/// frame's routines, never inside Every, and at most one a frame. A Timer is only a handle, to be kept or not.
class Timer {
public:
    struct State;

    Timer() = default;
    static Timer Every(double seconds, Callback<> call, double secondsToFirst = 0);

    bool IsRunning() const;
    void Stop();

private:
    std::weak_ptr<State> _state;
};
