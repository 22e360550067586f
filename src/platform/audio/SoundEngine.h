#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/audio/SoundDevice.h"
#include "platform/audio/SoundLibrary.h"
#include "platform/base/Enum.h"
#include "platform/base/LoadedAssets.h"

/// How loudness falls with the distance: LOGARITHMIC halves it each time the distance doubles, LINEAR reaches silence
/// at the maximum distance.
ENUM(SoundRolloff, LOGARITHMIC, LINEAR)

/// What a source plays, and how. Changes are heard at once.
struct SoundSettings {
    static constexpr float MAX_PITCH = 3;

    std::string clip;   ///< A sound of the library; empty for nothing.
    std::string group;  ///< Whose level it follows; empty for full level.
    float volume = 1;   ///< 0 to 1.
    float pitch = 1;    ///< And speed, up to MAX_PITCH.
    float pan = 0;      ///< -1 left, 1 right.
    bool isLoop = false;
    /// When more play than can be heard, those with the highest priority are, and of these the latest.
    int priority = 0;
    float space = 0;  ///< 0: the same from everywhere. 1: from where it is.
    SoundRolloff rolloff = SoundRolloff::LOGARITHMIC;
    float minDistance = 1;    ///< Up to here it is as loud as it gets.
    float maxDistance = 500;  ///< From here on it does not get softer.
    float spread = 0;         ///< Degrees.
    float doppler = 0;
};

/// Plays sounds, also without a device: then nothing is heard, but all times and states are the same.
/// Everything runs on the time that Advance is given.
class SoundEngine {
public:
    static constexpr int MAX_VOICES = 32;

    /// Plays one clip at a time. One that plays must end before its engine.
    class Source {
    public:
        Source(SoundEngine& engine, const SoundSettings& settings) : _engine(engine), _settings(settings) {}
        ~Source() { Stop(); }
        Source(const Source&) = delete;
        Source& operator=(const Source&) = delete;

        /// From the beginning, or on from where it was paused.
        void Play();
        void Pause();
        void Stop();
        /// True from the call of Play until the clip ends; false while it is paused, and when there is no clip.
        bool IsPlaying() const { return _state == State::PLAYING; }
        /// It plays, but what is to be heard is still being made.
        bool IsAwaited() const { return IsPlaying() && _engine._device && !_wasHeard; }
        /// Seconds in the clip.
        double Time() const { return _time; }
        void SetTime(double seconds);

        Vec3 position{0};

    private:
        friend class SoundEngine;
        enum class State { STOPPED, PLAYING, PAUSED };

        void Unvoice();

        SoundEngine& _engine;
        const SoundSettings& _settings;
        State _state = State::STOPPED;
        std::string _clip;  // what the present voice plays
        double _time = 0;
        double _length = 0;
        long long _turn = 0;
        int _voice = -1;
        bool _wasHeard = false;
        float _distance = -1;
        float _room = 1;  // that the others leave it
        std::shared_ptr<TunePlayer> _tune;
        std::deque<std::future<SoundSamples>> _nextPieces;
    };

    /// From now on, what plays is heard. Once.
    void SetDevice(std::unique_ptr<SoundDevice> device);

    bool HasClip(std::string_view name) const { return _library.Has(name); }

    /// Groups weaken all that plays through them, and all groups inside them.
    void AddGroup(std::string name, std::string inside = {}, float decibels = 0);
    /// What becomes softer does so with the next frame: the press that opens a video is heard, though the video
    /// silences all. False when there is no such group.
    bool SetLevel(std::string_view group, float decibels);
    std::optional<float> Level(std::string_view group) const;

    struct Listener {
        Vec3 position{0};
        Quat rotation = NO_TURN;
    };
    /// Without one, only what does not come from a place is heard.
    void SetListener(std::optional<Listener> listener) { _listener = listener; }

    /// At the beginning of a frame: so much time has passed. Sounds that are over end here.
    void Advance(double seconds);
    /// At the end of a frame: makes what has changed meanwhile heard.
    void Render();
    /// For the time in the background, in which Advance is not called.
    void SetPaused(bool isPaused);

private:
    struct Group {
        std::string inside;
        float decibels;
        float before = decibels;  ///< When the frame began.
    };

    float GainOf(std::string_view group) const;
    float RoomForNewEffect() const;
    SoundDevice::Voice VoiceFor(Source& source) const;
    void Hear(Source& source);
    int StartEffect(Source& source, SoundLibrary::Sound& effect, const SoundDevice::Voice& voice);
    void GoOnWithTune(Source& source, const SoundRecipe& recipe, const SoundDevice::Voice& voice);

    std::unique_ptr<SoundDevice> _device;
    SoundLibrary _library;
    struct Clip {
        int number;  ///< The device's.
        LoadedAssets::Entry listed;
    };
    std::map<std::string, Clip, std::less<>> _clips;
    std::map<std::string, Group, std::less<>> _groups;
    std::vector<Source*> _playing;
    std::optional<Listener> _listener;
    double _frameSeconds = 0;
    long long _turns = 0;
};
