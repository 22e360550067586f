#include "platform/audio/Synthesiser.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "platform/base/Random.h"

namespace {
constexpr float RATE = SoundSamples::RATE;
constexpr float TURN = 2 * std::numbers::pi_v<float>;
constexpr float SILENCE = 6.9f;         // e to the minus this is a thousandth
constexpr float EFFECT_LOUDNESS = -20;  // decibels
constexpr int CONTROL = 32;             // samples between two looks at a glide

using Samples = std::vector<float>;

std::size_t CountOf(double seconds) { return static_cast<std::size_t>(std::max(0.0, seconds * SoundSamples::RATE)); }

/// Lets low or high notes pass, 12 dB an octave, without a whistle at the edge.
class Filter {
public:
    void Tune(float hertz) {
        const float g = std::tan(std::numbers::pi_v<float> * std::clamp(hertz, 10.0f, RATE * 0.45f) / RATE);
        _a1 = 1 / (1 + g * (g + DAMPING));
        _a2 = g * _a1;
        _a3 = g * _a2;
    }
    float Low(float x) { return Step(x), _low; }
    float High(float x) { return Step(x), x - DAMPING * _band - _low; }

private:
    static constexpr float DAMPING = 1.414f;
    void Step(float x) {
        const float v3 = x - _s2;
        _band = _a1 * _s1 + _a2 * v3;
        _low = _s2 + _a2 * _s1 + _a3 * v3;
        _s1 = 2 * _band - _s1;
        _s2 = 2 * _low - _s2;
    }
    float _a1 = 0, _a2 = 0, _a3 = 0, _s1 = 0, _s2 = 0, _low = 0, _band = 0;
};

void AddPartials(const SoundRecipe::Layer& layer, float pitch, Samples& out) {
    for (const SoundRecipe::Partial& partial : layer.partials) {
        const float hertz = pitch * partial.ratio;
        if (hertz > RATE * 0.4f) continue;
        // One turning and shrinking pointer for each partial.
        const float angle = TURN * hertz / RATE,
                    shrink = std::exp(-SILENCE / (std::max(0.01f, partial.seconds) * RATE));
        const float c = std::cos(angle) * shrink, s = std::sin(angle) * shrink;
        float x = partial.gain, y = 0;
        for (float& sample : out) {
            sample += y;
            const float next = x * c - y * s;
            y = x * s + y * c;
            x = next;
        }
    }
}

void AddString(const SoundRecipe::Layer& layer, float pitch, Samples& out, RandomGenerator& chance) {
    const float dull = 0.5f * (1 - std::clamp(layer.bright, 0.0f, 1.0f) * 0.85f);
    const float period = RATE / pitch;
    const float length = period - dull;  // the averaging below delays by as much
    const auto whole = static_cast<std::size_t>(length - 0.5f);
    const float rest = length - static_cast<float>(whole);
    const float pass = (1 - rest) / (1 + rest);
    const float keep = std::pow(10.0f, -3 * period / (layer.seconds * RATE));
    Samples string(std::max<std::size_t>(whole, 2));
    float soft = 0;
    const float smoothing = 0.25f + 0.7f * layer.bright;
    for (float& value : string) value = soft += smoothing * (static_cast<float>(chance.Fraction() * 2 - 1) - soft);
    // Plucked at a fifth of its length, where fingers are; and no more to one side than to the other.
    const Samples plucked = string;
    float mean = 0;
    for (std::size_t i = 0; i < string.size(); ++i) {
        string[i] -= plucked[(i + string.size() - string.size() / 5) % string.size()];
        mean += string[i] / static_cast<float>(string.size());
    }
    float loudness = 1e-6f;
    for (float& value : string) value -= mean, loudness += value * value / static_cast<float>(string.size());
    for (float& value : string) value *= 0.35f / std::sqrt(loudness);
    float last = 0, passIn = 0, passOut = 0;
    std::size_t at = 0;
    for (float& sample : out) {
        const float now = string[at];
        const float damped = keep * ((1 - dull) * now + dull * last);
        last = now;
        passOut = pass * (damped - passOut) + passIn;
        passIn = damped;
        string[at] = passOut;
        at = at + 1 == string.size() ? 0 : at + 1;
        sample += now;
    }
}

/// Takes the edge off the jump of a saw tooth.
float Smooth(float phase, float step) {
    if (phase < step) return phase /= step, phase + phase - phase * phase - 1;
    if (phase > 1 - step) return phase = (phase - 1) / step, phase * phase + phase + phase + 1;
    return 0;
}

void AddWave(const SoundRecipe::Layer& layer, float pitch, Samples& out, RandomGenerator& chance) {
    const float share = 1 / std::sqrt(static_cast<float>(layer.voices));
    for (int voice = 0; voice < layer.voices; ++voice) {
        const float side =
            layer.voices > 1 ? static_cast<float>(voice) / static_cast<float>(layer.voices - 1) - 0.5f : 0;
        const float own = pitch * std::exp2(side * layer.detune / 1200);
        float phase = layer.voices > 1 ? static_cast<float>(chance.Fraction()) : 0;
        float step = 0;
        for (std::size_t i = 0; i < out.size(); ++i) {
            if (i % CONTROL == 0) {
                const float time = static_cast<float>(i) / RATE;
                const float swell = std::min(1.0f, time * 2);  // nobody begins with vibrato
                const float cents = layer.vibrato * swell * std::sin(TURN * layer.vibratoRate * time);
                step = own * layer.bend.At(time) * std::exp2(cents / 1200) / RATE;
            }
            switch (layer.wave) {
                case SoundRecipe::Layer::Wave::TRIANGLE:
                    out[i] += share * (4 * std::abs(std::fmod(phase + 0.75f, 1.0f) - 0.5f) - 1);
                    break;
                case SoundRecipe::Layer::Wave::SAW:
                    out[i] += share * (2 * phase - 1 - Smooth(phase, step));
                    break;
                default:
                    out[i] += share * std::sin(TURN * phase);
                    break;
            }
            phase += step;
            if (phase >= 1) phase -= 1;
        }
    }
}

/// How long a layer is heard for a note of this length.
double SecondsOf(const SoundRecipe::Layer& layer, float length) {
    using Wave = SoundRecipe::Layer::Wave;
    double ring = length + layer.release;
    if (layer.decay > 0 && layer.sustain <= 0) ring = std::min<double>(ring, layer.attack + layer.decay);
    if (layer.wave == Wave::STRING) ring = std::min<double>(ring, layer.seconds);
    if (layer.wave == Wave::PARTIALS) {
        float longest = 0;
        for (const auto& partial : layer.partials) longest = std::max(longest, partial.seconds);
        ring = std::min<double>(ring, longest);
    }
    return ring;
}

void Shape(const SoundRecipe::Layer& layer, float length, Samples& voice) {
    Filter low, high;
    const float decay = layer.decay > 0 ? std::exp(-SILENCE / (layer.decay * RATE)) : 1;
    const float release = std::exp(-SILENCE / (layer.release * RATE));
    const auto attackEnd = CountOf(layer.attack), noteEnd = CountOf(length);
    const std::size_t fade = std::min<std::size_t>(voice.size(), 200);
    float level = 1, left = 1;
    for (std::size_t i = 0; i < voice.size(); ++i) {
        if (i % CONTROL == 0) {
            const float time = static_cast<float>(i) / RATE;
            if (layer.low.to > 0) low.Tune(layer.low.At(time));
            if (layer.high.to > 0) high.Tune(layer.high.At(time));
        }
        float x = voice[i];
        if (layer.low.to > 0) x = low.Low(x);
        if (layer.high.to > 0) x = high.High(x);
        if (i < attackEnd) {
            const float rise = std::sin(TURN / 4 * static_cast<float>(i) / static_cast<float>(attackEnd));
            x *= rise * rise;
        } else {
            level = layer.sustain + (level - layer.sustain) * decay;
        }
        if (i >= noteEnd) left *= release;
        if (i + fade >= voice.size()) x *= static_cast<float>(voice.size() - i) / static_cast<float>(fade);
        voice[i] = x * level * left * layer.gain;
    }
}

/// Eight echoes that feed each other: a small room with curtains.
class Room {
public:
    explicit Room(float seconds) {
        constexpr std::array<float, 8> LENGTHS{0.0113f, 0.0137f, 0.0171f, 0.0199f, 0.0233f, 0.0271f, 0.0313f, 0.0367f};
        for (std::size_t i = 0; i < LENGTHS.size(); ++i) {
            _lines[i].assign(CountOf(LENGTHS[i]), 0);
            _keep[i] = std::pow(10.0f, -3 * LENGTHS[i] / std::max(0.05f, seconds));
        }
        _in.Tune(220);
    }
    void Step(float in, float& left, float& right) {
        in = _in.High(in);  // no rumble
        std::array<float, 8> out;
        float sum = 0;
        for (std::size_t i = 0; i < out.size(); ++i) {
            _dull[i] += 0.45f * (_lines[i][_at[i]] - _dull[i]);
            out[i] = _dull[i] * _keep[i];
            sum += out[i];
        }
        left = right = 0;
        for (std::size_t i = 0; i < out.size(); ++i) {
            _lines[i][_at[i]] = in + out[i] - sum / 4;
            _at[i] = _at[i] + 1 == _lines[i].size() ? 0 : _at[i] + 1;
            (i % 2 ? right : left) += i % 4 < 2 ? out[i] : -out[i];
        }
    }

private:
    std::array<Samples, 8> _lines;
    std::array<std::size_t, 8> _at{};
    std::array<float, 8> _keep{}, _dull{};
    Filter _in;
};

/// The slow unevenness of a tape. Whole turns, so that loops close.
class Tape {
public:
    Tape(float cents, std::size_t round) : _round(static_cast<double>(round)) {
        const double seconds = _round / SoundSamples::RATE;
        const auto wave = [&](double turnsPerSecond, double share) {
            const double turns = std::max(1.0, std::round(seconds * turnsPerSecond));
            return Wave{turns, share * (std::exp2(cents / 1200) - 1) * _round / (TURN * turns)};
        };
        _waves = {wave(0.45, 1), wave(1.7, 0.3)};
    }
    /// How many samples too early or too late it is at most.
    std::size_t Reach() const { return static_cast<std::size_t>(std::ceil(_waves[0].depth + _waves[1].depth)) + 2; }
    /// The sample that is heard in place of this one. The place is counted within the round.
    float Read(const Samples& in, std::size_t index, std::size_t place) const {
        double at = static_cast<double>(index);
        for (const Wave& wave : _waves)
            at += wave.depth * std::sin(static_cast<double>(place) / _round * 2 * std::numbers::pi * wave.turns);
        const auto whole = static_cast<std::size_t>(at);
        const float t = static_cast<float>(at - static_cast<double>(whole));
        const float a = in[whole - 1], b = in[whole], c = in[whole + 1], d = in[whole + 2];
        return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
    }

private:
    struct Wave {
        double turns, depth;
    };
    double _round;
    std::array<Wave, 2> _waves;
};

using Sides = std::array<Samples, 2>;

/// How loud it is for ears, in decibels, in its loudest eighth of a second. Deep notes count less and high ones more.
float LoudnessOf(const Sides& sides, int channels) {
    const std::size_t size = sides[0].size(), moment = CountOf(0.125);
    Samples power(size);
    for (int side = 0; side < channels; ++side) {
        Filter audible, high;
        audible.Tune(60);
        high.Tune(1700);
        for (std::size_t i = 0; i < size; ++i) {
            const float x = sides[static_cast<std::size_t>(side)][i];
            const float heard = audible.High(x) + 0.6f * high.High(x);
            power[i] += heard * heard;
        }
    }
    double sum = 0, loudest = 1e-12;
    for (std::size_t i = 0; i < size; ++i) {
        sum += power[i];
        if (i >= moment) sum -= power[i - moment];
        loudest = std::max(loudest, sum);
    }
    return static_cast<float>(10 * std::log10(loudest / static_cast<double>(moment)));
}

/// Peaks are rounded off, so that there is room for those of other sounds. All below them stays as it is.
float Rounded(float x) {
    constexpr float FROM = 0.2f, LEFT = 0.12f;
    const float over = std::abs(x) - FROM;
    return over > 0 ? std::copysign(FROM + LEFT * std::tanh(over / LEFT), x) : x;
}

SoundSamples ToSamples(const Sides& sides, int channels, float gain) {
    SoundSamples result{channels, {}};
    result.values.reserve(sides[0].size() * static_cast<std::size_t>(channels));
    for (std::size_t i = 0; i < sides[0].size(); ++i) {
        for (int side = 0; side < channels; ++side) {
            const float value = Rounded(sides[static_cast<std::size_t>(side)][i] * gain);
            result.values.push_back(static_cast<std::int16_t>(std::lround(value * 32767)));
        }
    }
    return result;
}
}  // namespace

/// Plays a recipe, one stretch after the other. After its end a loop begins again, and what still hangs in the air goes
/// on meanwhile.
class Performance {
public:
    explicit Performance(const SoundRecipe& recipe, double fromSeconds = 0)
        : _recipe(recipe),
          _round(std::max<std::size_t>(1, CountOf(recipe.seconds))),
          _now(CountOf(fromSeconds)),
          _tape(recipe.wobble, _round),
          _room(recipe.roomSeconds) {
        const auto next = std::ranges::lower_bound(recipe.notes, fromSeconds, {}, &SoundRecipe::Note::start);
        _next = static_cast<std::size_t>(next - recipe.notes.begin());
        for (Filter& filter : _warmth) filter.Tune(recipe.warmth);
        for (Filter& filter : _floor) filter.Tune(28);
    }

    std::size_t Round() const { return _round; }

    Sides Play(std::size_t count) {
        BeginNotes(count);
        Sides out{Samples(count), Samples(count)};
        for (std::size_t i = 0; i < count; ++i) {
            std::array<float, 2> dry, wet;
            for (std::size_t side = 0; side < 2; ++side)
                dry[side] = _tape.Read(_notes[side], i + _tape.Reach(), (_now + i) % _round);
            _room.Step((dry[0] + dry[1]) / 2, wet[0], wet[1]);
            for (std::size_t side = 0; side < 2; ++side) {
                float x = dry[side] + wet[side] * _recipe.room;
                if (_recipe.warmth > 0) x = _warmth[side].Low(x);
                out[side][i] = _floor[side].High(x);
            }
        }
        for (Samples& side : _notes) side.erase(side.begin(), side.begin() + static_cast<std::ptrdiff_t>(count));
        _now += count;
        return out;
    }

private:
    /// Adds all that begin before the end of the next stretch, or so soon after it that the tape reaches them.
    void BeginNotes(std::size_t count) {
        for (Samples& side : _notes) side.resize(std::max(side.size(), count + 2 * _tape.Reach() + 1));
        while (!_recipe.notes.empty()) {
            if (_next == _recipe.notes.size()) {
                if (!_recipe.isLoop) return;
                _next = 0;
                _roundStart += _round;
            }
            const std::size_t start = _roundStart + CountOf(_recipe.notes[_next].start);
            if (start >= _now + count + _tape.Reach()) return;
            AddNote(_next++, start + _tape.Reach() - _now);
        }
    }

    void AddNote(std::size_t number, std::size_t at) {
        const SoundRecipe::Note& note = _recipe.notes[number];
        // The same in each round, so that a loop closes.
        RandomGenerator chance(number);
        const float angle = (std::clamp(note.pan, -1.0f, 1.0f) + 1) * TURN / 8;
        const std::array gains{std::cos(angle) * note.gain * std::numbers::sqrt2_v<float>,
                               std::sin(angle) * note.gain * std::numbers::sqrt2_v<float>};
        for (const SoundRecipe::Layer& layer : _recipe.instruments[static_cast<std::size_t>(note.instrument)]) {
            const Samples voice = VoiceOf(layer, note, chance);
            for (std::size_t side = 0; side < 2; ++side) {
                Samples& notes = _notes[side];
                notes.resize(std::max(notes.size(), at + voice.size()));
                for (std::size_t i = 0; i < voice.size(); ++i) notes[at + i] += voice[i] * gains[side];
            }
        }
    }

    Samples VoiceOf(const SoundRecipe::Layer& layer, const SoundRecipe::Note& note, RandomGenerator& chance) const {
        const double left = _recipe.isLoop ? _recipe.seconds : _recipe.seconds - note.start;
        Samples voice(CountOf(std::min(SecondsOf(layer, note.length), left)));
        switch (layer.wave) {
            case SoundRecipe::Layer::Wave::PARTIALS:
                AddPartials(layer, note.pitch, voice);
                break;
            case SoundRecipe::Layer::Wave::STRING:
                AddString(layer, note.pitch, voice, chance);
                break;
            case SoundRecipe::Layer::Wave::NOISE:
                for (float& sample : voice) sample = static_cast<float>(chance.Fraction() * 2 - 1);
                break;
            default:
                AddWave(layer, note.pitch, voice, chance);
                break;
        }
        Shape(layer, note.length, voice);
        return voice;
    }

    const SoundRecipe& _recipe;
    std::size_t _round;
    std::size_t _now;             // counted from the beginning of the first round
    std::size_t _roundStart = 0;  // of the next note
    std::size_t _next = 0;
    Sides _notes;  // as the tape holds them; it reaches back a little before now
    Tape _tape;
    Room _room;
    std::array<Filter, 2> _warmth, _floor;
};

SoundSamples Synthesise(const SoundRecipe& recipe) {
    Performance performance(recipe);
    const std::size_t size = performance.Round();
    Sides sides = performance.Play(size);
    if (recipe.isLoop) {
        // What hangs in the air at its end belongs to its beginning, as in the second round.
        sides = performance.Play(size);
    } else {
        const std::size_t fade = std::min(size, std::max<std::size_t>(size / 5, 64));
        for (Samples& side : sides) {
            for (std::size_t i = 0; i < fade; ++i) {
                const float left = static_cast<float>(i) / static_cast<float>(fade);
                side[size - 1 - i] *= left * left * (3 - 2 * left);
            }
        }
    }
    if (recipe.channels == 1) {
        for (std::size_t i = 0; i < size; ++i) sides[0][i] = (sides[0][i] + sides[1][i]) / 2;
    }
    const float gain = std::pow(10.0f, (EFFECT_LOUDNESS - LoudnessOf(sides, recipe.channels)) / 20) * recipe.gain;
    return ToSamples(sides, recipe.channels, gain);
}

TunePlayer::TunePlayer(const SoundRecipe& recipe, double fromSeconds)
    : _recipe(recipe), _performance(std::make_unique<Performance>(recipe, fromSeconds)) {}
TunePlayer::~TunePlayer() = default;

SoundSamples TunePlayer::Next(double seconds) {
    return ToSamples(_performance->Play(CountOf(seconds)), _recipe.channels, _recipe.gain);
}
