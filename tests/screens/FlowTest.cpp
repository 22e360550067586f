/*
 * Plays the game from its start through taps, the back key and direct calls, and checks which
 * screens are open, what they show and what is kept after a restart. A location is a path of open
 * screens joined by dots, the topmost last. Each test makes its own runs on the fixture's device,
 * and a run ends with its scope, so whatever a later run still knows has come through that device.
 * Objects are found by their paths in the scenes, so renaming one there breaks the tests that go
 * through it.
 */
#include <gmock/gmock.h>

#include "core/pools/ObjectPoolProject.h"
#include "core/singletons/Facades.h"
#include "online/ConfigServerAddress.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/frame/Clock.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/io/Files.h"
#include "platform/io/SystemLanguage.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Scenes.h"
#include "platform/services/Device.h"
#include "platform/services/WebBrowser.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/Interface.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/Toggle.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/overlays/settings/ScreenOverlaySettings.h"
#include "screens/overlays/settings/ScreenSettings.h"
#include "tests/support/GameRun.h"
#include "tools/server/HttpServer.h"
#include "ui/haptics/HapticManager.h"
#include "ui/screens/ScreenFacade.h"
#include "ui/screens/ScreenHelper.h"
#include "ui/sound/SoundController.h"

namespace {
void OpenSettings(GameRun& run) { run.Tap("ScreenLayerMainHUD/Safe/Column/Settings"); }

const std::string CLOSE = "ScreenOverlaySettings/Window/Rail/Close";
const std::string BOARD = "ScreenOverlaySettings/Window/Board/";
const std::string IN_CAFE = "ScreenCafeRoot", IN_SETTINGS = "ScreenCafeRoot.ScreenOverlaySettings";

class FlowTest : public testing::Test {
protected:
    // Outlives the runs of a test, which is what makes a second run a restart and not a first
    // start.
    TestDevice device;
};

TEST_F(FlowTest, QuittingInTheFirstFramesKeepsTheVolume) {
    {
        GameRun run(device);
        run.GoToCafe();
        SoundController::_pInstance()->SetMusicVolume(0.25f);
    }
    // Starts and ends the game six times, after 0, 1/30 and so on up to 5/30 of a second. None of
    // these short runs may write over the saved volume before it has been read.
    for (int frames = 0; frames < 6; ++frames) GameRun(device).app.RunFor(frames / 30.0);
    GameRun run(device);
    EXPECT_EQ(SaveManager::LoadField<float>("SOUND_MV"), 0.25f);
}

TEST_F(FlowTest, FromTheStartToTheSettingsAndBack) {
    GameRun run(device);
    ASSERT_TRUE(run.app.RunUntil([&] { return run.Location() == "ScreenLoadingInitial"; }, 1));
    EXPECT_THAT(run.TextAt("ScreenLoadingInitial/Kiosk/Stand/Version"), testing::StartsWith("v. "));
    run.GoToCafe();
    EXPECT_EQ(run.Location(), IN_CAFE);
    EXPECT_TRUE(ScreenBaseProject::IsBaseScreenOnTop());
    EXPECT_FALSE(App::IsFrameRateUncapped());

    OpenSettings(run);
    EXPECT_EQ(run.Location(), IN_SETTINGS);
    EXPECT_FALSE(ScreenBaseProject::IsBaseScreenOnTop());
    run.Tap(BOARD + "Settings/Buttons/Language");
    EXPECT_TRUE(run.Find(BOARD + "Languages").Object().IsActive());
    run.Tap(BOARD + "Languages/Names/DE");
    // The title changes at once, without a restart or a new opening of the screen.
    EXPECT_EQ(run.TextAt(BOARD + "Languages/Title"), "Sprache");
    const auto face = [&](const char* language) {
        return run.Find(BOARD + "Languages/Names/" + language).Get<Image>()->GetSprite().Name();
    };
    EXPECT_EQ(face("DE"), "button pistachio");
    EXPECT_EQ(face("EN"), "button milk");
    run.Tap(BOARD + "Languages/Back");
    EXPECT_EQ(run.TextAt(BOARD + "Settings/Title"), "Einstellungen");
    run.Tap(CLOSE);
    EXPECT_EQ(run.Location(), IN_CAFE);

    // With the back key, one page after the other.
    OpenSettings(run);
    run.Tap(BOARD + "Settings/Buttons/Language");
    // The first press leaves the page of languages and keeps the overlay, the second closes the
    // overlay, and a third has nothing left to close in the café.
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_SETTINGS);
    EXPECT_TRUE(run.Find(BOARD + "Settings").Object().IsActive());
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_CAFE);
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_CAFE);

    // One opens the other, and the back key closes the upper one only.
    OpenSettings(run);
    run.Tap(BOARD + "Settings/Buttons/Volumes");
    run.app.RunFor(1);
    EXPECT_EQ(run.Location(), IN_SETTINGS + ".ScreenSettings");
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_SETTINGS);

    // All at once.
    ScreenSettings::_pInstance()->OnBtnSettings();
    run.app.RunFor(1);
    // The screen that is passed in stays open while the others close; the call without one clears
    // them all.
    ScreenBaseProject::CloseAllOverlayScreens(ScreenSettings::_pInstance());
    run.app.RunFor(1);
    EXPECT_EQ(run.Location(), IN_CAFE + ".ScreenSettings");
    ScreenBaseProject::CloseAllOverlayScreens();
    run.app.RunFor(1);
    EXPECT_EQ(run.Location(), IN_CAFE);
    OpenSettings(run);  // the buttons work again
    EXPECT_EQ(run.Location(), IN_SETTINGS);
}

TEST_F(FlowTest, TheBackKeyCannotDoWhatAFingerCannot) {
    GameRun run(device);
    run.GoToCafe();
    OpenSettings(run);
    Button& close = *run.Find(CLOSE).Get<Button>();
    // The back key stands for a tap on the close button, so it must fail when that button cannot
    // be pressed.
    close.SetInteractable(false);
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_SETTINGS);

    close.SetInteractable(true);
    // This picture fills the overlay and lies over the close button, so a finger would hit the
    // shield instead. Once it is inactive, the way is free again.
    SceneObject& shield = SceneObject::Make("Shield", &run.Find("ScreenOverlaySettings").Object());
    shield.Add<Image>().Rectangle().Fill();
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_SETTINGS);

    shield.SetActive(false);
    run.PressBack();
    EXPECT_EQ(run.Location(), IN_CAFE);
}

TEST_F(FlowTest, EffectsOfButtonsLieAboveOverlays) {
    GameRun run(device);
    run.GoToCafe();
    OpenSettings(run);
    const UiRect& button = run.Find(CLOSE);
    ScreenBaseProject::PlayButtonPfxFromPool(ePooledObjects::PFXMONEYBUTTON, button.Object());
    SceneObject& effect = run.Find("Effects").Object().Child(0);
    EXPECT_TRUE(IsSamePoint(effect.Position(), button.Position()));
    // Presses follow the order of drawing.
    effect.Add<Image>();
    // The effect has a picture now and can be hit, so finding it at the middle of the button
    // proves that it is drawn above the overlay.
    const Rect place = button.ScreenRect();
    EXPECT_EQ(Interface::HitTest({place.x + place.width / 2, place.y + place.height / 2}).object, Ref(effect));
    run.app.RunFor(2);
    // After two seconds the effect has gone back to its pool.
    EXPECT_EQ(ObjectPoolProject::GetActiveObjectCount(ePooledObjects::PFXMONEYBUTTON), 0);
}

TEST_F(FlowTest, AGameThatIsTooOldSaysSoAndEndsWhenThatIsClosed) {
    HttpServer server("data/texts/config");
    // With 99 the server asks for a newer game than this one, which must lead to the screen that
    // ends the game.
    server.Answer("/balancing.json", {.body = R"({"APIVersion": 99})"});
    GameRun run(device, {540, 960}, [&] { *ConfigServerAddress::root = server.Address(); });
    // The server answers when it is polled, and nothing else in this test does that, so it gets a
    // turn in the frames of the game.
    run.app.On(App::Phase::PUBLISH, [&] { server.Poll(); });
    ASSERT_TRUE(run.app.RunUntil([&] { return run.Location().ends_with("ScreenForceUpdate"); }, 5, 0.005));
    run.app.RunFor(1);
    // The café must not have been reached, and the game waits for the button before it quits.
    EXPECT_FALSE(ScreenCafeRoot::_pInstance() || run.app.HasQuit());
    run.Tap("ScreenForceUpdate/Window/Board/Quit");
    EXPECT_TRUE(run.app.HasQuit());
}

TEST_F(FlowTest, SettingsAreKeptAfterARestart) {
    {
        GameRun run(device);
        run.GoToCafe();
        OpenSettings(run);
        EXPECT_FALSE(run.Find(BOARD + "Settings/Vibration").Object().IsActive()) << "a desktop does not vibrate";
        run.Tap(CLOSE);
        // Changed while the settings are closed, since the row for vibration is shown or hidden as
        // they open.
        Device::Current().canVibrate = true;
        OpenSettings(run);
        // The second argument is the share of the slider's width at which it is tapped: 0 is its
        // lowest end.
        run.Tap(BOARD + "Settings/Music/Volume", 0);
        run.Tap(BOARD + "Settings/Sounds/Volume", 0.25f);
        run.Tap(BOARD + "Settings/Vibration");
        run.Tap(BOARD + "Settings/Buttons/Language");
        run.Tap(BOARD + "Languages/Names/RU");
        // No regular quit follows, so the settings must have been stored by the time the game is
        // paused.
        run.app.SetPaused(true);  // and then the phone ends it
    }
    GameRun run(device);
    run.GoToCafe();
    OpenSettings(run);
    EXPECT_EQ(run.TextAt(BOARD + "Settings/Title"), "Настройки");
    EXPECT_EQ(run.Find(BOARD + "Settings/Music/Volume").Get<Slider>()->Value(), 0);
    EXPECT_TRUE(run.Find(BOARD + "Settings/Music/Disc/Muted").Object().IsActive());
    EXPECT_FALSE(run.Find(BOARD + "Settings/Sounds/Disc/Muted").Object().IsActive());
    EXPECT_NEAR(run.Find(BOARD + "Settings/Sounds/Volume").Get<Slider>()->Value(), 0.25f, 0.05f);
    EXPECT_FALSE(HapticManager::IsActive());
    EXPECT_FALSE(run.Find(BOARD + "Settings/Vibration/Switch").Get<Toggle>()->IsOn());
}

TEST_F(FlowTest, NextCafeGetsScreensOfItsOwn) {
    GameRun run(device);
    run.GoToCafe();
    OpenSettings(run);
    const Ref<ScreenCafeRoot> first = ScreenCafeRoot::_pInstance();
    ScreenHelper::ShowLoadingScreenAndLoadScene("VARI_REREDAR");
    // The reference turns false when the old café is destroyed. Waiting for that makes sure that
    // the screens found afterwards belong to the new one.
    ASSERT_TRUE(run.app.RunUntil([&] { return !first; }));
    run.GoToCafe();
    EXPECT_EQ(run.Location(), IN_CAFE);
    OpenSettings(run);
    EXPECT_EQ(run.Location(), IN_SETTINGS);
}

TEST_F(FlowTest, PagesOfTheWebOpenOnceAndTheGameGoesOn) {
    GameRun run(device);
    run.GoToCafe();
    OpenSettings(run);
    ScreenOverlaySettings& settings = *ScreenOverlaySettings::_pInstance();
    // The second click comes while the first page is still open, and must not upset the game. The
    // browser has closed again after three seconds.
    settings.OnClickTermsBtn();
    settings.OnClickPrivacyBtn();
    EXPECT_TRUE(WebBrowser::Current().IsOpen());
    run.app.RunFor(3);
    EXPECT_FALSE(WebBrowser::Current().IsOpen());
    EXPECT_EQ(run.Location(), IN_SETTINGS);
}

TEST_F(FlowTest, ChannelsAreMutedOneByOne) {
    GameRun run(device);
    run.GoToCafe();
    ScreenSettings::_pInstance()->OnBtnSettings();
    run.app.RunFor(0.6);
    const std::string board = "ScreenSettings/Window/Board/";
    const auto isMuted = [] { return SoundFacade::IsChannelMutedByUser(SoundFacade::eVolumeChannels::SFX_GAME); };
    run.Tap(board + "Sfx/Heard");
    EXPECT_TRUE(isMuted());
    // A muted channel locks its own slider and leaves that of its neighbour alone.
    EXPECT_FALSE(run.Find(board + "Sfx/Volume").Get<Slider>()->IsInteractable());
    EXPECT_TRUE(run.Find(board + "Gui/Volume").Get<Slider>()->IsInteractable());
    run.Tap(board + "Sfx/Heard");
    EXPECT_FALSE(isMuted());
    run.Tap(board + "Sfx/Volume", 0.5f);
    EXPECT_NEAR(SoundFacade::GetVolumeLevel(SoundFacade::eVolumeChannels::SFX_GAME), 0.5f, 0.05f);
    run.Tap("ScreenSettings/Window/Rail/Close");
    EXPECT_EQ(run.Location(), IN_CAFE);
}

TEST_F(FlowTest, TheMusicHasOneVolumeOnTwoPages) {
    GameRun run(device);
    run.GoToCafe();
    OpenSettings(run);
    const std::string here = BOARD + "Settings/Music/", there = "ScreenSettings/Window/Board/Music/";
    const auto volume = [&](const std::string& row) { return run.Find(row + "Volume").Get<Slider>()->Value(); };
    const auto isMuted = [&] { return run.Find(here + "Disc/Muted").Object().IsActive(); };
    run.Tap(here + "Volume", 0.3f);
    run.Tap(BOARD + "Settings/Buttons/Volumes");
    EXPECT_NEAR(volume(there), 0.3f, 0.05f);
    run.Tap(there + "Volume", 0.7f);
    EXPECT_NEAR(volume(there), 0.7f, 0.05f);
    run.Tap(there + "Heard");
    run.Tap("ScreenSettings/Window/Rail/Close");
    // Compared exactly, since both pages must show one shared value, even after the other page has
    // muted the music.
    EXPECT_EQ(volume(here), volume(there));
    EXPECT_TRUE(isMuted());

    run.Tap(here + "Volume", 0.5f);
    // Moving the slider also lifts the mute, though that was set on the other page.
    EXPECT_FALSE(isMuted());
    EXPECT_FALSE(SoundFacade::IsChannelMutedByUser(SoundFacade::eVolumeChannels::MUSIC_MASTER));
}

TEST_F(FlowTest, FitsNotchesAndStandsStill) {
    GameRun run(device);
    Screen::Set({540, 1140}, {0, 30, 540, 1060});
    run.GoToCafe();
    const Rect settings = run.Find("ScreenLayerMainHUD/Safe/Column/Settings").ScreenRect();
    // The safe area ends at 30 + 1060 = 1090 from the bottom, so the button's top edge belongs at
    // 1090 - 162 = 928.
    EXPECT_NEAR(settings.y + settings.height, 1090 - 324 * 0.5f, 1);
    const Rect counter = run.Find("ScreenLayerMainHUD/Safe/Counter").ScreenRect();
    // Measured from the lower edge of the safe area: 30 + 91 = 121.
    EXPECT_NEAR(counter.y + counter.height, 30 + 182 * 0.5f, 1);

    // The spinner of a loading screen turns while the game's time stands still.
    Clock::SetScale(0);
    Facades<ScreenFacade>::Instance()->ShowScreen("ScreenLoadingGeneric", true, false);
    UiRect& spinner = run.Find("ScreenLoadingGeneric/Kiosk/Stand/Spinner");
    const float before = spinner.Object().LocalEuler().z;
    run.app.RunFor(1 / 3.0);
    // A quarter turn in a third of a second, give or take 10 degrees. The remainder removes full
    // turns: from 10 to 280 degrees gives 10 - 280 - 90 = -360, which counts as 0.
    EXPECT_NEAR(std::remainder(before - spinner.Object().LocalEuler().z - 90, 360), 0, 10);
    EXPECT_TRUE(App::IsFrameRateUncapped());
}
}  // namespace
