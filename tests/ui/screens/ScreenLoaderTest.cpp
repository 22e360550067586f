/*
 * Writes scenes, screen templates and a state machine as files into a temporary folder and lets a
 * running App load them. The lobby's loader creates its screens over several frames and registers
 * them with the facade, which the tests then question. Further tests move on to other scenes, to
 * see which screens survive and how the loading screen covers the change. Most tests have to wait
 * for the loader to finish before they do anything else.
 */
#include "ui/screens/ScreenLoader.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include "core/singletons/Facades.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/io/Files.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenFacade.h"
#include "ui/screens/ScreenHelper.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// The lobby loads the first four; ShopWindow comes with the shop scene alone. Hence the counts of
// 4 further down.
constexpr const char* SCREENS[] = {"First", "Second", "Third", "ScreenLoadingGeneric", "ShopWindow"};

/// A scene that brings its screens along, and another one to go to.
class ScreenLoaderTest : public testing::Test {
protected:
    ScreenLoaderTest() {
        for (const std::string name : SCREENS)
            Write("templates", "test-" + name, fmt::format(R"({{"name": "{}", "ScreenBase": {{}}}})", name));
        // Second and Third are both marked to show at once, so that a test can tell which of them
        // wins.
        Write("scenes", "lobby", R"({"objects": [
            {"name": "Interface", "ScreenFacade": {"_uiMainCanvas": "Canvas"},
             "children": [{"name": "Canvas", "Canvas": {}}]},
            {"name": "Screens", "ScreenLoader": {"screensToLoad": [
                {"screenBase": "@test-First"}, {"screenBase": "@test-Second", "immediatelyShowOnLoad": true},
                {"screenBase": "@test-Third", "immediatelyShowOnLoad": true},
                {"screenBase": "@test-ScreenLoadingGeneric"}]}}]})");
        // This loader gives up its screens with the scene, unlike the lobby's, which leaves the
        // setting out.
        Write("scenes", "shop", R"({"objects": [{"name": "Screens", "ScreenLoader": {"dontDestroyOnLoad": false,
            "screensToLoad": [{"screenBase": "@test-ShopWindow", "immediatelyShowOnLoad": true}]}}]})");
        Write("scenes", "garden", R"({"objects": [{"name": "Tree"}]})");
        // The files have to be written by now, as the scene loaded next refers to the templates by
        // name.
        Resources::AddFolder(_folder);
        EXPECT_TRUE(Scenes::Load("lobby"));
        facade = Facades<ScreenFacade>::Instance();
    }
    ~ScreenLoaderTest() override { std::filesystem::remove_all(_folder); }

    long CountScreens() const {
        return std::ranges::count_if(SCREENS, [this](const char* name) { return bool(facade->FindScreen(name)); });
    }
    bool HasFinished() const {
        return ObjectRegistry::Find<ScreenLoader>()->_pInitialisationState() == InitialisationState::FINISHED;
    }

    // Members are destroyed in reverse order, so this has to stay above app: the listener that
    // writes to it may still be called while app shuts down.
    std::vector<std::string> shown;  // told of to the end of the app
    App app;
    LogCapture log;
    Ref<ScreenFacade> facade;
    void Write(const char* kind, const std::string& name, std::string_view text) const {
        Files::Write(_folder / kind / (name + ".json"), text);
    }
    const Files::Path _folder = std::filesystem::temp_directory_path() / fmt::format("screens-{}", getpid());
};

TEST_F(ScreenLoaderTest, MakesOneScreenAFrameAndShowsTheFirstThatIsMarked) {
    // Each pass runs until one more screen exists or the loader has finished. Two screens made in
    // one frame would break the limit of before + 1. The location stays empty until the end, so
    // nothing is shown while loading goes on.
    for (long before = 0; !HasFinished(); before = CountScreens()) {
        ASSERT_TRUE(app.RunUntil([&] { return HasFinished() || CountScreens() > before; }, 1));
        EXPECT_LE(CountScreens(), before + 1);
        EXPECT_EQ(facade->_pCurrentLocation(), HasFinished() ? "Second" : "");
    }
    EXPECT_EQ(CountScreens(), 4);
    EXPECT_FALSE(facade->FindScreen("Third")->Object().IsActive());
    EXPECT_EQ(log.Count(Log::Level::ERROR), 3) << log.Problems();  // four screens of one class
}

TEST_F(ScreenLoaderTest, AMachineTellsWhenItsScreenHasComeAndGone) {
    Write("assets", "test-move", R"({"class": "Clip", "length": 0.2})");
    Write("assets", "test-opened", R"({"class": "ScreenAnimatorStateBehaviour", "_animationType": "TWEEN_IN"})");
    Write("assets", "test-closed", R"({"class": "ScreenAnimatorStateBehaviour", "_animationType": "TWEEN_OUT"})");
    // SHOW leads from closed through opening to open, and its loss leads through closing back to
    // closed. The two middle states play the 0.2 second clip and carry the behaviours that report
    // the end of the movement to the screen.
    Write("assets", "test-door", R"({"class": "StateMachine", "first": "closed", "states": {
        "closed": {"next": [{"when": "SHOW", "to": "opening"}]},
        "opening": {"clip": "test-move", "behaviours": ["test-opened"], "next": [{"when": "ended", "to": "open"}]},
        "open": {"next": [{"when": "not SHOW", "to": "closing"}]},
        "closing": {"clip": "test-move", "behaviours": ["test-closed"], "next": [{"when": "ended", "to": "closed"}]}}})");
    Write("templates", "test-door-screen",
          R"({"name": "Door", "ScreenBase": {}, "ScreenAnimator": {}, "Animator": {"_machine": "test-door"}})");
    Resources::AddFolder(_folder);
    const Ref<ScreenBase> door = facade->LoadScreenPrefab(*Resources::TemplateOf<ScreenBase>("test-door-screen"));

    std::string told;
    facade->ShowPopupOverlay(door, Callback<>::Unowned([&] { told += "shown "; }),
                             Callback<>::Unowned([&] { told += "ended"; }));
    // The clip takes 0.2 seconds: after 0.15 nothing may have been told yet, after 0.3 it must
    // have been.
    app.RunFor(0.15, 0.02);
    EXPECT_EQ(told, "");
    app.RunFor(0.15, 0.02);
    EXPECT_EQ(told, "shown ");
    door->EndFlow();
    app.RunFor(0.15, 0.02);
    // Closing plays the clip as well, so the screen still counts as showing 0.15 seconds after the
    // flow was ended.
    EXPECT_TRUE(door->_pIsShowing());
    app.RunFor(0.15, 0.02);
    EXPECT_EQ(told, "shown ended");
    EXPECT_FALSE(door->Object().IsActive());
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Tween state"), 0);
}

TEST_F(ScreenLoaderTest, AScenesOwnScreensGoWithIt) {
    ASSERT_TRUE(app.RunUntil([this] { return HasFinished(); }, 1));
    ASSERT_TRUE(Scenes::Load("shop"));
    ASSERT_TRUE(app.RunUntil([this] { return facade->_pCurrentLocation() == "ShopWindow"; }, 1));
    ASSERT_TRUE(Scenes::Load("garden"));
    app.RunFor(0.1);
    // The garden has no loader, so nothing takes the place of the window that went with the shop.
    // The location has to become empty and not name a destroyed screen.
    EXPECT_FALSE(facade->FindScreen("ShopWindow") || facade->_pIsAnyScreenTweening());
    EXPECT_EQ(facade->_pCurrentLocation(), "");
    // The lobby's four screens have outlived two changes of scene.
    EXPECT_EQ(CountScreens(), 4);
    // The screen shown last no longer exists. Going back must cope with that and leave the facade
    // able to show First.
    facade->ShowPreviousScreen({});
    facade->ShowScreen("First", false, true);
    EXPECT_EQ(facade->_pCurrentLocation(), "First");
}

TEST_F(ScreenLoaderTest, TheLoadingScreenCoversTheWayToAnotherScene) {
    ASSERT_TRUE(app.RunUntil([this] { return HasFinished(); }, 1));
    ScreenFacade::_pOnCurrentLocationChanged->Add(*facade, [&] { shown.push_back(facade->_pCurrentLocation()); });
    int told = 0;
    const auto go = [&](const char* scene, const char* screen) {
        ScreenHelper::ShowLoadingScreenLoadSceneAndShowScreen(scene, screen, Callback<>::Unowned([&] { ++told; }));
    };
    // An unknown screen or an unknown scene is refused before the loading screen appears. Neither
    // callback comes, as the final count of 1 shows.
    go("garden", "Nobody");
    go("nowhere", "First");
    EXPECT_EQ(log.Count(Log::Level::ERROR, "Scene load request ignored"), 2);
    app.RunFor(0.1);
    EXPECT_THAT(shown, IsEmpty());

    go("garden", "First");
    // The call just starts the change; the new scene's objects appear in later frames.
    EXPECT_FALSE(ObjectRegistry::FindObject("Tree"));
    ASSERT_TRUE(app.RunUntil([&] { return told > 0; }, 1));
    EXPECT_TRUE(ObjectRegistry::FindObject("Tree"));
    // The target screen comes after the loading screen, and the callback is called once, with the
    // new scene already in place.
    EXPECT_THAT(shown, ElementsAre("ScreenLoadingGeneric", "First"));
    EXPECT_EQ(told, 1);
}
}  // namespace
