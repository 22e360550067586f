#pragma once

#include "platform/base/Enum.h"

/// How a movement speeds up and slows down. BACK and ELASTIC go past their end for a while, BOUNCE falls back from it.
ENUM(Ease, LINEAR, IN, OUT, IN_OUT, IN_SINE, OUT_SINE, IN_OUT_SINE, IN_EXPO, OUT_EXPO, IN_OUT_EXPO, IN_CIRCLE,
     OUT_CIRCLE, IN_OUT_CIRCLE, IN_ELASTIC, OUT_ELASTIC, IN_OUT_ELASTIC, IN_BACK, OUT_BACK, IN_OUT_BACK, IN_BOUNCE,
     OUT_BOUNCE, IN_OUT_BOUNCE, OUT_CUBIC)

/// The part of the way that is done when so much of the time has passed, both 0 to 1. Outside of that the curves go on.
float Eased(Ease ease, float passed);
