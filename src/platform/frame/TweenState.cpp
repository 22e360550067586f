/*
 * Moves values over time and calls back as they go. Once a frame Tweens::Run hands each running
 * state the seconds since its start. Advance then ends a state whose targets are gone, begins it
 * once its delay has passed, and either writes a value or advances the entries of a sequence by
 * the same path. When a state begins, it takes its axes from those already moving the same value,
 * so that one of them writes each axis. Ended states stay in memory until Run has finished its
 * walk, because their calls may still be under way.
 */
#include "platform/frame/TweenState.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "platform/base/PerRun.h"
#include "platform/base/Random.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Curve.h"

namespace {
// Stands for two things: the length of a tween that repeats forever, and, as the time given to
// Write, the exact end.
constexpr double ENDLESS = std::numeric_limits<double>::infinity();
/// Sums of frame times miss round numbers by a hair.
constexpr double HAIR = 1e-6;

Quat AsRotation(const Vec4& numbers) { return detail::FromNumbers<Quat>(&numbers.x); }
Vec4 FromRotation(Quat turn) {
    Vec4 numbers;
    detail::ToNumbers(turn, &numbers.x);
    return numbers;
}

PerRun<Tweens> tweens;
const FrameStep step(App::Phase::TWEENS, [] { tweens->Run(); });
}  // namespace

// Run subtracts startedAt from the clock that isUnscaled picks, so a state that changes clocks
// needs a start taken from the new one.
TweenState::TweenState() : startedAt(Clock::Time()) {}
TweenState::~TweenState() = default;

// The delay counts once, not for each pass: a delay of 0.5 and three passes of 2 seconds make 6.5.
double TweenState::Length() const { return passes == Tween::FOREVER ? ENDLESS : delay + seconds * passes; }

bool TweenState::Concerns(const Referable& asked) const {
    return (MovesValue() && target == Ref<const Referable>(asked)) ||
           std::ranges::any_of(entries, [&](const Entry& entry) { return entry.tween->Concerns(asked); });
}

/// Whether there were targets, and none is left.
bool TweenState::HasLostAll() const {
    if (MovesValue()) return !holder || isLeaving(*holder);
    bool hadAny = false;
    for (const Entry& entry : entries) {
        // Calls and waits have no target. They neither keep a sequence going nor end it, and a
        // sequence of nothing else runs on.
        if (!entry.tween->MovesValue() && entry.tween->entries.empty()) continue;
        if (!entry.tween->HasLostAll()) return false;
        hadAny = true;
    }
    return hadAny;
}

// The time includes the delay. Entries of a sequence that are over return at once, so they can be
// advanced again every frame.
void TweenState::Advance(double time) {
    if (isOver || time < delay) return;
    // Must come before Begin and Write, which use the holder without asking whether it is still
    // there. Neither onComplete nor onKill is called on this way out.
    if (HasLostAll()) return End();
    if (!hasBegun) Begin();
    const bool isAtEnd = time >= Length() - HAIR;
    if (MovesValue()) {
        Write(isAtEnd ? ENDLESS : time - delay);
    } else {
        // At the end the full length is passed on, not the measured time, which may be a hair
        // short of it.
        AdvanceEntries(isAtEnd ? seconds * passes : time - delay);
    }
    if (!isOver) Call(onUpdate);
    // The setter, an entry's call or onUpdate may have ended this tween, and then it must not
    // complete as well.
    if (isOver || !isAtEnd) return;
    // Ending comes before the call, so a Kill or Finish from within onComplete finds it over and
    // does nothing.
    End();
    Call(onComplete);
}

void TweenState::Begin() {
    hasBegun = true;
    if (!MovesValue()) return;
    // A sequence that starts again keeps what it started from the first time.
    if (!_knowsStart) ReadStart();
    _axesLeft = axes;
    // The newest is the last to begin, not the last made: a delayed tween takes its axes when its
    // delay is over. Entries of the same sequence are reached, too.
    tweens->ForAll([this](TweenState& other) { other.TakeOver(*this); });
}

void TweenState::ReadStart() {
    _knowsStart = true;
    property.get(*holder, property.key, &from.x);
    if (shape != Shape::LOOK_AT) return;
    // From here on it is a plain turn.
    const Vec3 direction = Normalised(Vec3(to) - static_cast<SceneObject&>(*holder).Position());
    // The point is replaced by a turn here, so this may run only once; _knowsStart sees to that.
    // Without a direction to face, the object keeps its turn.
    to = direction == Vec3(0) ? from : FromRotation(LookRotation(direction));
}

/// The newest writes: older ones keep only the axes that it leaves them.
void TweenState::TakeOver(const TweenState& newest) {
    for (const Entry& entry : entries) entry.tween->TakeOver(newest);
    if (this == &newest || !hasBegun || isOver || property.key != newest.property.key || holder != newest.holder)
        return;
    // If the older one has all axes (15) and the newest only Y (2), 13 is left. At 0 it writes no
    // more, but its time and its calls go on.
    _axesLeft &= ~newest.axes;
}

void TweenState::AdvanceEntries(double time) {
    // Brings every pass but the last to its end, even when one frame spans several. With three
    // passes of 1 second and a time of 2.5, passes 0 and 1 are completed and the third is run to
    // 0.5. A length of 0 would never leave the loop.
    while (seconds > 0 && time >= (_pass + 1) * seconds - HAIR && (passes == Tween::FOREVER || _pass + 1 < passes)) {
        RunEntries(seconds);
        // StartAgain would bring the entries of an ended sequence back to life.
        if (isOver) return;
        for (const Entry& entry : entries) entry.tween->StartAgain();
        ++_pass;
    }
    // An endless step makes the pass endless, too.
    RunEntries(_pass == 0 ? time : time - _pass * seconds);
}

void TweenState::RunEntries(double time) {
    for (std::size_t i = 0; i < entries.size() && !isOver; ++i) {
        // An entry may start a hair early, and its time is then raised to 0, as a negative one
        // would count as still delayed.
        if (time >= entries[i].at - HAIR) entries[i].tween->Advance(std::max(time - entries[i].at, 0.0));
    }
}

void TweenState::StartAgain() {
    hasBegun = isOver = false;
    _pass = 0;
    for (const Entry& entry : entries) entry.tween->StartAgain();
}

void TweenState::Write(double time) {
    if (!_axesLeft) return;
    // At the end the last pass decides the direction: there and back in two passes gives pass 1,
    // which is odd, and ends at the start; three passes end at the goal.
    int pass = passes - 1;
    float passed = 1;
    if (time != ENDLESS && seconds > 0) {
        const double whole = std::floor(time / seconds);
        // Only odd or even matters, and the remainder cannot outgrow an int however long an
        // endless tween runs.
        pass = static_cast<int>(std::fmod(whole, 2));
        passed = static_cast<float>(time / seconds - whole);
    }
    Vec4 value = ValueAt(isBackAndForth && pass % 2 != 0 ? 1 - passed : passed);
    // The numbers of a turn make sense only together, so a turn is written whole while any axis is
    // left. For other values the axes that are not its own are read afresh and written back
    // unchanged.
    if (!property.isRotation && _axesLeft != static_cast<int>(Axis::ALL)) {
        Vec4 present{0};
        property.get(*holder, property.key, &present.x);
        for (int i = 0; i < 4; ++i) {
            if (!(_axesLeft & (1 << i))) value[i] = present[i];
        }
    }
    property.set(*holder, property.key, &value.x);
}

Vec4 TweenState::ValueAt(float passed) const {
    const bool isOnTheWay = passed > 0 && passed < 1;
    // An ease is skipped at 0 and 1 to hit both exactly. A curve is asked there, too, and may end
    // elsewhere than at 1.
    const float moved = curve ? curve->At(passed) : isOnTheWay ? Eased(ease, passed) : passed;
    switch (shape) {
        case Shape::BY:
            // Scaling the degrees before making a turn of them keeps full turns: 720 goes round
            // twice, which a blend of two turns could not show.
            if (property.isRotation) return FromRotation(FromEuler(Vec3(to) * moved) * AsRotation(from));
            return from + to * moved;
        case Shape::PUNCH:
        case Shape::SHAKE:
            // Takes the plain share of time, so neither ease nor curve changes a punch or a shake.
            if (property.isRotation) return FromRotation(FromEuler(Swing(passed)) * AsRotation(from));
            return from + Vec4(Swing(passed), 0);
        case Shape::TO:
        case Shape::JUMP:
        case Shape::LOOK_AT:
            break;
    }
    // Rounding must not keep it from reaching its end.
    if (moved == 1) return to;
    if (property.isRotation) return FromRotation(glm::slerp(AsRotation(from), AsRotation(to), moved));
    Vec4 value = from + (to - from) * moved;
    if (shape == Shape::JUMP) {
        const float hops = moved * static_cast<float>(swings);
        const float part = hops - std::floor(hops);
        // A parabola that is 0 at both ends of a hop and 1 in its middle. With two hops, a quarter
        // of the way is the top of the first, and half the way is back on the line.
        value.y += height * 4 * part * (1 - part);
    }
    return value;
}

/// How far a punch or a shake is away from the start: not at all at its beginning and its end.
Vec3 TweenState::Swing(float passed) const {
    const int count = std::max(2, static_cast<int>(std::lround(swings * seconds)));
    const float along = passed * static_cast<float>(count);
    if (shape == Shape::PUNCH) {
        const float wave = std::sin(glm::pi<float>() * along) * (1 - passed);
        // Backward halves are scaled by the looseness. With 5 half swings, at 0.3 of the time the
        // wave is -0.7, and a looseness of 0.5 makes it -0.35.
        return Vec3(to) * (wave < 0 ? wave * looseness : wave);
    }
    const auto direction = [this](int number) {
        // Seeding by number gives a corner the same direction in every frame, without storing it.
        RandomGenerator random(seed + static_cast<std::uint64_t>(number) * 0x632be59bd9b4e019);
        const auto part = [&] { return static_cast<float>(random.Fraction() * 2 - 1); };
        return Normalised({part(), part(), part()});
    };
    const auto corner = [&](int number) {
        // Both outer corners are zero, so the shake starts and ends at the present value.
        if (number <= 0 || number >= count) return Vec3(0);
        // The sign changes from corner to corner, so that even without randomness it goes to and
        // fro.
        const Vec3 line = direction(0) * (number % 2 ? 1.0f : -1.0f);
        const float left = 1 - static_cast<float>(number) / static_cast<float>(count);
        return Normalised(glm::mix(line, direction(number), glm::clamp(looseness / 90, 0.0f, 1.0f))) * Vec3(to) * left;
    };
    const int number = static_cast<int>(along);
    return glm::mix(corner(number), corner(number + 1),
                    glm::smoothstep(0.0f, 1.0f, along - static_cast<float>(number)));
}

void TweenState::Call(const Callback<>& callback) const {
    if (callback && !_isSilent) callback.CallGuarded();
}

// Entries end with it, but without their own onComplete or onKill.
void TweenState::End() {
    isOver = true;
    BecomeGone();
    for (const Entry& entry : entries) entry.tween->End();
}

void TweenState::Kill() {
    if (isOver) return;
    End();
    Call(onKill);
}

void TweenState::Finish() {
    // An onUpdate may call Finish while Advance is still running below; the flag stops it from
    // going round again.
    if (isOver || _isFinishing) return;
    _isFinishing = true;
    const double length = Length();
    // If a call throws midway, the tween is still ended.
    if (length == ENDLESS || !Guarded("a tween", [&] { Advance(length); })) End();
}

void TweenState::FinishSilently() {
    Silence();
    Finish();
}

void TweenState::Silence() {
    _isSilent = true;
    for (const Entry& entry : entries) entry.tween->Silence();
}

// ---- all of them

Tweens& Tweens::Current() { return *tweens; }

TweenState& Tweens::Add() {
    _all.push_back(std::make_unique<TweenState>());
    return *_all.back();
}

std::unique_ptr<TweenState> Tweens::Take(const TweenState& tween) {
    // Its place stays, as somebody may be walking the list.
    const auto found =
        std::find_if(_all.rbegin(), _all.rend(), [&](const auto& other) { return other.get() == &tween; });
    // Leaves a null in the list, which ForAll passes over and Run clears away.
    return found == _all.rend() ? nullptr : std::move(*found);
}

void Tweens::Run() {
    ForAll([](TweenState& tween) {
        const double now = tween.isUnscaled ? Clock::UnscaledTime() : Clock::Time();
        // A tween that fails is ended, so it does not fail again each frame, and the others still
        // get their turn.
        if (!Guarded("a tween", [&] { tween.Advance(now - tween.startedAt); })) tween.End();
    });
    // Only here: anywhere else a tween that is over may still be inside one of its calls.
    std::erase_if(_all, [](const auto& tween) { return !tween || tween->isOver; });
}
