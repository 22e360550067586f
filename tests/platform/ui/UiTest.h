/*
 * Gives UI tests a screen of 1080 by 1920 with one canvas, builds elements from frames that count
 * from the upper left corner, and feeds input in the same units. Box() turns such a frame into
 * offsets with y up, and FrameOf() leads back from an element to its frame. Problems in the log
 * fail the test when it ends.
 */
#pragma once

#include <gmock/gmock.h>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"

/// An empty canvas in a window where one pixel is one unit.
class UiTest : public testing::Test {
protected:
    UiTest() {
        Screen::Set({1080, 1920});
        canvas = SceneObject::Make("Canvas").Add<Canvas>();
    }
    ~UiTest() override { EXPECT_EQ(log.Problems(), ""); }

    /// With its upper left corner there, y down.
    static UiRect& Box(const char* name, Rect frame, SceneObject& parent) {
        auto& rect = SceneObject::Make(name, &parent).Add<UiRect>();
        // The offsets have y up: {100, 50, 300, 200} becomes (100, -250) and (400, -50).
        rect.SetOffsets({frame.x, -frame.y - frame.height}, {frame.x + frame.width, -frame.y});
        return rect;
    }
    UiRect& Box(const char* name, Rect frame) { return Box(name, frame, canvas->Object()); }
    template <class T>
    T& Make(const char* name, Rect frame) {
        return Box(name, frame).Object().template Add<T>();
    }
    template <class T>
    T& Make(const char* name, Rect frame, SceneObject& parent) {
        return Box(name, frame, parent).Object().template Add<T>();
    }

    /// Where an element is in its parent: from the upper left corner, y down, whole units.
    static Rect FrameOf(const UiRect& rect) {
        // The element needs a parent, which is used here unchecked.
        const Rect parent = rect.Parent()->LocalRect(), own = rect.BoundsIn(rect.Parent()->Object());
        return {std::round(own.x - parent.x), std::round(parent.y + parent.height - own.y - own.height),
                std::round(own.width), std::round(own.height)};
    }

    void Feed(DisplayEvent::Kind kind, Vec2 place) { Input::Feed({.kind = kind, .position = place}); }
    /// Places are canvas units from the upper left corner.
    void Tap(Vec2 place) {
        // Down and up get a frame each, so the press is seen before its release.
        Feed(DisplayEvent::Kind::POINTER_DOWN, place);
        app.Frame(0.02);
        Feed(DisplayEvent::Kind::POINTER_UP, place);
        app.Frame(0.02);
    }
    void Drag(Vec2 from, Vec2 to, int frames = 10) {
        Feed(DisplayEvent::Kind::POINTER_DOWN, from);
        app.Frame(0.02);
        for (int i = 1; i <= frames; ++i) {
            // The last step has i == frames and lands on the end. Fewer frames make a faster
            // finger.
            Feed(DisplayEvent::Kind::POINTER_MOVE,
                 from + (to - from) * (static_cast<float>(i) / static_cast<float>(frames)));
            app.Frame(0.02);
        }
        Feed(DisplayEvent::Kind::POINTER_UP, to);
        app.Frame(0.02);
    }

    // Declared before the app, so it exists when the app is built and outlasts it.
    LogCapture log;
    App app;
    Ref<Canvas> canvas;
};

// GoogleTest calls this to show a frame in a failure, as "0,0 300x300".
inline void PrintTo(const Rect& rect, std::ostream* out) {
    *out << rect.x << "," << rect.y << " " << rect.width << "x" << rect.height;
}
