#pragma once

#include "platform/object/Callback.h"

/// What services found out in the background. The game hears of it at the beginning of a frame, never in between.
class Answers {
public:
    /// In the first frame that is so many seconds away; with 0, in the next one. Frames stand still while the game
    /// does.
    static void After(double seconds, Callback<> answer);
};
