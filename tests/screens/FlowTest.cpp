#include <gmock/gmock.h>

#include <filesystem>

#include "core/singletons/Facades.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/io/Files.h"
#include "platform/io/SystemLanguage.h"
#include "platform/object/World.h"
#include "platform/scene/Scenes.h"
#include "platform/services/WebBrowser.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Toggle.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/overlays/ScreenOverlaySettings.h"
#include "screens/overlays/ScreenSettings.h"
#include "ui/haptics/HapticManager.h"
#include "ui/screens/ScreenFacade.h"
#include "ui/screens/ScreenHelper.h"
#include "ui/sound/SoundController.h"

namespace {
/// One run of the whole game, on a device that keeps its data from one run to the next.
class GameRun {
public:
    GameRun() {
        Screen::Set({540, 960});
        UseSystemLanguage(SystemLanguage::English);
        Scenes::Load("start");
    }
    ~GameRun() {
        for (const Log::Line& line : log.Lines())
            EXPECT_LT(line.level, Log::Level::ERROR) << line.text << " " << line.about;
    }

    /// Until the player can do something.
    void GoToCafe() {
        ASSERT_TRUE(app.RunUntil([] {
            const auto cafe = ScreenCafeRoot::_pInstance();
            return cafe && cafe->_pIsShowing() && !cafe->_pIsShowingLoadingScreen();
        }));
    }
    std::string Location() const { return Facades<ScreenFacade>::Instance()->_pCurrentLocation(); }

    static UiRect& Find(std::string_view path) {
        const Ref<SceneObject> found = World::FindObject("Interface/Canvas")->Find(path);
        EXPECT_TRUE(found) << path;
        return UiRect::Of(*found);
    }
    static std::string TextAt(std::string_view path) { return Find(path).Get<RichText>()->Text(); }

    /// A finger on the element, this share of the way across it.
    void Tap(std::string_view path, float across = 0.5f) {
        const Rect place = Find(path).ScreenRect();
        const Vec2 point(place.x + place.width * across, place.y + place.height / 2);
        for (const auto kind : {DisplayEvent::Kind::POINTER_DOWN, DisplayEvent::Kind::POINTER_UP}) {
            Input::Feed({.kind = kind, .position = {point.x, Screen::Size().y - point.y}});
            app.Frame(1 / 30.0);
        }
        app.RunFor(0.6);
    }
    void PressBack() {
        Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "Escape"});
        Input::Feed({.kind = DisplayEvent::Kind::KEY_UP, .key = "Escape"});
        app.RunFor(0.6);
    }
    void OpenSettings() { Tap("ScreenLayerMainHUD/Safe/Column/Settings"); }

    LogCapture log;
    App app;
};

const std::string CLOSE = "ScreenOverlaySettings/Window/Rail/Close";
const std::string BOARD = "ScreenOverlaySettings/Window/Board/";
const std::string IN_CAFE = "ScreenCafeRoot", IN_SETTINGS = "ScreenCafeRoot.ScreenOverlaySettings";

class FlowTest : public testing::Test {
protected:
    FlowTest() {
        folder = std::filesystem::temp_directory_path() / ("cafe-flow-" + std::to_string(getpid()));
        std::filesystem::remove_all(folder);
        Files::SetPersistentFolder(folder);
    }
    ~FlowTest() override { std::filesystem::remove_all(folder); }
    std::filesystem::path folder;
};

TEST_F(FlowTest, FromTheStartToTheSettingsAndBack) {
    GameRun run;
    ASSERT_TRUE(run.app.RunUntil([&] { return run.Location() == "ScreenLoadingInitial"; }, 1));
    EXPECT_THAT(run.TextAt("ScreenLoadingInitial/Kiosk/Stand/Version"), testing::StartsWith("v. "));
    run.GoToCafe();
    EXPECT_EQ(run.Location(), IN_CAFE);
    EXPECT_TRUE(ScreenBaseProject::IsBaseScreenOnTop());
    EXPECT_FALSE(App::IsHurried());

    run.OpenSettings();
    EXPECT_EQ(run.Location(), IN_SETTINGS);
    EXPECT_FALSE(ScreenBaseProject::IsBaseScreenOnTop());
    run.Tap(BOARD + "Settings/Language");
    EXPECT_TRUE(run.Find(BOARD + "Languages").Object().IsActive());
    run.Tap(BOARD + "Languages/Names/DE");
    EXPECT_EQ(run.TextAt(BOARD + "Languages/Title"), "Sprache");
    const auto face = [&](const char* language) {
        return run.Find(BOARD + "Languages/Names/" + language).Get<Image>()->GetSprite().Name();
    };
    EXPECT_EQ(face("DE"), "button pistachio");
    EXPECT_EQ(face("EN"), "button milk");
    run.Tap(BOARD + "Languages/Back");
    EXPECT_EQ(run.TextAt(BOARD + "Settings/Vibration/Name"), "Vibration : An");
    run.Tap(CLOSE);
    EXPECT_EQ(run.Location(), IN_CAFE);

    // With the back key, one page after the other.
    run.OpenSettings();
    run.Tap(BOARD + "Settings/Language");
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_SETTINGS);
    EXPECT_TRUE(run.Find(BOARD + "Settings").Object().IsActive());
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_CAFE);
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_CAFE);

    // One opens the other, and the back key closes the upper one only.
    run.OpenSettings();
    ScreenSettings::_pInstance()->OnBtnSettings();
    run.app.RunFor(1);
    EXPECT_EQ(run.Location(), IN_SETTINGS + ".ScreenSettings");
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_SETTINGS);

    // All at once.
    ScreenSettings::_pInstance()->OnBtnSettings();
    run.app.RunFor(1);
    ScreenBaseProject::CloseAllOverlayScreens(ScreenSettings::_pInstance());
    run.app.RunFor(1);
    EXPECT_EQ(run.Location(), IN_CAFE + ".ScreenSettings");
    ScreenBaseProject::CloseAllOverlayScreens();
    run.app.RunFor(1);
    EXPECT_EQ(run.Location(), IN_CAFE);
    run.OpenSettings();  // the buttons work again
    EXPECT_EQ(run.Location(), IN_SETTINGS);
}

TEST_F(FlowTest, SettingsAreKeptAfterARestart) {
    {
        GameRun run;
        run.GoToCafe();
        run.OpenSettings();
        run.Tap(BOARD + "Settings/Music/Volume", 0);
        run.Tap(BOARD + "Settings/Sounds/Volume", 0.25f);
        run.Tap(BOARD + "Settings/Vibration");
        EXPECT_EQ(run.TextAt(BOARD + "Settings/Vibration/Name"), "Vibration : Off");
        run.Tap(BOARD + "Settings/Language");
        run.Tap(BOARD + "Languages/Names/RU");
        run.app.SetPaused(true);  // and then the phone ends it
    }
    GameRun run;
    run.GoToCafe();
    run.OpenSettings();
    EXPECT_EQ(run.TextAt(BOARD + "Settings/Title"), "Настройки");
    EXPECT_EQ(run.Find(BOARD + "Settings/Music/Volume").Get<Slider>()->Value(), 0);
    EXPECT_TRUE(run.Find(BOARD + "Settings/Music/Disc/Muted").Object().IsActive());
    EXPECT_FALSE(run.Find(BOARD + "Settings/Sounds/Disc/Muted").Object().IsActive());
    EXPECT_NEAR(run.Find(BOARD + "Settings/Sounds/Volume").Get<Slider>()->Value(), 0.25f, 0.05f);
    EXPECT_FALSE(HapticManager::IsActive());
    EXPECT_FALSE(run.Find(BOARD + "Settings/Vibration/Switch").Get<Toggle>()->IsOn());
}

TEST_F(FlowTest, NextCafeGetsScreensOfItsOwn) {
    GameRun run;
    run.GoToCafe();
    run.OpenSettings();
    const Ref<ScreenCafeRoot> first = ScreenCafeRoot::_pInstance();
    ScreenHelper::ShowLoadingScreenAndLoadScene("VARI_REREDAR");
    ASSERT_TRUE(run.app.RunUntil([&] { return !first; }));
    run.GoToCafe();
    EXPECT_EQ(run.Location(), IN_CAFE);
    run.OpenSettings();
    EXPECT_EQ(run.Location(), IN_SETTINGS);
}

TEST_F(FlowTest, PagesOfTheWebOpenOnceAndTheGameGoesOn) {
    GameRun run;
    run.GoToCafe();
    run.OpenSettings();
    ScreenOverlaySettings& settings = *ScreenOverlaySettings::_pInstance();
    settings.OnClickTermsBtn();
    settings.OnClickPrivacyBtn();
    EXPECT_TRUE(WebBrowser::Current().IsOpen());
    run.app.RunFor(3);
    EXPECT_FALSE(WebBrowser::Current().IsOpen());
    EXPECT_EQ(run.Location(), IN_SETTINGS);
}

TEST_F(FlowTest, ChannelsAreMutedOneByOne) {
    GameRun run;
    run.GoToCafe();
    ScreenSettings::_pInstance()->OnBtnSettings();
    run.app.RunFor(0.6);
    const std::string board = "ScreenSettings/Window/Board/";
    const auto isMuted = [] { return SoundFacade::IsChannelMutedByUser(SoundFacade::eVolumeChannels::MUSIC_MASTER); };
    run.Tap(board + "Music/Heard");
    EXPECT_TRUE(isMuted());
    EXPECT_FALSE(run.Find(board + "Music/Volume").Get<Slider>()->IsInteractable());
    EXPECT_TRUE(run.Find(board + "Sfx/Volume").Get<Slider>()->IsInteractable());
    run.Tap(board + "Music/Heard");
    EXPECT_FALSE(isMuted());
    run.Tap(board + "Music/Volume", 0.5f);
    EXPECT_NEAR(SoundFacade::GetVolumeLevel(SoundFacade::eVolumeChannels::MUSIC_MASTER), 0.5f, 0.05f);
    run.Tap("ScreenSettings/Window/Rail/Close");
    EXPECT_EQ(run.Location(), IN_CAFE);
}

TEST_F(FlowTest, FitsNotchesAndStandsStill) {
    GameRun run;
    Screen::Set({540, 1140}, {0, 30, 540, 1060});
    run.GoToCafe();
    const Rect settings = run.Find("ScreenLayerMainHUD/Safe/Column/Settings").ScreenRect();
    EXPECT_NEAR(settings.y + settings.height, 1090 - 324 * 0.5f, 1);
    const Rect counter = run.Find("ScreenLayerMainHUD/Safe/Counter").ScreenRect();
    EXPECT_NEAR(counter.y + counter.height, 30 + 182 * 0.5f, 1);

    // The spinner of a loading screen turns while the game's time stands still.
    Clock::SetScale(0);
    Facades<ScreenFacade>::Instance()->ShowScreen("ScreenLoadingGeneric", true, false);
    UiRect& spinner = run.Find("ScreenLoadingGeneric/Kiosk/Stand/Spinner");
    const float before = spinner.Object().LocalEuler().z;
    run.app.RunFor(1 / 3.0);
    EXPECT_NEAR(std::remainder(before - spinner.Object().LocalEuler().z - 90, 360), 0, 10);
    EXPECT_TRUE(App::IsHurried());
}
}  // namespace
