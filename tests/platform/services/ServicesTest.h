#pragma once

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <memory>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/io/Files.h"
#include "platform/object/Component.h"
#include "platform/object/SceneObject.h"
#include "platform/services/PlayerScript.h"

/// Notes what happens to the game, and what its services tell it.
class Diary final : public Component {
public:
    void Write(std::string line) { lines.push_back(std::move(line)); }
    void OnAppPause(bool isPaused) override { Write(isPaused ? "pause" : "resume"); }
    void OnUpdate() override { ++updates; }

    std::vector<std::string> lines;
    int updates = 0;
};

/// A device with its own files, on which the game can be started again and again.
class ServicesTest : public testing::Test {
protected:
    ServicesTest() {
        Files::SetPersistentFolder(device);
        Restart();
    }
    ~ServicesTest() override {
        app.reset();
        Files::SetPersistentFolder(_usualFolder);
        std::filesystem::remove_all(device);
    }

    void Restart() {
        app.reset();
        app = std::make_unique<App>();
        Screen::Set({540, 960});
        diary = SceneObject::Make("Diary").Add<Diary>();
    }
    void Stop() { app.reset(); }

    /// Pixels from the upper left corner.
    void Tap(Vec2 place) {
        for (const auto kind : {DisplayEvent::Kind::POINTER_DOWN, DisplayEvent::Kind::POINTER_UP}) {
            Input::Feed({.kind = kind, .position = place});
            app->Frame(0.02);
        }
    }
    /// Taps down the middle of the screen, or up, until the page is gone: its first button, or its last one.
    bool PressFirst(bool fromBelow = false) {
        for (int y = 10; y < 960 && app->IsModalOpen(); y += 20) Tap({270, fromBelow ? 960 - y : y});
        return !app->IsModalOpen();
    }
    bool RunUntilModalOpens() {
        return app->RunUntil([this] { return app->IsModalOpen(); });
    }

private:
    const Files::Path _usualFolder = Files::PersistentFolder();

protected:
    const Files::Path device = std::filesystem::temp_directory_path() / fmt::format("services-{}", getpid());
    LogCapture log;
    std::unique_ptr<App> app;
    Ref<Diary> diary;
};
