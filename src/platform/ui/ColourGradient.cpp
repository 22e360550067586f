/*
 * Finds the first key beyond the asked place and blends towards it from the key before.
 */
#include "platform/ui/ColourGradient.h"

#include <algorithm>

Colour ColourGradient::At(float place) const {
    if (keys.empty()) return {};
    // Strictly beyond, so two keys at one place never make the division below one by zero.
    const auto next = std::ranges::find_if(keys, [place](const Key& key) { return key.at > place; });
    if (next == keys.begin()) return next->colour;
    const Key& last = *(next - 1);
    if (next == keys.end()) return last.colour;
    return Blend(last.colour, next->colour, (place - last.at) / (next->at - last.at));
}
