#pragma once

/// A running job timer, which a progress popup shows and the player's taps shorten.
class ITimedEvent {
public:
    virtual ~ITimedEvent() = default;

    /// The share of the job that is still to run: 1 at its start, 0 or less when it is done.
    virtual float _pEventTimeNormalised() const = 0;
    /// The same after the taps so far. It is never larger, and the shown time catches up with it.
    virtual float _pBoostedTimeNormalised() const = 0;
    /// One tap on the job's popup.
    virtual void BoostEventTime() = 0;
};
