#include "app/Stage.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "platform/frame/App.h"
#include "platform/render/Display.h"
#include "platform/services/ModalPage.h"

namespace {
TEST(StageTest, ShowsWhatCoversTheGame) {
    const auto file = std::filesystem::temp_directory_path() / ("stage-" + std::to_string(getpid()) + ".png");
    App app;
    Stage stage(app, {.isOffscreen = true, .width = 270, .height = 480});
    const auto look = [&] {
        stage.Present(false);
        const auto picture = stage.Shoot(file.string()) ? Picture::ReadPng(file.string()) : nullptr;
        return picture ? picture->pixels : std::vector<std::uint8_t>();
    };
    app.Frame(0.02);
    const auto game = look();
    if (game.empty()) GTEST_SKIP() << "nothing can be drawn here";
    ModalPage::Open({.title = "Title", .text = "Text", .buttons = {{"Close"}}}, 0, {});
    app.Frame(0.02);
    EXPECT_NE(look(), game);
    app.RunFor(2);
    EXPECT_EQ(look(), game);
    std::filesystem::remove(file);
}
}  // namespace
