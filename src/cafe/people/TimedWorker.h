#pragma once

#include <string>

#include "cafe/ITimedEvent.h"
#include "cafe/bubbles/Popup.h"
#include "cafe/people/Character.h"

/// What cooks and the manager share: jobs that take a while under a popup, which the player taps to hurry them.
class TimedWorker : public Character, public ITimedEvent {
public:
    float _pEventTimeNormalised() const override { return ShareOfJob(_jobWorkTimer); }
    float _pBoostedTimeNormalised() const override { return ShareOfJob(_boostedJobTimer); }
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
    static constexpr float PROGRESS_TIMER_CATCH_UP_SPEED = 50;
    static constexpr float PLAY_FINAL_POP_EFFECT_THRESHOLD = 0.25f;
    static constexpr float POPUP_HEIGHT_OFFSET = 2.5f;
    static constexpr float POPUP_REMOVAL_SECONDS = 0.25f;
    static constexpr Vec3 FINAL_TAP_EFFECT_OFFSET{0, 0.02f, 0};
    /// The pace of jobs that would be over within a second at the café's speed.
    static constexpr float SHORT_JOBS_PER_SECOND = 1.5f;

    float ShareOfJob(float seconds) const { return _jobSpeed > 0 ? seconds / _jobSpeed : 0; }
    Vec3 PopupPosition() const { return Position() + UP * POPUP_HEIGHT_OFFSET; }
    void PlayFinalTapEffect() const;

    /// The whole length of the job, in seconds.
    float _jobSpeed = 0;
    /// The seconds left, as shown. They catch up with the seconds left after taps.
    float _jobWorkTimer = 0;
    float _boostedJobTimer = 0;
    /// Counts down from the last tap; a job that ends before it is below 0 was finished by that tap.
    float _lastPopupTapTime = 0;
    Ref<Popup> _popup;
};
