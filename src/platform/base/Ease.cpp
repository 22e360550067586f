#include "platform/base/Ease.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float PI = 3.1415927f;

bool IsAtEnd(float u) { return std::abs(1 - u) < 1e-6f; }

/// Outside the duration the circle has no height. It stays at its end there, so that whoever runs a little past
/// the duration still gets a number.
float Root(float square) { return std::sqrt(std::max(square, 0.0f)); }

float Swing(float u, float period) { return std::sin((u / period - 0.25f) * 2 * PI); }

float OutBounce(float u) {
    const auto hop = [u](float middle, float height) { return 7.5625f * (u - middle) * (u - middle) + height; };
    if (u < 0.36363637f) return hop(0, 0);
    if (u < 0.72727275f) return hop(0.54545456f, 0.75f);
    if (u < 0.9090909f) return hop(0.8181818f, 0.9375f);
    return hop(0.95454544f, 0.984375f);
}

}  // namespace

float Eased(Ease ease, float u) {
    const float v = 2 * u;
    switch (ease) {
        case Ease::LINEAR:
            return u;
        case Ease::IN:
            return u * u;
        case Ease::OUT:
            return -u * (u - 2);
        case Ease::IN_OUT:
            return v < 1 ? 0.5f * v * v : -0.5f * ((v - 1) * (v - 3) - 1);
        case Ease::IN_SINE:
            return 1 - std::cos(u * PI / 2);
        case Ease::OUT_SINE:
            return std::sin(u * PI / 2);
        case Ease::IN_OUT_SINE:
            return -0.5f * (std::cos(u * PI) - 1);
        case Ease::IN_EXPO:
            return u == 0 ? 0 : std::exp2(10 * (u - 1));
        case Ease::OUT_EXPO:
            return IsAtEnd(u) ? 1 : 1 - std::exp2(-10 * u);
        case Ease::IN_OUT_EXPO:
            if (u == 0) return 0;
            if (IsAtEnd(u)) return 1;
            return v < 1 ? 0.5f * std::exp2(10 * (v - 1)) : 0.5f * (2 - std::exp2(-10 * (v - 1)));
        case Ease::IN_CIRCLE:
            return 1 - Root(1 - u * u);
        case Ease::OUT_CIRCLE:
            return u >= 1 ? 1 : Root(1 - (u - 1) * (u - 1));
        case Ease::IN_OUT_CIRCLE:
            if (u >= 1) return 1;
            return v < 1 ? -0.5f * (Root(1 - v * v) - 1) : 0.5f * (Root(1 - (v - 2) * (v - 2)) + 1);
        case Ease::IN_ELASTIC:
            if (u == 0 || IsAtEnd(u)) return u == 0 ? 0 : 1;
            return -std::exp2(10 * (u - 1)) * Swing(u - 1, 0.3f);
        case Ease::OUT_ELASTIC:
            if (u == 0 || IsAtEnd(u)) return u == 0 ? 0 : 1;
            return std::exp2(-10 * u) * Swing(u, 0.3f) + 1;
        case Ease::IN_OUT_ELASTIC: {
            if (u == 0 || IsAtEnd(u)) return u == 0 ? 0 : 1;
            const float w = v - 1;
            const float wave = Swing(w, 0.45f);
            return w < 0 ? -0.5f * std::exp2(10 * w) * wave : std::exp2(-10 * w) * wave * 0.5f + 1;
        }
        case Ease::IN_BACK:
            return u * u * (2.70158f * u - 1.70158f);
        case Ease::OUT_BACK: {
            const float w = u - 1;
            return w * w * (2.70158f * w + 1.70158f) + 1;
        }
        case Ease::IN_OUT_BACK: {
            if (v < 1) return 0.5f * v * v * (3.5949094f * v - 2.5949094f);
            const float w = v - 2;
            return 0.5f * (w * w * (3.5949094f * w + 2.5949094f) + 2);
        }
        case Ease::IN_BOUNCE:
            return 1 - OutBounce(1 - u);
        case Ease::OUT_BOUNCE:
            return OutBounce(u);
        case Ease::IN_OUT_BOUNCE:
            return u < 0.5f ? 0.5f * (1 - OutBounce(1 - v)) : 0.5f * OutBounce(v - 1) + 0.5f;
        case Ease::OUT_CUBIC:
            return 1 - (1 - u) * (1 - u) * (1 - u);
    }
    return u;
}
