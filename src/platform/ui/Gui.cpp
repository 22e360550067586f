/*
 * Collects panels in a list while components call for them, answers clicks at once from the
 * current touches, and paints the list later. Begin empties the list once per frame. BeginArea and
 * BeginList push onto a stack that End pops, and Add shifts and cuts each item by the innermost
 * entry. Colours and the enabled flag are read when an item is added, so they must be set before
 * it.
 */
#include "platform/ui/Gui.h"

#include <algorithm>
#include <vector>

#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Pointers.h"
#include "platform/input/Screen.h"
#include "platform/ui/TextField.h"
#include "platform/ui/paint/Painter.h"

namespace {
constexpr float MARGIN = 6;

// Without an overlap a length becomes 0 rather than negative: 0 to 100 and 150 to 200 give left
// 150 and width 0. Paint skips such items.
Rect Cut(const Rect& a, const Rect& b) {
    const float left = std::max(a.x, b.x), top = std::max(a.y, b.y);
    return {left, top, std::max(std::min(a.x + a.width, b.x + b.width) - left, 0.0f),
            std::max(std::min(a.y + a.height, b.y + b.height) - top, 0.0f)};
}
Rect Window() { return {0, 0, Screen::Size().x, Screen::Size().y}; }
// Touches count y from the lower edge, panels from the upper one.
Vec2 FromTop(Vec2 position) { return {position.x, Screen::Size().y - position.y}; }

std::string WithTagsOf(const GuiStyle& style, std::string_view text) {
    const std::string shown = style.isRich ? std::string(text) : ::TextField::WithoutTags(text);
    return style.isMonospaced ? "<mono>" + shown : shown;
}

/// Neither letters nor tags are cut in the middle.
void EraseLast(std::string& text) {
    while (!text.empty() && (text.back() & 0xC0) == 0x80) text.pop_back();
    // The loop has removed the trailing bytes of a UTF-8 character; this takes its first byte, or
    // a plain letter.
    if (!text.empty()) text.pop_back();
}
}  // namespace

struct Gui::State {
    struct Item {
        Rect rect, seen;
        Colour background;
        bool takesPresses = false;
        TextLayout text;
    };
    struct Area {
        Vec2 corner{0};
        Rect seen;
        bool isList = false;
    };

    /// Kept from frame to frame, so that equal texts are not laid out again.
    std::vector<Item> items;
    // How many of the items belong to this frame. Those behind are left over for reuse and must
    // not be painted or pressed.
    std::size_t count = 0;
    std::vector<Area> areas;
    Colour colour, background;
    bool isEnabled = true;
    static constexpr int NO_FIELD = -1;
    int fields = 0, editedField = NO_FIELD;

    /// The window only hands over letters while somebody wants them.
    void Edit(int field) {
        editedField = field;
        Input::WantText(field != NO_FIELD);
    }
    void Begin() {
        // Has to come before the fields are counted anew: if field 2 was edited but the last frame
        // had just 0 and 1, the editing ends here.
        if (editedField >= fields) Edit(NO_FIELD);  // its panel has gone
        count = 0;
        areas.clear();
        colour = background = {};
        isEnabled = true;
        fields = 0;
    }
    // A copy, so it stays valid while BeginArea pushes onto the same vector.
    Area Around() const { return areas.empty() ? Area{.seen = Window()} : areas.back(); }

    Item& Add(Rect rect, std::string_view text, const Style& style, bool takesPresses) {
        // The list grows but does not shrink. Growing may move the items, so a returned reference
        // holds only until the next Add.
        if (count == items.size()) items.emplace_back();
        Item& item = items[count++];
        const Area around = Around();
        item.rect = {rect.x + around.corner.x, rect.y + around.corner.y, rect.width, rect.height};
        item.seen = Cut(item.rect, around.seen);
        item.background = style.background * background * colour;
        item.takesPresses = takesPresses;
        const auto align = [](float share) {
            return share == 0 ? TextBox::Align::START : share == 1 ? TextBox::Align::END : TextBox::Align::MIDDLE;
        };
        const Vec2 share = ShareOf(style.alignment);
        Colour letters = style.textColour * colour;
        if (!isEnabled) letters.a *= 0.5f;
        item.text.Set(WithTagsOf(style, text), {.size = style.fontSize, .colour = letters},
                      {.width = std::max(rect.width - 2 * MARGIN, 1.0f),
                       .height = std::max(rect.height - 2 * MARGIN, 1.0f),
                       .fit = TextFit::WRAP,
                       .horizontal = align(share.x),
                       .vertical = align(1 - share.y)});
        return item;
    }

    /// Whether a touch that began there ended there now.
    bool IsClicked(const Item& item) const {
        // Both the start and the end must lie in the part that can be seen. Inside a list, a touch
        // that moved past the drag threshold was scrolling and is no click; elsewhere it may
        // wander as long as it ends on the item.
        return isEnabled && std::ranges::any_of(Input::Touches(), [&](const Touch& touch) {
                   const bool hasMoved = glm::distance(touch.start, touch.position) > Pointers::DragThreshold();
                   return touch.phase == Touch::Phase::ENDED && item.seen.Contains(FromTop(touch.start)) &&
                          item.seen.Contains(FromTop(touch.position)) && !(hasMoved && Around().isList);
               });
    }
};

Gui::State& Gui::Current() {
    static PerRun<State> state;
    return state;
}

// A class of its own, since the frame's steps may not name what is private.
struct Gui::Steps {
    /// The last thing before the components' turn.
    static inline const FrameStep begin{App::Phase::LAYOUT, [] { Current().Begin(); }, 1000};
};

void Gui::Label(Rect rect, std::string_view text, const Style& style) { Current().Add(rect, text, style, false); }
void Gui::Box(Rect rect, std::string_view text, const Style& style) { Current().Add(rect, text, style, true); }
bool Gui::Button(Rect rect, std::string_view text, const Style& style) {
    return Current().IsClicked(Current().Add(rect, text, style, true));
}

std::string Gui::TextField(Rect rect, const std::string& text, const Style& style) {
    State& state = Current();
    // A field is known by its place in the order of calls, so it is counted even while it is not
    // edited or is disabled. A field that appears before it in a later frame takes over its
    // number.
    const int field = state.fields++;
    std::string now = text;
    if (state.editedField == field && state.isEnabled) {
        // New letters are added before the keys are looked at, so Backspace in the same frame
        // removes the last of them.
        now += Input::Text();
        for (const std::string& key : Input::KeysGoneDown()) {
            if (key == "Backspace") EraseLast(now);
            if (key == "Return") state.Edit(State::NO_FIELD);
        }
    }
    Style plain = style;
    // Tags that the player types are shown as they stand.
    plain.isRich = false;
    // The stroke that marks the end is part of the shown text alone and does not get into the
    // answer.
    if (state.IsClicked(state.Add(rect, state.editedField == field ? now + "|" : now, plain, true))) state.Edit(field);
    return now;
}

void Gui::BeginArea(Rect rect) {
    State& state = Current();
    const State::Area around = state.Around();
    // Turned into window pixels here, since Add only looks at the innermost area.
    rect = {rect.x + around.corner.x, rect.y + around.corner.y, rect.width, rect.height};
    // An area within a list passes isList on, so that dragging across its buttons still scrolls.
    state.areas.push_back({{rect.x, rect.y}, Cut(rect, around.seen), around.isList});
}

Vec2 Gui::BeginList(Rect rect, Vec2 scrolled, Vec2 contentSize) {
    State& state = Current();
    // Added before the area is opened, so it lies behind the contents and takes presses in the
    // gaps between them.
    state.Add(rect, {}, LABEL, true);
    BeginArea(rect);
    State::Area& area = state.areas.back();
    area.isList = true;
    for (const Touch& touch : Input::Touches()) {
        // Judged by where the touch began, so a drag goes on after the finger leaves the list. A
        // finger moving up brings later content into view.
        if (area.seen.Contains(FromTop(touch.start))) scrolled += Vec2(-touch.delta.x, touch.delta.y);
    }
    if (area.seen.Contains(FromTop(Input::PointerPosition()))) scrolled.y -= Input::Wheel() * 60;
    // Content 500 high in a list of 300 scrolls from 0 to 200; content that fits does not scroll.
    scrolled = glm::clamp(scrolled, Vec2(0), glm::max(contentSize - Vec2(rect.width, rect.height), Vec2(0)));
    // Only the corner moves. What can be seen stays, so the contents slide beneath a fixed frame.
    area.corner -= scrolled;
    return scrolled;
}

void Gui::End() {
    // One End too many does nothing.
    if (!Current().areas.empty()) Current().areas.pop_back();
}

void Gui::SetColour(Colour colour) { Current().colour = colour; }
Colour Gui::GetColour() { return Current().colour; }
void Gui::SetBackground(Colour colour) { Current().background = colour; }
Colour Gui::Background() { return Current().background; }
void Gui::SetEnabled(bool isEnabled) { Current().isEnabled = isEnabled; }
bool Gui::IsEnabled() { return Current().isEnabled; }

Vec2 Gui::Measure(std::string_view text, const Style& style, float width) {
    const TextLayout layout(WithTagsOf(style, text), {.size = style.fontSize});
    // The width includes the margins, as in Add, and they are added to the result again. A width
    // of 0 or less asks for a single line.
    return layout.PreferredSize(width > 0 ? std::max(width - 2 * MARGIN, 1.0f) : 0) + 2 * MARGIN;
}

void Gui::Paint(Painter& painter) {
    State& state = Current();
    if (state.count == 0) return;
    painter.SetCanvas(Painter::FlatCanvas(Window()));
    for (std::size_t i = 0; i < state.count; ++i) {
        const State::Item& item = state.items[i];
        if (item.seen.width <= 0 || item.seen.height <= 0) continue;
        painter.PushClip(item.seen);
        if (item.background.a > 0) painter.Draw(Shape{.rect = item.rect, .corners = 6, .fill = item.background});
        painter.Draw(item.text, {item.rect.x + MARGIN, item.rect.y + MARGIN});
        painter.PopClip();
    }
}

bool Gui::Takes(Vec2 position) {
    const State& state = Current();
    // Looks at what was added since the last Begin; labels let the press through.
    return std::any_of(
        state.items.begin(), state.items.begin() + static_cast<std::ptrdiff_t>(state.count),
        [&](const State::Item& item) { return item.takesPresses && item.seen.Contains(FromTop(position)); });
}
