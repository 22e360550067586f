#include "core/maths/Easing.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr float PI = 3.1415927f;
constexpr float HALF_PI = 1.5707964f;
constexpr float TWO_PI = 6.2831855f;

bool IsNearly(float a, float b) {
    const float floor = 8 * std::numeric_limits<float>::denorm_min();
    return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), floor);
}

/// Outside the duration the circle has no height. It stays at its end there, so that whoever runs a little past
/// the duration still gets a number.
float Root(float square) { return std::sqrt(std::max(square, 0.0f)); }

}  // namespace

float Easing::CalculateTime(EaseType easing, float t, float d) {
    const float u = t / d;
    const float v = t / (d * 0.5f);
    switch (easing) {
        case EaseType::Linear:
            return u;
        case EaseType::EaseIn:
            return u * u;
        case EaseType::EaseOut:
            return -u * (u - 2);
        case EaseType::EaseInOut:
            return v < 1 ? 0.5f * v * v : -0.5f * ((v - 1) * (v - 3) - 1);
        case EaseType::EaseInSine:
            return 1 - std::cos(u * HALF_PI);
        case EaseType::EaseOutSine:
            return std::sin(u * HALF_PI);
        case EaseType::EaseInOutSine:
            return -0.5f * (std::cos(u * PI) - 1);
        case EaseType::EaseInExpo:
            return IsNearly(t, 0) ? 0 : std::exp2(10 * (u - 1));
        case EaseType::EaseOutExpo:
            return IsNearly(t, d) ? 1 : 1 - std::exp2(-10 * u);
        case EaseType::EaseInOutExpo:
            if (IsNearly(t, 0)) return 0;
            if (IsNearly(t, d)) return 1;
            return v < 1 ? 0.5f * std::exp2(10 * (v - 1)) : 0.5f * (2 - std::exp2(-10 * (v - 1)));
        case EaseType::EaseInCircle:
            return -(Root(1 - u * u) - 1);
        case EaseType::EaseOutCircle:
            return Root(1 - (u - 1) * (u - 1));
        case EaseType::EaseInOutCircle:
            return v < 1 ? -0.5f * (Root(1 - v * v) - 1) : 0.5f * (Root(1 - (v - 2) * (v - 2)) + 1);
        case EaseType::EaseInElastic: {
            if (IsNearly(t, 0)) return 0;
            if (IsNearly(u, 1)) return 1;
            const float p = d * 0.3f;
            const float w = u - 1;
            return -(std::exp2(10 * w) * std::sin((w * d - p * 0.25f) * TWO_PI / p));
        }
        case EaseType::EaseOutElastic: {
            if (IsNearly(t, 0)) return 0;
            if (IsNearly(u, 1)) return 1;
            const float p = d * 0.3f;
            return std::exp2(-10 * u) * std::sin((u * d - p * 0.25f) * TWO_PI / p) + 1;
        }
        case EaseType::EaseInOutElastic: {
            if (IsNearly(t, 0)) return 0;
            if (IsNearly(v, 2)) return 1;
            const float p = d * 0.45f;
            const float w = v - 1;
            const float wave = std::sin((w * d - p * 0.25f) * TWO_PI / p);
            return w < 0 ? -0.5f * std::exp2(10 * w) * wave : std::exp2(-10 * w) * wave * 0.5f + 1;
        }
        case EaseType::EaseInBack:
            return u * u * (2.70158f * u - 1.70158f);
        case EaseType::EaseOutBack: {
            const float w = u - 1;
            return w * w * (2.70158f * w + 1.70158f) + 1;
        }
        case EaseType::EaseInOutBack: {
            if (v < 1) return 0.5f * v * v * (3.5949094f * v - 2.5949094f);
            const float w = v - 2;
            return 0.5f * (w * w * (3.5949094f * w + 2.5949094f) + 2);
        }
        case EaseType::EaseInBounce:
            return EaseInBounce(t, d);
        case EaseType::EaseOutBounce:
            return EaseOutBounce(t, d);
        case EaseType::EaseInOutBounce:
            return t < d * 0.5f ? 0.5f * EaseInBounce(2 * t, d) : 0.5f * EaseOutBounce(2 * t - d, d) + 0.5f;
    }
    return u;
}

float Easing::EaseInBounce(float time, float duration) { return 1 - EaseOutBounce(duration - time, duration); }

float Easing::EaseOutBounce(float time, float duration) {
    const float u = time / duration;
    const auto hop = [u](float middle, float height) { return 7.5625f * (u - middle) * (u - middle) + height; };
    if (u < 0.36363637f) return hop(0, 0);
    if (u < 0.72727275f) return hop(0.54545456f, 0.75f);
    if (u < 0.9090909f) return hop(0.8181818f, 0.9375f);
    return hop(0.95454544f, 0.984375f);
}

float Easing::FadeMultiplier(FadeType fade, float time, float duration) {
    switch (fade) {
        case FadeType::In:
            return time / duration;
        case FadeType::Out:
            return 1 - time / duration;
        case FadeType::InOut:
            return 2 * time < duration ? 2 * time / duration : 2 - 2 * time / duration;
        case FadeType::None:
            break;
    }
    return 1;
}

/// Turns the time into the time along one rise, and the duration into that of the rise.
bool Easing::WaveTransformTime(float& time, float& duration, int cycles, FadeType fade) {
    if (!(duration > 0) || cycles < 1) return false;
    const float multiplier = FadeMultiplier(fade, time, duration);
    duration /= static_cast<float>(cycles);
    const float half = duration * 0.5f;
    if (time >= duration) time = std::fmod(time, duration);
    if (time > half) time = duration - time;
    duration = half;
    time *= multiplier;
    return true;
}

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
