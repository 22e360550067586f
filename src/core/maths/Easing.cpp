/*
 * Maps a time to a value between two ends along a chosen curve. The Ease overloads add the curve's
 * share of the distance to the start, except for colours, which are blended. The Wave overloads go
 * through WaveBetween, which folds the time into a single rise and then eases as usual, so the way
 * back is the rise run backwards.
 */
#include "core/maths/Easing.h"

#include <cmath>

#include "platform/base/Ease.h"

float Easing::CalculateTime(EaseType easing, float t, float d) {
    // Pins only the last number; the cast below also needs both lists in the same order.
    static_assert(static_cast<int>(EaseType::EaseInOutBounce) == static_cast<int>(::Ease::IN_OUT_BOUNCE));
    const bool isKnown = easing >= EaseType::Linear && easing <= EaseType::EaseInOutBounce;
    return Eased(isKnown ? static_cast<::Ease>(easing) : ::Ease::LINEAR, t / d);
}

float Easing::FadeMultiplier(FadeType fade, float time, float duration) {
    switch (fade) {
        case FadeType::In:
            return time / duration;
        case FadeType::Out:
            return 1 - time / duration;
        case FadeType::InOut:
            // With a duration of 4 this is 0.5 at time 1, 1 at time 2 and 0.5 again at time 3.
            return 2 * time < duration ? 2 * time / duration : 2 - 2 * time / duration;
        case FadeType::None:
            break;
    }
    return 1;
}

/// Turns the time into the time along one rise, and the duration into that of the rise.
bool Easing::WaveTransformTime(float& time, float& duration, int cycles, FadeType fade) {
    // Worded so that a NaN duration fails as well; time and duration are then left unchanged.
    if (!(duration > 0) || cycles < 1) return false;
    // Taken before the duration is cut, since the fade spans all cycles together.
    const float multiplier = FadeMultiplier(fade, time, duration);
    duration /= static_cast<float>(cycles);
    const float half = duration * 0.5f;
    // Time 3.5 of duration 4 with 2 cycles: a cycle lasts 2, the remainder is 1.5, and the fold
    // below makes it 0.5 in a rise lasting 1. FadeType::Out then multiplies by 0.125, which leaves
    // 0.0625.
    if (time >= duration) time = std::fmod(time, duration);
    if (time > half) time = duration - time;
    duration = half;
    time *= multiplier;
    return true;
}

// The condition runs first and rewrites these by-value copies, so Ease gets the folded time and
// the length of the rise.
template <class T>
T Easing::WaveBetween(EaseType easing, float time, float duration, T start, T max, int cycles, FadeType fade) {
    return WaveTransformTime(time, duration, cycles, fade) ? Ease(easing, time, duration, start, max) : start;
}

float Easing::Ease(EaseType easing, float time, float duration, float start, float end) {
    return start + (end - start) * CalculateTime(easing, time, duration);
}
Vec2 Easing::Ease(EaseType easing, float time, float duration, Vec2 start, Vec2 end) {
    return start + (end - start) * CalculateTime(easing, time, duration);
}
Vec3 Easing::Ease(EaseType easing, float time, float duration, Vec3 start, Vec3 end) {
    return start + (end - start) * CalculateTime(easing, time, duration);
}
Vec4 Easing::Ease(EaseType easing, float time, float duration, Vec4 start, Vec4 end) {
    return start + (end - start) * CalculateTime(easing, time, duration);
}
Colour Easing::Ease(EaseType easing, float time, float duration, Colour start, Colour end) {
    return Blend(start, end, CalculateTime(easing, time, duration));
}

float Easing::Wave(EaseType easing, float time, float duration, float start, float max, int cycles, FadeType fade) {
    return WaveBetween(easing, time, duration, start, max, cycles, fade);
}
Vec2 Easing::Wave(EaseType easing, float time, float duration, Vec2 start, Vec2 max, int cycles, FadeType fade) {
    return WaveBetween(easing, time, duration, start, max, cycles, fade);
}
Vec3 Easing::Wave(EaseType easing, float time, float duration, Vec3 start, Vec3 max, int cycles, FadeType fade) {
    return WaveBetween(easing, time, duration, start, max, cycles, fade);
}
Vec4 Easing::Wave(EaseType easing, float time, float duration, Vec4 start, Vec4 max, int cycles, FadeType fade) {
    return WaveBetween(easing, time, duration, start, max, cycles, fade);
}
Colour Easing::Wave(EaseType easing, float time, float duration, Colour start, Colour max, int cycles, FadeType fade) {
    return WaveBetween(easing, time, duration, start, max, cycles, fade);
}
