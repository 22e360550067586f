/*
 * Works out the particles anew for each picture from the time alone and stores nothing per
 * particle. Start adds a run with its start and stop times. Collect goes through runs, emitters,
 * rounds and births, and a Shower places each living particle from its index, its age and a seed
 * that stays the same between pictures. Quads go into the caller's list, small models straight to
 * WorldView. One routine drops finished runs and raises _onStopped when none is left.
 */
#include "platform/world/ParticleEffect.h"

#include <algorithm>
#include <limits>
#include <numbers>

#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/world/WorldView.h"

REGISTER(ParticleEffect)

namespace {
using Emitter = ParticleData::Emitter;
// As infinity it needs no special case: comparisons and std::min work with it as with a real time.
constexpr double NEVER = std::numeric_limits<double>::infinity();

/// Gives the same numbers for the same particle in every picture.
class Dice {
public:
    explicit Dice(std::uint64_t seed) : _numbers(seed) {}
    float Between(float from, float to) { return from + (to - from) * static_cast<float>(_numbers.Fraction()); }
    float Between(Vec2 range) { return Between(range.x, range.y); }
    float Around(float reach) { return Between(-reach, reach); }

private:
    RandomGenerator _numbers;
};

/// One emitter at one moment, ready to place its particles.
class Shower {
public:
    // Keeps references to its arguments, so it must not outlive them. A dye within the effect's
    // own colours narrows the span to that one: dye 2 takes element 1. The scale is the length of
    // the matrix's y column, so with uneven scaling the height decides.
    Shower(const Emitter& emitter, const std::vector<Colour>& colours, const Mat4& at, Quat toCamera,
           bool canShowModels, std::vector<ParticleQuad>& quads)
        : _emitter(emitter),
          _at(at),
          _toCamera(toCamera),
          _scale(glm::length(Vec3(at[1]))),
          _showsModel(canShowModels && !emitter.model.empty()),
          _quads(quads),
          _colours(emitter.dye > 0 && static_cast<std::size_t>(emitter.dye) <= colours.size()
                       ? std::span(&colours[static_cast<std::size_t>(emitter.dye - 1)], 1)
                       : std::span(emitter.colours)) {}

    void Add(int index, float seconds, std::uint64_t seed) {
        // The order of the draws belongs to the result: one more or one less in between changes
        // all later numbers of the same seed.
        Dice dice(seed);
        const float life = dice.Between(_emitter.life), age = seconds / std::max(life, 1e-3f);
        // Collect only sorts out what is older than the longest life; this particle's own life may
        // be shorter.
        if (age >= 1 || _colours.empty()) return;
        const Vec3 start = _emitter.at + Vec3(dice.Around(_emitter.spread.x), dice.Around(_emitter.spread.y),
                                              dice.Around(_emitter.spread.z));
        const Vec3 way = Way(index, dice);
        const float flown = _emitter.flight > 0 ? std::min(seconds / _emitter.flight, 1.0f) : age;
        // Slows down with the cube: after half the flight, 1 - 0.5 * 0.5 * 0.5 = 0.875 of the way
        // is done.
        const float out = glm::mix(_emitter.out.x, _emitter.out.y, 1 - (1 - flown) * (1 - flown) * (1 - flown));
        // At half its life a particle has covered half of move, but only a quarter of fall.
        const Vec3 place = start + way * out + _emitter.move * age - UP * (_emitter.fall * age * age);
        const float size = dice.Between(_emitter.size) * glm::mix(_emitter.grow.x, _emitter.grow.y, age) * _scale;
        const float turn = dice.Around(_emitter.turn) + _emitter.spin * (index % 2 ? -1.0f : 1.0f) * seconds;
        const Colour colour = _colours[static_cast<std::size_t>(index) % _colours.size()];
        const Vec3 at(_at * Vec4(place, 1));
        if (_showsModel) {
            WorldView::DrawOnce(_emitter.model,
                                Placement(at, Vec3(turn, 45.0f * static_cast<float>(index), 0), Vec3(size)),
                                {.tint = colour.WithAlpha(Opacity(age))});
            return;
        }
        ParticleQuad& quad = _quads.emplace_back();
        quad.at = at;
        quad.size = {size * _emitter.thin, size};
        quad.turn = turn + (_emitter.pointsOut ? TurnOnScreen(way) : 0);
        quad.colour = colour.WithAlpha(colour.a * Opacity(age));
        quad.shape = _emitter.shape;
        quad.order = _emitter.order;
    }

private:
    Vec3 Way(int index, Dice& dice) const {
        if (_emitter.way == Emitter::Way::SCATTERED) {
            // An even choice of height and angle spreads the directions evenly over a sphere,
            // since slices of equal height have equal area.
            const float y = dice.Around(1), across = std::sqrt(1 - y * y),
                        angle = dice.Around(std::numbers::pi_v<float>);
            return {across * std::sin(angle), y, across * std::cos(angle)};
        }
        // With a count of 8 the particles stand 45 degrees apart. Those born later by rate have
        // higher indices and go round again.
        const float angle =
            2 * std::numbers::pi_v<float> * static_cast<float>(index) / static_cast<float>(std::max(_emitter.count, 1));
        return _emitter.way == Emitter::Way::UPRIGHT_RING ? Vec3(std::sin(angle), std::cos(angle), 0)
                                                          : Vec3(std::sin(angle), 0, std::cos(angle));
    }
    float TurnOnScreen(Vec3 way) const {
        // The 0 leaves out the matrix's translation, as this is a direction. With x first in
        // atan2, up on the screen gives 0 degrees and right gives 90.
        const Vec3 seen = _toCamera * Vec3(_at * Vec4(way, 0));
        return glm::degrees(std::atan2(seen.x, seen.y));
    }
    float Opacity(float age) const {
        // The lower of the two ramps counts, at most 1. With a fade of 0 and 0.3, age 0.85 gives
        // 0.15 / 0.3 = 0.5. A share of 0 switches its ramp off.
        const float in = _emitter.fade.x > 0 ? age / _emitter.fade.x : 1,
                    out = _emitter.fade.y > 0 ? (1 - age) / _emitter.fade.y : 1;
        return _emitter.opacity * std::min({in, out, 1.0f});
    }

    const Emitter& _emitter;
    const Mat4& _at;
    Quat _toCamera;
    float _scale;
    bool _showsModel;
    std::vector<ParticleQuad>& _quads;
    std::span<const Colour> _colours;
};
}  // namespace

void ParticleEffect::OnEnable() {
    Component::OnEnable();
    WorldView::Add(*this);
    if (!_effect) Log::Error("No particles to play", Description());
    if (_playsAtOnce) Start();
}

void ParticleEffect::OnDisable() {
    WorldView::Remove(*this);
    _runs.clear();
    Component::OnDisable();
}

void ParticleEffect::Play() {
    for (const Ref<ParticleEffect>& effect : Object().GetAllBelow<ParticleEffect>()) effect->Start();
}

void ParticleEffect::Start() {
    // No run is added without an effect, which is why IsOver and Collect use _effect without a
    // check.
    if (!_effect || !IsActiveAndEnabled()) return;
    // A looping run that nobody has stopped goes on by itself. After Stop a new one may begin
    // while the old particles still fade.
    if (_effect->IsLooping() && !_runs.empty() && _runs.back().stop == NEVER) return;
    // Has to be read before the push. One routine watches all runs; a second would raise
    // _onStopped twice.
    const bool isWaitedFor = !_runs.empty();
    _runs.push_back({Clock::Time() + _delay, NEVER});
    if (!isWaitedFor) StartRoutine(WaitForEnd());
}

void ParticleEffect::Stop() {
    for (const Ref<ParticleEffect>& effect : Object().GetAllBelow<ParticleEffect>()) {
        // The run stays in the list so that its particles can live out their lives. The minimum
        // keeps the earlier time when Stop is called again.
        for (Run& run : effect->_runs) run.stop = std::min(run.stop, Clock::Time());
    }
}

Routine ParticleEffect::WaitForEnd() {
    co_await WaitWhile([this] {
        // The condition also clears away finished runs, so waiting ends with an empty list.
        std::erase_if(_runs, [this](const Run& run) { return IsOver(run); });
        return !_runs.empty();
    });
    _onStopped.Raise();
}

bool ParticleEffect::IsPlaying() const {
    return std::ranges::any_of(_runs, [this](const Run& run) { return !IsOver(run); });
}

bool ParticleEffect::IsOver(const Run& run) const {
    const double now = Clock::Time();
    // While stop is infinite the first test stays false, so a looping run ends only after Stop.
    return now >= run.stop + _effect->LongestLife() ||
           (!_effect->IsLooping() && now >= run.start + _effect->WholeLength());
}

void ParticleEffect::Collect(const Mat4& at, Quat toCamera, std::vector<ParticleQuad>& quads) const {
    for (const Run& run : _runs) {
        // Nothing is born after the stop. A run stopped during its delay gets a negative
        // lastBirth, which comes before its first birth.
        const double time = Clock::Time() - run.start, lastBirth = std::min(time, run.stop - run.start);
        const auto moment = static_cast<std::uint64_t>(run.start * 1000);
        std::uint64_t number = 0;
        for (const Emitter& emitter : _effect->Emitters()) {
            Shower shower(emitter, _colours, at, toCamera, !_isOnCanvas, quads);
            // Mixes the emitter's number and the run's start in milliseconds; the round and the
            // index join them below.
            const std::uint64_t seed = (++number << 56) ^ (moment << 32);
            // Rounds of a looping effect overlap when particles outlive them.
            const double length = _effect->Length();
            // The round in which a moment lies: with a length of 2 s, second 5 is in round 2.
            // Moments before the start count as round 0.
            const auto round = [&](double at) {
                return _effect->IsLooping()
                           ? std::max(static_cast<std::int64_t>(std::floor(at / length)), std::int64_t{0})
                           : 0;
            };
            // Those born at once come first, then those by rate: 3 at once, rate 10, start 0.5 and
            // length 1 make 3 + 5 = 8 a round.
            const int count = emitter.count + static_cast<int>(std::max(length - emitter.start, 0.0) * emitter.rate);
            // Goes back to the oldest round that may still have living particles: with length 1,
            // start 0 and lives up to 1.5, second 5.2 needs rounds 3 to 5.
            for (std::int64_t r = round(time - emitter.start - emitter.life.y); r <= round(time); ++r) {
                for (int i = 0; i < count; ++i) {
                    // At rate 10 the first of these comes 0.1 s after the start. With a rate of 0
                    // there are none, so nothing is divided by it.
                    const double later = i < emitter.count ? 0 : (i - emitter.count + 1) / emitter.rate;
                    const double birth = static_cast<double>(r) * length + emitter.start + later;
                    // Births only get later as i grows, so the rest of the round can be skipped.
                    if (birth > lastBirth) break;
                    if (time - birth < emitter.life.y)
                        shower.Add(i, static_cast<float>(time - birth),
                                   seed ^ static_cast<std::uint64_t>(r) << 16 ^ static_cast<std::uint64_t>(i));
                }
            }
        }
    }
}
