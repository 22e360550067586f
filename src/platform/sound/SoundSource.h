#pragma once

#include "platform/object/Component.h"
#include "platform/sound/Sounds.h"

/// Plays one sound at a time from where its object is. It falls silent when the object is switched off.
class SoundSource final : public Component, public SoundSettings {
public:
    /// From the beginning, or on from where it was paused.
    void Play();
    void Pause() { _source.Pause(); }
    void Stop() { _source.Stop(); }
    /// True at once after Play and until the clip ends, on real time; false without a clip.
    bool IsPlaying() const { return _source.IsPlaying(); }
    /// It plays, but what is to be heard is still being made.
    bool IsAwaited() const { return _source.IsAwaited(); }
    /// Seconds in the clip.
    double Time() const { return _source.Time(); }
    void SetTime(double seconds) { _source.SetTime(seconds); }

    void OnLateUpdate() override { _source.position = Position(); }
    void OnDisable() override { _source.Stop(); }
    void OnAppPause(bool isPaused) override { Sounds::SetPaused(isPaused); }

    /// After whatever moves the object.
    static constexpr int LATE_ORDER = 1000;

private:
    SoundEngine::Source _source{Sounds::Engine(), *this};

    FIELDS(Component, clip, group, volume, pitch, pan, isLoop, priority, space, rolloff, minDistance, maxDistance,
           spread, doppler)
    HANDLERS(Play, Pause, Stop)
};
