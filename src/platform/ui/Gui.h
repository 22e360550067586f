#pragma once

#include <string>
#include <string_view>

#include "platform/base/Colour.h"
#include "platform/base/Maths.h"
#include "platform/ui/Alignment.h"

class Painter;

struct GuiStyle {
    float fontSize = 30;
    Colour textColour{};
    Colour background{0, 0, 0, 0};
    Alignment alignment = Alignment::TOP_LEFT;
    /// Off: tags are shown as they stand.
    bool isRich = true;
    /// All characters are equally wide, so that blanks make columns.
    bool isMonospaced = false;
};

/// Plain panels for those who make the game. A component tells in its OnGui what there is, anew in every frame, and
/// learns at once what was pressed. They lie over all canvases, take the presses there, and work whatever the game has
/// switched off.
///
/// Places are pixels from the window's upper left corner, or from that of the area or list around them.
class Gui {
public:
    using Style = GuiStyle;
    static constexpr Style LABEL{};
    static constexpr Style BOX{.background = {0.1f, 0.1f, 0.1f, 0.75f}};
    static constexpr Style BUTTON{.background = {0.25f, 0.25f, 0.28f, 0.95f}, .alignment = Alignment::MIDDLE};

    static void Label(Rect rect, std::string_view text, const Style& style = LABEL);
    static void Box(Rect rect, std::string_view text = {}, const Style& style = BOX);
    /// Whether it was pressed and let go.
    static bool Button(Rect rect, std::string_view text, const Style& style = BUTTON);
    /// The text as the player has changed it.
    static std::string TextField(Rect rect, const std::string& text, const Style& style = BOX);

    /// What follows, up to the next End, lies in this rectangle and is cut off at its edges.
    static void BeginArea(Rect rect);
    /// The same for more than fits in. Answers how far it is scrolled now; to be handed over in the next frame.
    static Vec2 BeginList(Rect rect, Vec2 scrolled, Vec2 contentSize);
    static void End();

    // These hold for what follows in the frame.
    /// Multiplies all colours.
    static void SetColour(Colour colour);
    static Colour GetColour();
    /// Multiplies what lies behind texts.
    static void SetBackground(Colour colour);
    static Colour Background();
    static void SetEnabled(bool isEnabled);
    static bool IsEnabled();

    /// Of a text in one line, or broken to a width.
    static Vec2 Measure(std::string_view text, const Style& style = LABEL, float width = 0);

    /// After all canvases.
    static void Paint(Painter& painter);
    /// Whether a press at this pixel, counted from the lower left corner, is meant for a panel.
    static bool Takes(Vec2 position);

private:
    struct State;
    struct Steps;
    static State& Current();
};
