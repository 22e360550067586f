#pragma once

#include "platform/object/Ref.h"

class Popup;

/// The countdown behind a ring that the player taps to hurry it. What is shown catches up with what taps took off.
class TappableTimer {
public:
    void Start(float jobTime) { _jobTime = _eventTimer = _boostedEventTimer = jobTime; }
    /// Leaves the seconds that are left as they are, and changes their share.
    void SetJobTime(float jobTime) { _jobTime = jobTime; }

    /// The seconds of the job that pass by themselves in this frame. A lesson can leave them to the taps.
    void RunDown(float seconds);
    /// The rest of each frame. Answers whether the job is done; a job that was finished by a tap shows that at its
    /// popup.
    bool CatchUpWithTaps(const Ref<Popup>& popup);
    /// False when no café is there to take the tap.
    bool Tap();

    float _pEventTimeNormalised() const { return ShareOfJob(_eventTimer); }
    float _pBoostedTimeNormalised() const { return ShareOfJob(_boostedEventTimer); }

private:
    static constexpr float PROGRESS_TIMER_CATCH_UP_SPEED = 50;
    static constexpr float PLAY_FINAL_POP_EFFECT_THRESHOLD = 0.25f;

    float ShareOfJob(float seconds) const { return _jobTime > 0 ? seconds / _jobTime : 0; }

    /// The whole length of the job, in seconds.
    float _jobTime = 0;
    /// The seconds left, as shown.
    float _eventTimer = 0;
    /// The seconds left after taps.
    float _boostedEventTimer = 0;
    /// Above 0 for a moment after each tap.
    float _lastPopupTapTime = 0;
};
