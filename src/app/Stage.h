#pragma once

#include <memory>
#include <string>

#include "app/Options.h"

class App;
class Display;
class Painter;
class StillPicture;

/// Where the game is shown: a window, the same without one, or nothing at all. Brings input in and pictures out.
class Stage {
public:
    Stage(App& app, const Options& options);
    ~Stage();

    /// False where no window can be opened, or nothing can be drawn.
    bool HasDisplay() const { return _display != nullptr; }
    /// Hands the window's news to the game, and what the player touched to the record, as if the window had kept its
    /// first size.
    void TakeEvents(TouchScript& record, double time);
    Vec2 FirstSize() const { return _firstSize; }
    /// Whether the coming frames are drawn. The whole game can ask its App about it.
    void SetDrawing(bool isDrawing);
    /// The player sees what was drawn.
    void Present(bool waitForDisplay);
    /// Draws the present state, and writes it to the file.
    bool Shoot(const std::string& file);
    /// Of the last picture, world and interface together.
    int DrawCalls() const;

private:
    void Draw();
    /// A café is taken down before the loading screen covers it, and so is the map's interface. Until then the last
    /// picture stands.
    void KeepPictureOfLeftScene();

    App& _app;
    std::unique_ptr<Display> _display;
    Vec2 _firstSize{0};
    std::unique_ptr<Painter> _painter;
    std::shared_ptr<StillPicture> _leftScene;
};
