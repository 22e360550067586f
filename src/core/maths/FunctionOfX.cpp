/*
 * Evaluates a sum of power terms and writes such a sum as text. Both take a term's power from its
 * whole or its float field, as the term's flag selects.
 */
#include "core/maths/FunctionOfX.h"

#include <algorithm>
#include <cmath>

#include "platform/io/NumberText.h"

namespace {

float PowerOf(const FunctionOfX::FunctionSegment& segment) {
    return segment._doUsePowerFloat ? segment._powerFloat : static_cast<float>(segment._powerInt);
}

bool sortSegmentByPower(const FunctionOfX::FunctionSegment& a, const FunctionOfX::FunctionSegment& b) {
    return PowerOf(a) > PowerOf(b);
}

}  // namespace

float FunctionOfX::Run(float forX) const {
    float sum = 0;
    for (const FunctionSegment& segment : _segments) {
        // Whole powers below 0 count as 0.
        const float power = segment._doUsePowerFloat ? segment._powerFloat : std::max(PowerOf(segment), 0.0f);
        // A constant is a term of power 0, for which pow gives 1 even when x is 0.
        sum += segment._multiplier * std::pow(forX, power);
    }
    return sum;
}

std::string FunctionOfX::MakeFunctionDescriptionString(std::vector<FunctionSegment>& segments) {
    if (segments.empty()) return "0";
    // Stable, so terms of equal power keep their order; they are not added together.
    std::ranges::stable_sort(segments, sortSegmentByPower);
    std::string text;
    for (std::size_t i = 0; i < segments.size(); ++i) {
        const FunctionSegment& segment = segments[i];
        const float power = PowerOf(segment);
        if (i > 0) text += segment._multiplier >= 0 ? " + " : " ";
        // Multipliers 1, -1 and 1 for powers 2, 1 and 0 give "x^2 -1x + 1"; a negative number
        // brings its own sign.
        if (segment._multiplier != 1 || power == 0) text += NumberText::Of(segment._multiplier);
        if (power != 0) text += "x";
        if (power != 0 && power != 1) {
            text += "^" + (segment._doUsePowerFloat ? NumberText::Of(power) : std::to_string(segment._powerInt));
        }
    }
    return text;
}
