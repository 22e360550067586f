/*
 * Drives the debug menu, the asset reports and the section profiler, and checks what they show
 * afterwards. Menu() and Page() look up the menu manager and whichever page is on top at that
 * moment. Press() triggers buttons directly, while Tap() sends pointer events through the input
 * system and so needs frames to run. Tests that don't load the debug scene open the menu with
 * OnShow() or NavigateTo() before they press anything. The profiler test builds its own instance
 * on a clock that it moves by hand.
 */
#include <gmock/gmock.h>

#include "debug/menu/assets/AssetSnapshot.h"
#include "debug/menu/profiler/MainProfiler.h"
#include "platform/base/LoadedAssets.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/scene/Scenes.h"
#include "platform/services/LocalNotifications.h"
#include "platform/world/WorldView.h"
#include "services/notifications/ProjectLocalPushNotificationFacade.h"
#include "tests/support/DebugPages.h"
#include "tests/support/TestDevice.h"
#include "ui/localisation/LocalisationFacade.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;
using testing::SizeIs;
using testing::StartsWith;

namespace {

// The app is declared last, so it is destroyed first, while the device and the log capture still
// exist.
class DebugMenuTest : public testing::Test {
protected:
    static TovixDebugMenuManager& Menu() { return *TovixDebugMenuManager::_pInstance(); }
    static TovixDebugMenu& Page() { return *Menu().TopMenu(); }
    // Page() is asked anew for each label, because a press can put another page on top.
    static void Press(std::initializer_list<const char*> labels) {
        for (const char* label : labels) PressButton(Page(), label);
    }
    /// With a finger, where the button is drawn.
    void Tap(std::string_view label) {
        const auto labels = LabelsOf(Page());
        // The position is looked up by index, so the label must be on the current page; a missing
        // one would give the index after the last button.
        const Rect cell = Menu().GetButtonPosition(std::ranges::find(labels, label) - labels.begin(), &Page());
        // The cell's y counts from the top of the button area. A cell at y 10 with height 20 in an
        // area that starts at 50 is hit at y 80 - 10 = 70.
        const Vec2 point(cell.x + cell.width / 2, Menu()._pMenuButtonArea().y + cell.y + cell.height / 2);
        // Down and up get a frame each, so the menu meets them as two separate steps of one tap.
        for (const auto kind : {DisplayEvent::Kind::POINTER_DOWN, DisplayEvent::Kind::POINTER_UP}) {
            Input::Feed({.kind = kind, .position = point});
            app.Frame(0.03);
        }
    }

    TestDevice device;
    LogCapture log;
    App app;
};

TEST_F(DebugMenuTest, CanBePressedOverTheGame) {
    Scenes::Load("tests/scenes/debug/scenes/debug-menu.json");
    ASSERT_TRUE(app.RunUntil([] { return Menu()._pIsShowing(); }));
    EXPECT_THAT(LabelsOf(Page()), IsSupersetOf({"SYSTEM INFO", "BUILD INFO", "SCENE HIERARCHY", "SCENE LOADER",
                                                "ASSET REPORT", "REMOTE CONFIG", "NOTIFICATIONS"}));
    for (const char* label : {"SYSTEM INFO", "QUALITY", "LOW", "Refresh Info"}) Tap(label);
    EXPECT_EQ(WorldView::Level(), QualityLevel::LOW);
    EXPECT_EQ(Page().ShownText(), "Level:\tLOW");
    // The first two "..." climb from QUALITY over SYSTEM INFO to the top page, and the third
    // returns there from NOTIFICATIONS, where the profiler's switch is.
    for (const char* label : {"...", "...", "NOTIFICATIONS", "IN 5 SECONDS", "...", "PROFILER [ ]"}) Tap(label);
    EXPECT_THAT(LocalNotifications::Current().All(), SizeIs(1));
    EXPECT_THAT(LabelsOf(Page()), Contains("PROFILER [X]"));
    // On the top page there is no page to go back to, so the same button closes the menu.
    Tap("...");
    EXPECT_FALSE(Menu()._pIsShowing());
    EXPECT_THAT(TovixEngine::MainProfiler::_pInstance()->Dump(), StartsWith("root:"));

    Scenes::Load("tests/scenes/debug/scenes/debug-menu.json");
    EXPECT_TRUE(app.RunUntil([] { return Scenes::Active() == "VARI_REREDAR"; })) << "the game goes on";
}

TEST_F(DebugMenuTest, APageNumbersItsButtonsAndShowsAWrittenTextOnce) {
    const auto page = std::make_shared<TovixDebugMenu>("JUKEBOX");
    page->AddInfoTextFunction([] { return "playing"; }, true);
    Menu().NavigateTo(page);
    // A text set by hand covers the function's text only until the next refresh, which asks the
    // function again.
    page->_pInfoText("written");
    EXPECT_EQ(page->ShownText(), "written");
    Press({"Refresh Info"});
    EXPECT_EQ(page->ShownText(), "playing");
    page->RemoveAllButtons();
    // Removing the buttons does not restart the numbering, so ids used before are not given out a
    // second time.
    EXPECT_EQ(page->Buttons().at(0)->_pButtonId(), "JUKEBOX_Button_2");
    Press({"..."});
    EXPECT_EQ(page->_pDepth(), -1);
}

TEST_F(DebugMenuTest, LooksIntoObjectsAndSurvivesTheirEnd) {
    SceneObject::Make("gamma");
    SceneObject& lamp = SceneObject::Make("Lamp", &SceneObject::Make("Beta"));
    SceneObject::Make("alpha");
    lamp.Add<ProjectLocalPushNotificationFacade>();
    Menu().OnShow();
    Press({"SCENE HIERARCHY"});
    // The names are sorted without regard to case: by bytes, "Beta" and "Debug menu" would come
    // before "alpha". The last entry is left open.
    EXPECT_THAT(LabelsOf(Page()), ElementsAre("...", "alpha", "Beta", "Debug menu", "gamma", testing::_));
    Press({"Beta", "Lamp", "[ON]"});
    EXPECT_EQ(Page()._debugMenuName, "SCENE HIERARCHY: /Beta/Lamp");
    EXPECT_FALSE(lamp.IsActive());
    Press({"# ProjectLocalPushNotificationFacade", "_iosSettings", "_authOptions", "Element 1"});
    EXPECT_THAT(Page()._debugMenuName, HasSubstr("._iosSettings._authOptions[1] ("));
    EXPECT_EQ(Page().ShownText(), "ALERT");

    // The inspected object ends while a page deep inside its component is still open. From here
    // the pages must cope with a path whose root is gone: one step up reads "null" and offers no
    // fields.
    SceneObject::Destroy(lamp);
    app.Frame(0.03);
    Press({"<--"});
    EXPECT_EQ(Page().ShownText(), "null");
    EXPECT_THAT(LabelsOf(Page()), ElementsAre("...", "Refresh Info", "<--"));
    // "<--" goes up one step within the object, whereas "..." leaves it altogether and returns to
    // the list.
    Press({"..."});
    EXPECT_EQ(Page()._debugMenuName, "SCENE HIERARCHY");
}

TEST_F(DebugMenuTest, SwitchesTheLanguage) {
    LocalisationFacade::Instance()->AddDebugMenu();
    // The refresh after the registration must replace the entry, not add a second one; Times(1)
    // below checks that.
    LocalisationFacade::Instance()->RefreshDebugMenu();
    Menu().OnShow();
    EXPECT_THAT(LabelsOf(Page()), Contains("LOCALISATION FACADE").Times(1));
    Press({"LOCALISATION FACADE", "LANGUAGES", "DE", "..."});
    EXPECT_EQ(Page().ShownText(), "Lang: DE");
}

TEST_F(DebugMenuTest, ReportsWhichAssetsCameAndWent) {
    auto gone = LoadedAssets::Add(LoadedAssets::Mesh{"chair", 2048, 30, 1});
    AssetLogger::SaveSnapshot(2);
    // Snapshots are kept by number: only 2 was saved, so asking for 1 gives no report.
    EXPECT_FALSE(AssetLogger::GetDiffWithSavedSnapshot(1));
    // Dropping the handle takes the mesh out of the loaded assets, which makes it the one that
    // went.
    gone.reset();
    const LoadedAssets::Mesh unnamed{"", 1536, 12, 2};
    const auto first = LoadedAssets::Add(unnamed), second = LoadedAssets::Add(unnamed);
    const std::string report = AssetLogger::GetDiffWithSavedSnapshot(2)->ToString(true);
    EXPECT_THAT(report, HasSubstr("Shader:      <color=#7F7F7F>    ±0</color> (<color=#7F7F7F>  ±0.0 B </color>)\n"));
    // Two meshes came and one went, hence +1. In bytes that is 2 * 1536 - 2048 = 1024, shown as
    // +1.0 KB.
    EXPECT_THAT(report, HasSubstr("Mesh:        <color=#FF0000>    +1</color> (<color=#FF0000>  +1.0 KB</color>)\n"));
    EXPECT_THAT(
        report,
        HasSubstr("<color=#FF0000>  +2 x</color>    1.5 KB vertexCount: 12    subMeshCount: 2    name: [no name]\n"
                  "<color=#FFFFFF>  -1 x</color>    2.0 KB vertexCount: 30    subMeshCount: 1    name: chair\n"));
}

TEST_F(DebugMenuTest, UnloadsTheModelsThatNothingShows) {
    // The model is loaded but no object in the world shows it, so the first unload finds exactly
    // this one and the second finds none.
    WorldView::Models().Get("bin");
    Menu().OnShow();
    Press({"ASSET REPORT", "Unload unused assets"});
    EXPECT_EQ(Page().ShownText(), "Assets unloaded: 1");
    Press({"Unload unused assets"});
    EXPECT_EQ(Page().ShownText(), "Assets unloaded: 0");
}

TEST_F(DebugMenuTest, DoesNotCallAReportSavedThatIsNot) {
    Menu().OnShow();
    Press({"ASSET REPORT", "Save asset report to file"});
    EXPECT_THAT(Page().ShownText(), StartsWith("File saved to \""));
    // A plain file stands where a folder would be needed, so nothing can be created below it and
    // the save has to fail.
    Files::Write(device.folder / "file", "");
    Files::SetPersistentFolder(device.folder / "file" / "below");
    Press({"Save asset report to file"});
    EXPECT_THAT(Page().ShownText(), StartsWith("Failed"));
    // The folder setting is not tied to this test's objects, so it is put back before they are
    // destroyed.
    Files::SetPersistentFolder(device.folder);
}

TEST_F(DebugMenuTest, TheProfilerSumsSectionsAndDropsWhatDoesNotFit) {
    double now = 0;
    // The four places are taken by "work", "load", "files" and "parse"; the root does not count
    // towards them.
    TovixEngine::DebugProfiler profiler(4, [&now] { return now; });
    profiler.Reset();
    for (int run = 0; run < 2; ++run) {
        // Two names open two nested sections. The split ends "load" and starts "parse" beside it,
        // and the single EndSection also leaves "work", so the second run adds to the same rows: 2
        // * 2 ms, 2 * 1 ms, 6 ms in all.
        profiler.BeginSection("work", "load");
        profiler.Increment("files");
        now += 0.002;
        profiler.SplitSection("parse");
        now += 0.001;
        profiler.EndSection();
    }
    // This section finds no place and is left out of the dump. It is never ended either, yet it
    // must not count as left open.
    profiler.BeginSection("one too many");
    profiler.FinalizeFrame();
    EXPECT_EQ(profiler.Dump(), "root:6.00ms\n  work:6.00ms\n    load:4.00ms\n      files:1\n    parse:2.00ms\n");
    profiler.IsShowAccumulated(false);
    // Without accumulation the time is that of one run, 2 + 1 ms.
    EXPECT_THAT(profiler.Dump(), HasSubstr("work:3.00ms"));

    profiler.Reset();
    profiler.BeginSection("left open");
    profiler.FinalizeFrame();
    // The count covers the whole test, so it also proves that the first FinalizeFrame raised no
    // warning.
    EXPECT_EQ(log.Count(Log::Level::WARNING, "[DebugProfiler] Finalize error"), 1);
}

}  // namespace
