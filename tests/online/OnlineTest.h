#pragma once

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <memory>
#include <optional>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/io/Files.h"
#include "tools/server/HttpServer.h"

/// A device with its own files, and a server beside it that lives as long as the test.
class OnlineTest : public testing::Test {
protected:
    OnlineTest() {
        Files::SetPersistentFolder(device);
        Restart();
    }
    ~OnlineTest() override {
        app.reset();
        Files::SetPersistentFolder(_usualFolder);
        std::filesystem::remove_all(_root);
    }

    /// Ends the run and begins another one on the same device.
    void Restart() {
        app.reset();
        app = std::make_unique<App>();
        app->On(App::Phase::PUBLISH, [this] {
            if (server) server->Poll();
        });
    }
    bool RunUntil(const std::function<bool()>& condition, double maxSeconds = 10) {
        return app->RunUntil(condition, maxSeconds, 0.002);
    }
    void Serve(const std::string& name, std::string_view text) { Files::Write(served / name, text); }

private:
    const Files::Path _usualFolder = Files::PersistentFolder();
    const Files::Path _root = std::filesystem::temp_directory_path() / fmt::format("online-{}", getpid());

protected:
    const Files::Path device = _root / "device";
    const Files::Path served = _root / "served";
    std::optional<HttpServer> server{std::in_place, served};
    LogCapture log;
    std::unique_ptr<App> app;
};
