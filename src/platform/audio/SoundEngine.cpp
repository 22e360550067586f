#include "platform/audio/SoundEngine.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "platform/base/Log.h"

namespace {
constexpr float SPEED_OF_SOUND = 340;
constexpr float MIN_PITCH = 0.05f;
/// What comes in later than this, because its samples were not ready, does not begin at its beginning any more.
constexpr double LATE = 0.15;

bool IsReady(const std::future<SoundSamples>& samples) {
    return samples.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

LoadedAssets::Entry List(const std::string& name, const SoundSamples& samples) {
    return LoadedAssets::Add(
        LoadedAssets::AudioClip{name, static_cast<long long>(samples.values.size() * sizeof(samples.values[0])),
                                static_cast<float>(samples.Seconds()), samples.channels});
}

float PitchOf(const SoundSettings& settings) { return std::clamp(settings.pitch, MIN_PITCH, SoundSettings::MAX_PITCH); }
}  // namespace

// ---- a source

void SoundEngine::Source::SetTime(double seconds) {
    Unvoice();
    _wasHeard = seconds > 0;
    _time = std::max(0.0, seconds);
}

void SoundEngine::Source::Play() {
    const bool goesOn = _state == State::PAUSED && _clip == _settings.clip;
    const double from = goesOn ? _time : 0;
    Stop();
    if (_settings.clip.empty()) return;
    _clip = _settings.clip;
    _length = _engine._library.Get(_clip).recipe.seconds;
    SetTime(from);
    _state = State::PLAYING;
    _turn = ++_engine._turns;
    _engine._playing.push_back(this);
}

void SoundEngine::Source::Pause() {
    if (_state != State::PLAYING) return;
    const double time = _time;
    Stop();
    _time = time;
    _state = State::PAUSED;
}

void SoundEngine::Source::Stop() {
    if (_state == State::PLAYING) std::erase(_engine._playing, this);
    Unvoice();
    _state = State::STOPPED;
    _time = 0;
    _distance = -1;
}

void SoundEngine::Source::Unvoice() {
    if (_voice >= 0) _engine._device->Stop(_voice);
    _voice = -1;
    _tune = nullptr;
    _nextPieces.clear();
}

// ---- the engine

void SoundEngine::SetDevice(std::unique_ptr<SoundDevice> device) {
    _device = std::move(device);
    if (_device) _library.PrepareEffects();
}

void SoundEngine::AddGroup(std::string name, std::string inside, float decibels) {
    _groups[std::move(name)] = {std::move(inside), decibels};
}

bool SoundEngine::SetLevel(std::string_view group, float decibels) {
    const auto found = _groups.find(group);
    if (found == _groups.end()) return false;
    found->second.decibels = decibels;
    return true;
}

std::optional<float> SoundEngine::Level(std::string_view group) const {
    const auto found = _groups.find(group);
    return found == _groups.end() ? std::nullopt : std::optional(found->second.decibels);
}

float SoundEngine::GainOf(std::string_view group) const {
    float decibels = 0;
    // As many steps as there are groups: they may have been put inside each other.
    for (std::size_t i = 0; i < _groups.size(); ++i) {
        const auto found = _groups.find(group);
        if (found == _groups.end()) break;
        decibels += std::max(found->second.decibels, found->second.before);
        group = found->second.inside;
    }
    return std::pow(10.0f, decibels / 20);
}

void SoundEngine::Advance(double seconds) {
    _frameSeconds = std::max(0.0, seconds);
    for (auto& [name, group] : _groups) group.before = group.decibels;
    for (Source* source : std::vector(_playing)) {
        source->_time += _frameSeconds * PitchOf(source->_settings);
        if (source->_settings.isLoop && source->_length > 0) {
            source->_time = std::fmod(source->_time, source->_length);
        } else if (source->_time >= source->_length) {
            source->Stop();
        }
    }
}

void SoundEngine::SetPaused(bool isPaused) {
    if (_device) _device->SetPaused(isPaused);
}

/// Beside others that have just begun, one is softer: together they would be too loud.
float SoundEngine::RoomForNewEffect() const {
    constexpr double JUST_BEGUN = 0.5;
    const auto others = std::ranges::count_if(_playing, [](const Source* source) {
        return source->_voice >= 0 && !source->_tune && source->_time < JUST_BEGUN;
    });
    return std::pow(static_cast<float>(1 + others), -0.35f);
}

SoundDevice::Voice SoundEngine::VoiceFor(Source& source) const {
    const SoundSettings& settings = source._settings;
    SoundDevice::Voice voice;
    voice.isLoop = settings.isLoop;
    voice.pitch = PitchOf(settings);
    voice.gain = std::clamp(settings.volume, 0.0f, 1.0f) * GainOf(settings.group) * source._room;
    const float pan = std::clamp(settings.pan, -1.0f, 1.0f), space = std::clamp(settings.space, 0.0f, 1.0f);
    voice.direction = {pan, 0, std::sqrt(1 - pan * pan)};
    if (space == 0) return voice;
    if (!_listener) {
        voice.gain *= 1 - space;
        return voice;
    }

    const Vec3 way = glm::conjugate(_listener->rotation) * (source.position - _listener->position);
    const float distance = glm::length(way);
    const float nearest = std::max(settings.minDistance, 0.01f), farthest = std::max(settings.maxDistance, nearest);
    const float counted = std::clamp(distance, nearest, farthest);
    const float left = settings.rolloff == SoundRolloff::LOGARITHMIC ? nearest / counted
                       : farthest > nearest                          ? (farthest - counted) / (farthest - nearest)
                                                                     : 1;
    voice.gain *= Blend(1.0f, left, space);
    voice.spread = settings.spread * space;
    const Vec3 direction = Normalised(Blend(voice.direction, distance > 0 ? way / distance : FORWARD, space));
    if (direction != Vec3(0)) voice.direction = direction;
    if (settings.doppler > 0 && source._distance >= 0 && _frameSeconds > 0) {
        const float speed =
            (distance - source._distance) / static_cast<float>(_frameSeconds) * settings.doppler * space;
        voice.pitch *= SPEED_OF_SOUND / (SPEED_OF_SOUND + std::clamp(speed, -SPEED_OF_SOUND / 2, SPEED_OF_SOUND));
    }
    source._distance = distance;
    return voice;
}

void SoundEngine::Render() {
    if (!_device) return;
    if (_playing.size() > MAX_VOICES) {
        std::ranges::sort(_playing, [](const Source* a, const Source* b) {
            const int first = a->_settings.priority, second = b->_settings.priority;
            return first != second ? first > second : a->_turn > b->_turn;
        });
    }
    for (std::size_t i = MAX_VOICES; i < _playing.size(); ++i) _playing[i]->Unvoice();
    for (std::size_t i = 0; i < std::min<std::size_t>(_playing.size(), MAX_VOICES); ++i) Hear(*_playing[i]);
}

void SoundEngine::Hear(Source& source) {
    SoundLibrary::Sound& sound = _library.Get(source._clip);
    if (source._voice < 0) source._room = sound.recipe.isTune ? 1 : RoomForNewEffect();
    SoundDevice::Voice voice = VoiceFor(source);
    // The player of a tune begins again by itself.
    if (sound.recipe.isTune) voice.isLoop = false;
    if (source._voice >= 0) _device->Change(source._voice, voice);
    if (sound.recipe.isTune) {
        GoOnWithTune(source, sound.recipe, voice);
    } else if (source._voice < 0) {
        source._voice = StartEffect(source, sound, voice);
    }
    if (source._voice >= 0) source._wasHeard = true;
}

int SoundEngine::StartEffect(Source& source, SoundLibrary::Sound& effect, const SoundDevice::Voice& voice) {
    auto clip = _clips.find(source._clip);
    if (clip == _clips.end()) {
        _library.Prepare(effect);
        if (!IsReady(effect.samples)) return -1;
        const SoundSamples samples = effect.samples.get();
        clip = _clips.emplace(source._clip, Clip{_device->AddClip(samples), List(source._clip, samples)}).first;
    }
    const bool isFresh = !source._wasHeard && (voice.isLoop || source.Time() < LATE);
    return _device->Start(clip->second.number, isFresh ? 0 : source.Time(), voice);
}

/// A tune is made while it is heard, and far enough ahead for a frame that takes seconds.
void SoundEngine::GoOnWithTune(Source& source, const SoundRecipe& recipe, const SoundDevice::Voice& voice) {
    constexpr double PIECE_SECONDS = 2;
    constexpr int PIECES_AHEAD = 4;
    if (!source._tune) source._tune = std::make_shared<TunePlayer>(recipe, source._time);
    auto& pieces = source._nextPieces;
    for (; !pieces.empty() && IsReady(pieces.front()); pieces.pop_front()) {
        if (source._voice < 0) source._voice = _device->StartStream(voice);
        if (source._voice < 0) return;
        _device->Append(source._voice, pieces.front().get());
    }
    const int left = source._voice < 0 ? 0 : _device->PiecesLeft(source._voice);
    while (left + std::ssize(pieces) < PIECES_AHEAD)
        pieces.push_back(
            _library.Make(SoundLibrary::Work([tune = source._tune] { return tune->Next(PIECE_SECONDS); })));
}
