/*
 * Checks that a recorded touch is played back at the matching place in a window of another size,
 * and that malformed window lines are refused.
 */
#include "app/Recording.h"

#include <gmock/gmock.h>

#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/input/TouchScript.h"
#include "platform/io/Text.h"

namespace {
TEST(RecordingTest, HitsTheSamePlacesInAWindowOfAnotherSize) {
    TouchScript touched;
    touched.Record({.kind = DisplayEvent::Kind::POINTER_DOWN, .position = {135, 240}}, 0);
    const auto play = [](const std::string& text) {
        App app;
        Screen::Set({1080, 1920});
        Recording recording;
        for (const std::string_view line : Text::Split(text, '\n')) EXPECT_TRUE(line.empty() || recording.Add(line));
        TouchScript touches;
        recording.AddTo(touches);
        touches.Play(0);
        app.Frame(0.03);
        return Input::Touches().back().position;
    };
    // The window is twice as large, so x 135 becomes 270. The height 240 becomes 480 and is
    // counted from the opposite edge: 1920 - 480 = 1440. Without a size nothing is scaled: 1920 -
    // 240 = 1680.
    EXPECT_EQ(play(Recording::Text(touched, {540, 960})), Vec2(270, 1440));
    EXPECT_EQ(play(touched.Text()), Vec2(135, 1680)) << "one that does not tell its size";
    for (const char* wrong : {"window", "window 540", "window 0 960", "window a b"})
        EXPECT_FALSE(Recording().Add(wrong)) << wrong;
}
}  // namespace
