#pragma once

#include "platform/base/Colour.h"
#include "platform/base/Enum.h"
#include "platform/base/Maths.h"

/// Values that move along a curve. The time is not clamped, so the curves go on outside their duration, and some
/// overshoot within it; colours alone stay between start and end. A duration of 0 gives no number.
class Easing {
public:
    MEMBER_ENUM(EaseType, Linear, EaseIn, EaseOut, EaseInOut, EaseInSine, EaseOutSine, EaseInOutSine, EaseInExpo,
                EaseOutExpo, EaseInOutExpo, EaseInCircle, EaseOutCircle, EaseInOutCircle, EaseInElastic, EaseOutElastic,
                EaseInOutElastic, EaseInBack, EaseOutBack, EaseInOutBack, EaseInBounce, EaseOutBounce, EaseInOutBounce)
    MEMBER_ENUM(FadeType, None, In, Out, InOut)

    static float Ease(EaseType easing, float time, float duration, float start, float end);
    static Vec2 Ease(EaseType easing, float time, float duration, Vec2 start, Vec2 end);
    static Vec3 Ease(EaseType easing, float time, float duration, Vec3 start, Vec3 end);
    static Vec4 Ease(EaseType easing, float time, float duration, Vec4 start, Vec4 end);
    static Colour Ease(EaseType easing, float time, float duration, Colour start, Colour end);

    /// Goes to the maximum and back as often as there are cycles in the duration. A fade shortens the way along the
    /// curve, not its height. Without a duration or a cycle the value stays at the start.
    static float Wave(EaseType easing, float time, float duration, float start, float max, int cycles = 1,
                      FadeType fade = FadeType::None);
    static Vec2 Wave(EaseType easing, float time, float duration, Vec2 start, Vec2 max, int cycles = 1,
                     FadeType fade = FadeType::None);
    static Vec3 Wave(EaseType easing, float time, float duration, Vec3 start, Vec3 max, int cycles = 1,
                     FadeType fade = FadeType::None);
    static Vec4 Wave(EaseType easing, float time, float duration, Vec4 start, Vec4 max, int cycles = 1,
                     FadeType fade = FadeType::None);
    static Colour Wave(EaseType easing, float time, float duration, Colour start, Colour max, int cycles = 1,
                       FadeType fade = FadeType::None);

    static float FadeMultiplier(FadeType fade, float time, float duration);

private:
    static float CalculateTime(EaseType easing, float time, float duration);
    static bool WaveTransformTime(float& time, float& duration, int cycles, FadeType fade);
    template <class T>
    static T WaveBetween(EaseType easing, float time, float duration, T start, T max, int cycles, FadeType fade);
};
