#pragma once

#include <optional>

#include "platform/base/Maths.h"

/// The window, or the phone's screen, as the game sees it; without a display one is made up.
class Screen {
public:
    /// In pixels.
    static Vec2 Size();
    /// Free of notches and rounded corners: pixels from the lower left corner.
    static Rect SafeArea();
    /// Counts up whenever one of them changes.
    static int Version();

    /// Asks for a window of this size. It counts at once, until the window tells what it has become.
    static void RequestSize(Vec2 size);

    // For whoever owns the window, before the frame begins.
    static std::optional<Vec2> TakeRequestedSize();
    static void Set(Vec2 size);
    static void Set(Vec2 size, Rect safeArea);
};
