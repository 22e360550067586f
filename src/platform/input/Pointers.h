#pragma once

#include <vector>

#include "platform/base/Maths.h"
#include "platform/object/PointerEvent.h"
#include "platform/object/Ref.h"

class TouchSource;

/// Finds what lies under a point of the window.
class HitTester {
public:
    virtual ~HitTester() = default;

    struct Hits {
        /// What takes the touch: the topmost object there. None when the touch goes through to what lies behind.
        Ref<SceneObject> object;
        Vec3 worldPosition{0};
        /// Set by Pointers: the interface lets the touch through, to the world or to nothing.
        bool isInWorld = false;
        /// Such things come and go under a tapping finger: it means the next one, too.
        bool isTappedInARow = false;
        /// Lie above it and let presses through: they only hear of the touch's coming and going.
        std::vector<Ref<SceneObject>> passed;
    };
    /// In pixels from the window's lower left corner.
    virtual Hits HitTest(Vec2 position) = 0;
};

/// Turns touches into the pointer hooks of components.
///
/// A press goes to the nearest object, upwards from what was hit, with a component that has pointer hooks; a drag to
/// the nearest one with drag hooks. When a drag begins that another object takes, the pressed one gets its "up" and no
/// click: so a list can be scrolled by its buttons.
///
/// Many people tap twice, or go on tapping. What a tap has brought under the finger, or laid bare, takes no press from
/// those that follow without a pause, until there was time to notice it. After something that is tapped in a row, the
/// world takes none of them at all, and the next such thing takes them at once.
class Pointers {
public:
    enum class Place { INTERFACE, WORLD };
    /// The interface is asked before the world. The tester must outlive the run, or be removed.
    static void Add(HitTester& tester, Place place);
    static void Remove(HitTester& tester);

    /// Touches come from there for as long as it lives.
    static void UseSource(TouchSource& source);

    /// Switched off, nothing is pressed any more, and what was pressed is let go without a click.
    static void SetEnabled(bool isEnabled);
    static bool IsEnabled();

    /// What a touch there would reach.
    static HitTester::Hits HitTest(Vec2 position);
    /// How far a touch moves, in pixels, before it is a drag.
    static float DragThreshold();
    /// A finger has moved too far for a tap, however long it rests before or afterwards. Holds until all are lifted, so
    /// that a drag or a pinch taps nothing at its end.
    static bool HasMoved();
    /// Within so many seconds, two taps on one spot are a double tap.
    static constexpr double DOUBLE_TAP_SECONDS = 0.4;
    /// Inside OnPointerClick: the click is the second half of a double tap on the same object. The third in a row is
    /// none, since who goes on tapping means it.
    static bool IsSecondTap();

    /// For whoever takes touches past the game: a tap there has closed what lay over it.
    static void NoteTapElsewhere(Vec2 position);
    /// For a page that opens by itself: taps that were meant for the game do not answer it before it can be noticed.
    static void NoteArrival();
    /// For the frame loop: after the input was sampled.
    static void Dispatch();
};
