#include "ui/screens/ScreenLoader.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include "core/singletons/Facades.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/io/Files.h"
#include "platform/object/World.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenFacade.h"
#include "ui/screens/ScreenHelper.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
constexpr const char* SCREENS[] = {"First", "Second", "Third", "ScreenLoadingGeneric"};

/// A scene that brings its screens along, and another one to go to.
class ScreenLoaderTest : public testing::Test {
protected:
    ScreenLoaderTest() {
        for (const std::string name : SCREENS)
            Write("templates", "test-" + name, fmt::format(R"({{"name": "{}", "ScreenBase": {{}}}})", name));
        Write("scenes", "lobby", R"({"objects": [
            {"name": "Interface", "ScreenFacade": {"_uiMainCanvas": "Canvas"},
             "children": [{"name": "Canvas", "Canvas": {}}]},
            {"name": "Screens", "ScreenLoader": {"screensToLoad": [
                {"screenBase": "@test-First"}, {"screenBase": "@test-Second", "immediatelyShowOnLoad": true},
                {"screenBase": "@test-Third", "immediatelyShowOnLoad": true},
                {"screenBase": "@test-ScreenLoadingGeneric"}]}}]})");
        Write("scenes", "garden", R"({"objects": [{"name": "Tree"}]})");
        Resources::AddFolder(_folder);
        EXPECT_TRUE(Scenes::Load("lobby"));
        facade = Facades<ScreenFacade>::Instance();
    }
    ~ScreenLoaderTest() override { std::filesystem::remove_all(_folder); }

    long CountScreens() const {
        return std::ranges::count_if(SCREENS, [this](const char* name) { return bool(facade->FindScreen(name)); });
    }
    bool HasFinished() const {
        return World::Find<ScreenLoader>()->_pInitialisationState() == InitialisationState::FINISHED;
    }

    App app;
    LogCapture log;
    Ref<ScreenFacade> facade;

private:
    void Write(const char* kind, const std::string& name, std::string_view text) const {
        Files::Write(_folder / kind / (name + ".json"), text);
    }
    const Files::Path _folder = std::filesystem::temp_directory_path() / fmt::format("screens-{}", getpid());
};

TEST_F(ScreenLoaderTest, MakesOneScreenAFrameAndShowsTheFirstThatIsMarked) {
    for (long before = 0; !HasFinished(); before = CountScreens()) {
        ASSERT_TRUE(app.RunUntil([&] { return HasFinished() || CountScreens() > before; }, 1));
        EXPECT_LE(CountScreens(), before + 1);
        EXPECT_EQ(facade->_pCurrentLocation(), HasFinished() ? "Second" : "");
    }
    EXPECT_EQ(CountScreens(), 4);
    EXPECT_FALSE(facade->FindScreen("Third")->Object().IsActive());
    EXPECT_EQ(log.Count(Log::Level::ERROR), 3) << log.Problems();  // four screens of one class
}

TEST_F(ScreenLoaderTest, TheLoadingScreenCoversTheWayToAnotherScene) {
    ASSERT_TRUE(app.RunUntil([this] { return HasFinished(); }, 1));
    std::vector<std::string> shown;
    ScreenFacade::_pOnCurrentLocationChanged->Add(*facade, [&] { shown.push_back(facade->_pCurrentLocation()); });
    int told = 0;
    const auto go = [&](const char* scene, const char* screen) {
        ScreenHelper::ShowLoadingScreenLoadSceneAndShowScreen(scene, screen, Callback<>::Unowned([&] { ++told; }));
    };
    go("garden", "Nobody");
    go("nowhere", "First");
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Scene load request ignored"), 2);
    app.RunFor(0.1);
    EXPECT_THAT(shown, IsEmpty());

    go("garden", "First");
    EXPECT_FALSE(World::FindObject("Tree"));
    ASSERT_TRUE(app.RunUntil([&] { return told > 0; }, 1));
    EXPECT_TRUE(World::FindObject("Tree"));
    EXPECT_THAT(shown, ElementsAre("ScreenLoadingGeneric", "First"));
    EXPECT_EQ(told, 1);
}
}  // namespace
