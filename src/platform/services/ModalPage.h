#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/frame/App.h"
#include "platform/object/Callback.h"
#include "platform/ui/paint/TextLayout.h"

class Painter;

/// A page of the platform over the whole game: a board with a few buttons, each of which closes it. It takes touches
/// and the back key for itself, whatever the game has switched off.
class ModalPage final : public Modal {
public:
    enum class Face { MILK, PISTACHIO, LAVENDER, SKY, OAT };
    struct Button {
        std::string words;
        Face face = Face::MILK;
        /// Cannot be pressed before.
        int waitSeconds = 0;
    };
    struct Content {
        /// An emoji.
        std::string picture;
        std::string title, text;
        /// From top to bottom. The back key means the last one.
        std::vector<Button> buttons;
    };

    /// Opens at the beginning of the next frame. Once the game was told of the resume, it hears which button was
    /// pressed: the scripted one where there is one, after the script's time.
    static void Open(Content content, std::optional<int> scripted, Callback<int> onClosed);

    /// Paints the page that is open, if any. Between the painter's Begin and End, over everything.
    static void Paint(Painter& painter);

    ModalPage(Content content, std::optional<int> scripted, Callback<int> onClosed);
    ~ModalPage() override;
    bool Update(double seconds) override;
    void OnClosed() override;

private:
    /// In units of a canvas 1080 wide, y down.
    struct Places {
        Rect shown, board;
        float picture = 0, title = 0, text = 0;
        std::vector<Rect> buttons;
    };
    Places Arrange() const;
    bool CanBePressed(int button) const;
    int ButtonAt(Vec2 pixels) const;
    void FollowFinger();
    void Draw(Painter& painter) const;
    void DrawButton(Painter& painter, int button, Rect rect) const;

    Content _content;
    std::optional<int> _scripted, _pressed;
    Callback<int> _onClosed;
    TextLayout _picture, _title, _text;
    mutable std::vector<TextLayout> _words;
    double _age = 0;
    /// For so long the player had seen it when the present touches came, at least.
    double _secondsInSight = 0;
    bool _isInSight = false;
    /// The touch that went down on a button, and that button.
    long long _finger = -1;
    int _held = -1;
    bool _isHeldOver = false;
};
