/*
 * Runs a page over the game, from its first Update to the answer in OnClosed. Update takes the
 * input and settles which button was pressed, by finger, back key or script; Paint draws whichever
 * page openPage points to, and for a moment after closing only a fading shade. Arrange computes
 * the layout anew for drawing and for touches alike, so both agree even when the window changes
 * size.
 */
#include "platform/services/ModalPage.h"

#include <fmt/format.h>

#include <cmath>

#include "platform/base/PerRun.h"
#include "platform/frame/Clock.h"
#include "platform/input/Input.h"
#include "platform/input/Pointers.h"
#include "platform/input/Screen.h"
#include "platform/services/PlayerScript.h"
#include "platform/ui/paint/Painter.h"

namespace {
constexpr float WIDTH = 1080, HEIGHT = 1920;
constexpr float BOARD_WIDTH = 960, MARGIN = 72, GAP = 40, PICTURE_SIZE = 190, BUTTON_HEIGHT = 164, BUTTON_GAP = 28;
// 960 - 2 * 72 = 816 units for texts and buttons.
constexpr float INNER_WIDTH = BOARD_WIDTH - 2 * MARGIN, LONGEST_TEXT = 560;
constexpr double OPENING_SECONDS = 0.25, CLOSING_SECONDS = 0.25;
constexpr Colour INK = Colour::Hex(0x3E2217);

struct FaceColours {
    Colour top, bottom, lip, words;
};
// Indexed by ModalPage::Face, so the order must be that of the enum.
constexpr FaceColours FACES[] = {
    {Colour::Hex(0xFFFFFF), Colour::Hex(0xFFF2DC), Colour::Hex(0xDDBF98), INK},
    {Colour::Hex(0xB6EB82), Colour::Hex(0x85D253), Colour::Hex(0x4F9A2E), Colour::Hex(0x1F3D10)},
    {Colour::Hex(0xD0BDFF), Colour::Hex(0xAE92F7), Colour::Hex(0x7758C8), Colour::Hex(0x2C1763)},
    {Colour::Hex(0xC2E9FF), Colour::Hex(0x93D2F7), Colour::Hex(0x4C98C9), Colour::Hex(0x0E3A57)},
    {Colour::Hex(0xE6DCCE), Colour::Hex(0xDACEBF), Colour::Hex(0xBBAB98), Colour::Hex(0x5F4B3F)},
};

// Set by the page's first Update, not when it is made. It does not own the page, so OnClosed and
// the destructor both clear it.
PerRun<const ModalPage*> openPage;
/// In game time, which stands still while a page is open.
PerRun<std::optional<double>> lastClosedAt;

/// The whole window, in units of a canvas that shows the page.
Rect ShownArea() {
    // At least one pixel each way, since a window without a size would mean a division by zero.
    const Vec2 pixels = glm::max(Screen::Size(), Vec2(1));
    // The larger factor makes the whole page fit. A window of 1920 x 1080 has 0.5625 and 1.78: the
    // area becomes about 3413 x 1920 and begins at x = -1167, with the page in the middle.
    const Vec2 size = pixels * std::max(WIDTH / pixels.x, HEIGHT / pixels.y);
    return {(WIDTH - size.x) / 2, 0, size.x, size.y};
}

// Also sets the canvas and resets tint and grey, so it has to come before the rest of the page.
void DrawShade(Painter& painter, float strength) {
    const Rect area = ShownArea();
    painter.SetCanvas(Painter::FlatCanvas(area));
    painter.SetTint({});
    painter.SetGrey(0);
    painter.Draw(Shape{.rect = area, .fill = Colour::Hex(0x2E160E, 0.62f * strength)});
}

TextBox Box(float height, TextFit fit, int lines) {
    return {INNER_WIDTH, height, fit, TextBox::Align::MIDDLE, TextBox::Align::START, lines};
}
// Measured from where the text is drawn, including any space above its bounds.
float Bottom(const TextLayout& text) { return text.Bounds().y + text.Bounds().height; }
}  // namespace

void ModalPage::Open(Content content, std::optional<int> scripted, Callback<int> onClosed) {
    App::Current().Open(std::make_unique<ModalPage>(std::move(content), scripted, std::move(onClosed)));
}

void ModalPage::Paint(Painter& painter) {
    if (*openPage) return (*openPage)->Draw(painter);
    // The game may darken itself again for what the page has brought, and should not flash in between.
    if (!lastClosedAt->has_value()) return;
    // Game time did not run on while the page was open, so the fade starts at full strength. After
    // 0.1 seconds 0.6 of it is left.
    const double passed = Clock::UnscaledTime() - **lastClosedAt;
    if (passed < CLOSING_SECONDS) DrawShade(painter, static_cast<float>(1 - passed / CLOSING_SECONDS));
}

ModalPage::ModalPage(Content content, std::optional<int> scripted, Callback<int> onClosed)
    : _content(std::move(content)), _scripted(scripted), _onClosed(std::move(onClosed)) {
    _picture.Set(_content.picture, {.size = PICTURE_SIZE}, Box(0, TextFit::LINE, 1));
    _title.Set(_content.title, {.size = 76, .colour = INK, .isFat = true}, Box(200, TextFit::LABEL, 1));
    _text.Set(_content.text, {.size = 44, .colour = INK, .lineHeight = 1.25f}, Box(LONGEST_TEXT, TextFit::LABEL, 0));
    // One layout for each button, because DrawButton uses the button's index here.
    _words.resize(_content.buttons.size());
}

ModalPage::~ModalPage() {
    // Only its own entry: another page may have taken the place by now.
    if (*openPage == this) openPage = nullptr;
}

bool ModalPage::Update(double seconds) {
    if (*openPage != this) {
        openPage = this;
        // The game will not see where its touches end: it lets go of them now, without a click.
        const bool isEnabled = Pointers::IsEnabled();
        // Off and on again makes the game let go; afterwards the setting is as the game left it.
        Pointers::SetEnabled(false);
        Pointers::SetEnabled(isEnabled);
    }
    _age += seconds;
    // Also while a script answers: what is pressed now is not meant for the game.
    Input::Sample();
    if (_scripted) {
        // A script does not heed the buttons' waitSeconds, only its own time.
        if (_age >= PlayerScript::Seconds()) _pressed = _scripted;
    } else {
        FollowFinger();
        // Without buttons this is -1, which CanBePressed refuses. The back key, too, has to wait
        // until the last button can be pressed.
        const int last = static_cast<int>(_content.buttons.size()) - 1;
        if (Input::HasBackGoneDown() && CanBePressed(last)) _pressed = last;
    }
    // A slow game opens it several frames before the first picture.
    _secondsInSight += seconds;
    // The first drawn frame starts the count anew. It is advanced after FollowFinger, so touches
    // are judged by the time before this update.
    if (!_isInSight && App::Current().IsFrameDrawn()) {
        _isInSight = true;
        _secondsInSight = 0;
    }
    return _pressed.has_value();
}

void ModalPage::OnClosed() {
    // Cleared before the callback, which thus finds no page open.
    openPage = nullptr;
    *lastClosedAt = Clock::UnscaledTime();
    // A page that failed ends, too: the game waits for an answer.
    _onClosed(_pressed.value_or(static_cast<int>(_content.buttons.size()) - 1));
}

bool ModalPage::CanBePressed(int button) const {
    // Checks for -1, ButtonAt's "none", before it is used as an index.
    return button >= 0 && _age >= _content.buttons[static_cast<std::size_t>(button)].waitSeconds;
}

void ModalPage::FollowFinger() {
    for (const Touch& touch : Input::Touches()) {
        const int button = ButtonAt(touch.position);
        // The tap that opened the page may have been the first half of a double one.
        const bool isMeant = _secondsInSight > Pointers::DOUBLE_TAP_SECONDS;
        // Only one finger counts at a time, and it must go down on a button. While it is held,
        // others are ignored.
        if (touch.phase == Touch::Phase::BEGAN && isMeant && _held < 0 && CanBePressed(button)) {
            _finger = touch.id;
            _held = button;
        }
        if (_held < 0 || touch.id != _finger) continue;
        // The finger may slide off and come back; what matters is where it is lifted. Lifted
        // elsewhere, it presses nothing.
        _isHeldOver = button == _held;
        if (touch.phase != Touch::Phase::ENDED) continue;
        if (_isHeldOver) {
            _pressed = _held;
            Pointers::NoteTapElsewhere(touch.position);
        }
        _held = -1;
    }
}

ModalPage::Places ModalPage::Arrange() const {
    Places places;
    places.shown = ShownArea();
    places.picture = MARGIN;
    places.title = places.picture + Bottom(_picture) + GAP;
    places.text = places.title + Bottom(_title) + GAP;
    // Up to here y counts from the board's top, since the board's height is known only after the
    // last button.
    float y = places.text + Bottom(_text) + MARGIN;
    for (std::size_t i = 0; i < _content.buttons.size(); ++i, y += BUTTON_HEIGHT + BUTTON_GAP) {
        places.buttons.push_back({MARGIN, y, INNER_WIDTH, BUTTON_HEIGHT});
    }
    // The loop leaves one gap too many. With two buttons from y = 1000 it ends at 1384, and the
    // height is 1384 - 28 + 72 = 1428.
    const float height = y - BUTTON_GAP + MARGIN;
    places.board = {(WIDTH - BOARD_WIDTH) / 2, (places.shown.height - height) / 2, BOARD_WIDTH, height};
    // Only the buttons are moved to canvas coordinates, as ButtonAt needs them. Picture, title and
    // text stay relative to the board, and Draw adds its position.
    for (Rect& button : places.buttons) {
        button.x += places.board.x;
        button.y += places.board.y;
    }
    return places;
}

int ModalPage::ButtonAt(Vec2 pixels) const {
    const Places places = Arrange();
    const Vec2 screen = glm::max(Screen::Size(), Vec2(1));
    // Touches count y from the bottom, the canvas from the top: in a window 1920 high, a touch at
    // 480 lies at 1440 on the canvas.
    const Vec2 place{places.shown.x + pixels.x / screen.x * places.shown.width,
                     (1 - pixels.y / screen.y) * places.shown.height};
    for (std::size_t i = 0; i < places.buttons.size(); ++i) {
        const Rect& rect = places.buttons[i];
        // The right and lower edges do not belong to the button.
        if (place.x >= rect.x && place.x < rect.x + rect.width && place.y >= rect.y && place.y < rect.y + rect.height) {
            return static_cast<int>(i);
        }
    }
    return -1;
}

void ModalPage::Draw(Painter& painter) const {
    const Places places = Arrange();
    const auto opened = static_cast<float>(std::min(_age / OPENING_SECONDS, 1.0));
    DrawShade(painter, opened);

    const Rect& board = places.board;
    // Grows from 0.9 to 1, fast at first: halfway through it is already 0.9875. ButtonAt ignores
    // this and uses the final places.
    const float scale = 1 - 0.1f * std::pow(1 - opened, 3.0f);
    const Vec2 middle{board.x + board.width / 2, board.y + board.height / 2};
    // The shift by middle * (1 - scale) keeps the board's middle where it is while it grows.
    painter.SetTransform(Painter::Place(middle * (1 - scale), 0, Vec2(scale)));
    painter.Draw(Shape{.rect = board,
                       .corners = 64,
                       .fill = {Colour::Hex(0xFFF9EE), Colour::Hex(0xFDEFD9)},
                       .shadowColour = INK.WithAlpha(0.45f),
                       .shadowOffset = {0, 20},
                       .shadowBlur = 48});
    const float left = board.x + MARGIN;
    painter.Draw(_picture, {left, board.y + places.picture});
    painter.Draw(_title, {left, board.y + places.title});
    painter.Draw(_text, {left, board.y + places.text});
    for (std::size_t i = 0; i < places.buttons.size(); ++i) {
        DrawButton(painter, static_cast<int>(i), places.buttons[i]);
    }
}

void ModalPage::DrawButton(Painter& painter, int button, Rect rect) const {
    const auto index = static_cast<std::size_t>(button);
    const Button& content = _content.buttons[index];
    const bool isUsable = CanBePressed(button), isDown = _held == button && _isHeldOver;
    // A button that still has to wait looks like OAT, whatever its own face.
    const FaceColours& colours = FACES[static_cast<int>(isUsable ? content.face : Face::OAT)];
    // Pressed, the top sinks by 8 while the bottom edge stays.
    if (isDown) rect = {rect.x, rect.y + 8, rect.width, rect.height - 8};
    painter.Draw(Shape{.rect = rect,
                       .corners = 48,
                       .fill = colours.lip,
                       .shadowColour = INK.WithAlpha(0.28f),
                       .shadowOffset = {0, 8},
                       .shadowBlur = 16});
    // The face is 152 high either way, 164 - 12 or 156 - 4, so the words keep their size when
    // pressed. What remains below is the lip.
    rect.height -= isDown ? 4 : 12;
    painter.Draw(Shape{.rect = rect,
                       .corners = 48,
                       .fill = {colours.top, colours.bottom},
                       .crescent = 5,
                       .crescentColour = {1, 1, 1, 0.5f}});
    // Rounded up: with 5 seconds to wait and an age of 1.2 it says "(4)". It never says 0, since
    // the button is usable by then.
    const std::string words =
        isUsable ? content.words : fmt::format("{} ({:.0f})", content.words, std::ceil(content.waitSeconds - _age));
    _words[index].Set(words, {.size = 54, .colour = colours.words, .isFat = true},
                      {rect.width - 64, rect.height, TextFit::LABEL, TextBox::Align::MIDDLE, TextBox::Align::MIDDLE});
    painter.Draw(_words[index], {rect.x + 32, rect.y});
}
