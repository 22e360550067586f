#pragma once

#include <string>

#include "cafe/ITimedEvent.h"
#include "cafe/TappableTimer.h"
#include "cafe/bubbles/Popup.h"
#include "cafe/people/Character.h"

/// What cooks and the manager share: jobs that take a while under a popup, which the player taps to hurry them.
class TimedWorker : public Character, public ITimedEvent {
public:
    float _pEventTimeNormalised() const override { return _jobWorkTimer._pEventTimeNormalised(); }
    float _pBoostedTimeNormalised() const override { return _jobWorkTimer._pBoostedTimeNormalised(); }
    void BoostEventTime() override;

protected:
    static constexpr float ROTATION_SPEED = TURN_SPEED;
    static constexpr float MAX_SPEED = 6;

    /// After each tap that counted.
    virtual void OnJobBoosted() {}

    void StartJob(float seconds);
    /// One frame of work. Answers whether the job is done.
    bool AdvanceJob(float speedMultiplier);

    /// Answers the new popup; none when one is held already, or none can be had.
    Ref<Popup> ShowJobPopup(Popup::EPopupType type, const std::string& text);
    void MovePopupOverhead();
    void RemovePopup();

    /// 1 at the café's normal speed, and one more for each level above it.
    static float CafeSpeedFactor();

private:
    static constexpr float POPUP_HEIGHT_OFFSET = 2.5f;
    static constexpr float POPUP_REMOVAL_SECONDS = 0.25f;
    /// The pace of jobs that would be over within a second at the café's speed.
    static constexpr float SHORT_JOBS_PER_SECOND = 1.5f;

    Vec3 PopupPosition() const { return Position() + UP * POPUP_HEIGHT_OFFSET; }

    /// The whole length of the job, in seconds.
    float _jobSpeed = 0;
    TappableTimer _jobWorkTimer;
    Ref<Popup> _popup;
};
