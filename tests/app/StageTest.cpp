/*
 * Draws the game offscreen, saves the picture as a PNG, reads it back and compares its pixels
 * before and after something covers or leaves the scene. Each comparison starts from a reference
 * picture, and a test skips itself when that one is empty.
 */
#include "app/Stage.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "cafe/CafeController.h"
#include "flow/map/MapController.h"
#include "platform/frame/App.h"
#include "platform/object/SceneObject.h"
#include "platform/render/Display.h"
#include "platform/scene/Scenes.h"
#include "platform/services/ModalPage.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"

namespace {
class StageTest : public testing::Test {
protected:
    ~StageTest() override { std::filesystem::remove(file); }
    /// Empty when nothing can be drawn here.
    std::vector<std::uint8_t> Look() {
        stage.Present(false);
        const auto picture = stage.Shoot(file.string()) ? Picture::ReadPng(file.string()) : nullptr;
        return picture ? picture->pixels : std::vector<std::uint8_t>();
    }

    // The process id in the name keeps test processes that run side by side from overwriting each
    // other's picture.
    const std::filesystem::path file =
        std::filesystem::temp_directory_path() / ("stage-" + std::to_string(getpid()) + ".png");
    App app;
    // Declared after app, since it is built from it and must be destroyed before it.
    Stage stage{app, {.isOffscreen = true, .width = 270, .height = 480}};
};

TEST_F(StageTest, ShowsWhatCoversTheGame) {
    app.Frame(0.02);
    const auto game = Look();
    if (game.empty()) GTEST_SKIP() << "nothing can be drawn here";
    ModalPage::Open({.title = "Title", .text = "Text", .buttons = {{"Close"}}}, 0, {});
    app.Frame(0.02);
    EXPECT_NE(Look(), game);
    ASSERT_TRUE(app.RunUntil([&] { return !app.IsModalOpen(); }));
    EXPECT_NE(Look(), game) << "its shade goes at once, and the game flashes";
    app.RunFor(2);
    EXPECT_EQ(Look(), game);
}

TEST_F(StageTest, ALeftCafeOrMapIsSeenUntilTheNextSceneBegins) {
    for (const bool isMap : {false, true}) {
        SceneObject& left = SceneObject::Make("Left");
        left.Add<Canvas>();
        left.Add<Image>().SetSprite(Sprite::Named("board"));
        app.Frame(0.02);
        const auto open = Look();
        if (open.empty()) GTEST_SKIP() << "nothing can be drawn here";
        if (isMap) {
            MapController::_OnExitMap->Raise();
        } else {
            CafeController::_OnExitCafe->Raise(GameDefines::ECafe::VARI_REREDAR);
        }
        // The drawn object is really gone here, yet the picture must stay the same until the scene
        // change is raised. Otherwise the player would see an empty scene in between.
        SceneObject::Destroy(left);
        app.RunFor(0.1);
        EXPECT_EQ(Look(), open);
        Scenes::_OnActiveSceneChanged().Raise("Next");
        EXPECT_NE(Look(), open);
    }
}
}  // namespace
