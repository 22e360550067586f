/*
 * Runs the sound facade inside a real app with the test scene "sounds" loaded and checks what a
 * player would hear. Tests ask the facade or the controller for effects, music or volumes, move
 * time on with Frame or RunFor, then read source states, mixer levels in decibels and the captured
 * log. Endings come back through completions, which Ear collects in order. Frame time moves when a
 * test advances it, so delays and fades can be checked at chosen moments. Tests of saved settings
 * call Start again to play a second run.
 */
#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/frame/App.h"
#include "platform/io/Preferences.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tests/support/TestDevice.h"
#include "ui/sound/AudioListenerPriority.h"
#include "ui/sound/MakeAudioListenerFollowThis.h"
#include "ui/sound/SoundController.h"
#include "ui/sound/SoundFacade.h"

using testing::ElementsAre;
using testing::IsEmpty;
using enum SoundFacade::eVolumeChannels;

namespace {
// Notes group names in the order in which sounds report their end. The group name is what was
// asked for, not the clip: ALARM is heard as "ALARM" though its clip is "REWARD".
struct Ear : Component {
    void Hear(const SoundFacadeSoundEffectInfo& info) { heard.push_back(info.soundGroupName); }
    SoundFacade::Completion Completion() { return SoundFacade::Completion::To<&Ear::Hear>(*this); }
    std::vector<std::string> heard;
};

class SoundFacadeTest : public testing::Test {
protected:
    SoundFacadeTest() { Start(); }
    // Members die in reverse order, so without this reset the log and the ear would go before the
    // app that may still use them.
    ~SoundFacadeTest() override { app.reset(); }

    // Apart from the constructor because ASSERT_TRUE returns from the function on failure, which
    // needs a void function. A second call within a test acts as a restart of the game: a new app,
    // with whatever the last one saved.
    void Start() {
        // The old app must be gone before the next is built; assigning alone would build the new
        // one while the old still lives.
        app.reset();
        app = std::make_unique<App>();
        Resources::AddFolder("tests/ui/sound/data");
        ASSERT_TRUE(Scenes::Load("sounds"));
        // Loading the scene does not finish the set-up, so frames run until the facade exists and
        // the controller reports FINISHED. The facade is asked for first, so the controller is not
        // looked up before it is there.
        ASSERT_TRUE(app->RunUntil(
            [] {
                return SoundFacade::_pExists() && ObjectRegistry::Find<SoundController>()->_pInitialisationState() ==
                                                      InitialisationState::FINISHED;
            },
            1));
        // Made anew at each start, since the previous Ear belonged to the app that was dropped.
        ear = SceneObject::Make("Ear").Add<Ear>();
    }
    static SoundFacade& Facade() { return *SoundFacade::_pInstance(); }
    static float Level(const char* parameter) { return Facade()._pMixer()->Level(parameter); }

    TestDevice device;
    std::unique_ptr<App> app;
    Ref<Ear> ear;
    LogCapture log;
};

// Leaves the fixture's scene behind and copies the "sound" template into a fresh app, so the names
// are looked up in that template's data. The log is cleared after the app is built and read at the
// very end, which makes a problem with any of these sounds fail the test.
TEST_F(SoundFacadeTest, AllSoundsOfTheGameAreThere) {
    app = nullptr;
    app = std::make_unique<App>();
    log.Clear();
    SceneObject::Copy(*Resources::Template("sound"));
    ASSERT_TRUE(app->RunUntil(&SoundFacade::_pExists, 1));
    for (const char* name :
         {"INTERACT", "CASH", "POP", "REVEAL", "REWARD", "ADVISOR", "MEGA_UPGRADE", "GOAL", "TABLE_SEAT_UPGRADE"}) {
        const Ref<SoundSource> source = Facade().PlayOneShotSFX(name);
        ASSERT_TRUE(source) << name;
        EXPECT_TRUE(source->IsPlaying()) << name;
    }
    // No frame has passed since the loop played CASH, so the repeat gives no source instead of
    // doubling the sound.
    EXPECT_FALSE(Facade().PlayOneShotSFX("CASH")) << "a payment asks for it twice";
    EXPECT_TRUE(Facade().PlayLoopingSFX("FIREWORKS")->IsPlaying());
    for (const char* name : {"MUSIC_CAFE", "MUSIC_GOLDEN_DRAGON", "MUSIC_MEXICAN", "MUSIC_LAPLAND"})
        Facade().PlayMusic(name, 1, false);
    // Five seconds outlast the one-second fades, so trouble that shows up later in playing also
    // reaches the log.
    app->RunFor(5);
    EXPECT_EQ(log.Problems(), "");
}

// Three one-shot BELLs use up the room and a fourth is turned away. ALARM still gets in by taking
// over a source that is playing, here the one tagged "first".
TEST_F(SoundFacadeTest, AFullPoolKeepsWhatPlaysUnlessSomethingMattersMore) {
    for (int i = 0; i < 3; ++i)
        EXPECT_TRUE(Facade().PlayOneShotSFX("BELL", 0, ear->Completion(), i == 0 ? "first" : ""));
    EXPECT_FALSE(Facade().PlayOneShotSFX("BELL"));
    const Ref<SoundSource> first = Facade().GetPlayingAudioSourceByTag("first");
    EXPECT_EQ(Facade().PlayOneShotSFX("ALARM", 0, ear->Completion()), first);
    EXPECT_EQ(first->clip, "REWARD");
    app->RunFor(3);
    // Three BELLs and one ALARM were given a completion, yet three endings are heard: the BELL
    // that lost its source to ALARM reports nothing.
    EXPECT_THAT(ear->heard, ElementsAre("BELL", "BELL", "ALARM"));

    // Being turned away for lack of room is normal for a one-shot and logs no error. A loop
    // without room does log one, as the third loop below shows, and so does an unknown name.
    EXPECT_EQ(log.Count(Log::Level::ERROR), 0);
    EXPECT_FALSE(Facade().PlayOneShotSFX("GONG"));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "No SFX with Group ID Key: GONG"), 1);
    Facade().PlayLoopingSFX("BELL");
    Facade().PlayLoopingSFX("BELL");
    EXPECT_FALSE(Facade().PlayLoopingSFX("BELL"));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "No free elements!"), 1);
}

// The three BELLs fill the room, so a BELL asked for inside a completion can play only if the
// ended source was released before the completion ran.
TEST_F(SoundFacadeTest, AnEndedSoundMakesRoomBeforeItsListenerHearsOfIt) {
    std::vector<bool> played;
    for (int i = 0; i < 3; ++i) {
        Facade().PlayOneShotSFX("BELL", 0,
                                {*ear, [&](auto&) { played.push_back(bool(Facade().PlayOneShotSFX("BELL"))); }});
    }
    // Long enough for the first three to end. The BELLs started from the completions carry none of
    // their own, so the list stays at three entries.
    app->RunFor(2.5);
    EXPECT_THAT(played, ElementsAre(true, true, true));
}

TEST_F(SoundFacadeTest, ADelayedSoundCanBeStoppedBeforeItBegins) {
    // The source is handed out at once, although it stays silent until the delay of one second is
    // over.
    const Ref<SoundSource> source = Facade().PlayLoopingSFX("BELL", 1, ear->Completion());
    app->RunFor(0.5);
    EXPECT_FALSE(source->IsPlaying());
    Facade().StopLoopingAudioByAudioSource(source);
    app->Frame(0.03);
    // Stopping a sound that never began still runs its completion, so whoever waits for the end is
    // not left waiting.
    EXPECT_THAT(ear->heard, ElementsAre("BELL"));
    // Passes the moment at which the loop would have begun, to show that the stop also cancelled
    // the pending start.
    app->RunFor(1);
    EXPECT_FALSE(source->IsPlaying());

    const Ref<SoundSource> late = Facade().PlayOneShotSFX("BELL", 1);
    app->RunFor(0.9);
    EXPECT_FALSE(late->IsPlaying());
    app->RunFor(0.2);
    EXPECT_TRUE(late->IsPlaying());
    EXPECT_EQ(late->volume, 0.5f);
}

// A behaviour is picked by its name and decides what a repeated request does: change the source
// already playing and return it, or start another one.
TEST_F(SoundFacadeTest, SpawnBehavioursModifyWhatPlays) {
    const Ref<SoundSource> playing = Facade().PlayLoopingSFX("BELL");
    app->RunFor(1);
    const auto again = [&](std::string_view behaviour) {
        return Facade().PlayLoopingSFX("BELL", 0, {}, {}, behaviour);
    };
    EXPECT_EQ(again("SoundSpawnBehaviourIncreaseExistingVolume"), playing);
    // One request lifts the volume from 0.5 to 0.6.
    EXPECT_FLOAT_EQ(playing->volume, 0.6f);
    // Many more requests than the pitch needs to reach its limit, so the result must be exactly
    // MAX_PITCH and not beyond it.
    for (int i = 0; i < 30; ++i) EXPECT_EQ(again("SoundSpawnBehaviourIncreasePitch"), playing);
    EXPECT_EQ(playing->pitch, SoundSettings::MAX_PITCH);
    // The sound has played for a second by now; a time still above 0.9 shows that neither change
    // restarted it.
    EXPECT_GT(playing->Time(), 0.9);
    // Retriggering rewinds the same source and also drops the volume gained above, from 0.6 back
    // to 0.5.
    EXPECT_EQ(again("SoundSpawnBehaviourRetrigger"), playing);
    EXPECT_EQ(playing->Time(), 0);
    EXPECT_EQ(playing->volume, 0.5f);

    const Ref<SoundSource> other = again("SoundSpawnBehaviourBase");
    EXPECT_FALSE(other == playing);
    Facade().PlayOneShotSFX("BELL");
    Facade().StopAllLoopingAudioByGroupName("BELL");
    EXPECT_FALSE(playing->IsPlaying() || other->IsPlaying());
    SoundFacade::AudioSources sources;
    app->RunFor(0.1);
    // BELL plays the clip "GOAL". Both loops were stopped, so the single match is the one-shot,
    // which stopping the loops by group name must leave alone.
    Facade().GetAllPlayingAudioSourcesByClipName("GOAL", sources);
    EXPECT_EQ(sources.size(), 1u);
}

// The same seed gives the same first value. If playing a sound drew from the shared generator, the
// draw afterwards would be a later value, and the course of the game would depend on its sounds.
TEST_F(SoundFacadeTest, SoundsDoNotTouchTheGamesLuck) {
    Random::Seed(5);
    const std::uint64_t expected = Random::Bits();
    Random::Seed(5);
    Facade().PlayOneShotSFX("INTERACT");
    Facade().PlayMusic("DAY", 0, false);
    EXPECT_EQ(Random::Bits(), expected);
}

TEST_F(SoundFacadeTest, AHeldButtonTapsTenTimesASecond) {
    int taps = 0;
    for (int i = 0; i < 100; ++i) {
        taps += Facade().PlayOneShotSFX("INTERACT") ? 1 : 0;
        app->Frame(0.02);
    }
    // 100 frames of 0.02 make two seconds, so ten taps a second give 20. If rounding makes the gap
    // six frames instead of five, 17 remain, hence the range.
    EXPECT_THAT(taps, testing::AllOf(testing::Ge(16), testing::Le(20)));
}

// The first BELL is still waiting out its delay when the second is asked for; a waiting sound must
// not turn away one that is due now.
TEST_F(SoundFacadeTest, ASoundThatWaitsSilencesNone) {
    Facade().PlayOneShotSFX("BELL", 1);
    EXPECT_TRUE(Facade().PlayOneShotSFX("BELL"));
}

TEST_F(SoundFacadeTest, APressThatMakesNoSoundTaps) {
    const auto taps = [] { return bool(Facade().GetPlayingAudioSourceByClipName("INTERACT")); };
    Facade().PlayOneShotSFX("BELL");
    // A sound has begun in this frame, so the tap is left out.
    Facade().TapIfSilent();
    EXPECT_FALSE(taps());
    app->Frame(0.03);
    Facade().PlayOneShotSFX("BELL", 1);  // later
    // The first BELL is still sounding, but it began in an earlier frame, and the second is merely
    // waiting. Neither counts as a sound for this press, so the tap is played.
    Facade().TapIfSilent();
    EXPECT_TRUE(taps());
}

/// Takes sounds, and lets nothing be heard.
struct DeafDevice final : SoundDevice {
    int AddClip(const SoundSamples&) override { return 0; }
    int Start(int, double, const Voice&) override { return 0; }
    int StartStream(const Voice&) override { return 0; }
    void Append(int, const SoundSamples&) override {}
    // Nothing is consumed here, so the count stays the same whatever is appended.
    int PiecesLeft(int) override { return 9; }
    void Change(int, const Voice&) override {}
    void Stop(int) override {}
    void SetPaused(bool) override {}
};

TEST_F(SoundFacadeTest, TheOldTunePlaysUntilTheNewOneIsThere) {
    const Ref<SoundSource> first = ObjectRegistry::FindObject("Sound/Music1")->Get<SoundSource>();
    Facade().PlayMusic("DAY", 0, false);
    // Swapped in after DAY has begun, so that the old tune is already playing when NIGHT is asked
    // for.
    Sounds::Engine().SetDevice(std::make_unique<DeafDevice>());
    Facade().PlayMusic("NIGHT", 1, false);
    // One frame five times as long as the fade. Had the fade begun with the request, the old tune
    // would be gone; it must instead stay at full level, 0 dB.
    app->Frame(5);  // while the café loads
    EXPECT_TRUE(first->IsPlaying());
    EXPECT_EQ(Level("Music1Volume"), 0);
    const auto isOver = [&] { return !first->IsPlaying(); };
    // Loading takes real time, which frame time cannot hurry, so each turn sleeps as well as
    // advancing a frame. The limit is 1000 turns of 5 ms, about five seconds, after which the test
    // fails rather than hangs.
    for (int i = 0; i < 1000 && !isOver(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        app->Frame(0.1);
    }
    EXPECT_TRUE(isOver());
    EXPECT_EQ(Level("Music2Volume"), 0);
}

TEST_F(SoundFacadeTest, MusicFadesFromTrackToTrack) {
    const auto track = [](const char* name) {
        return ObjectRegistry::FindObject(std::string("Sound/") + name)->Get<SoundSource>();
    };
    const Ref<SoundSource> first = track("Music1"), second = track("Music2");
    Facade().PlayMusic("DAY", 1, false);
    EXPECT_TRUE(first->IsPlaying());
    app->RunFor(0.5, 0.05);
    const float reached = Level("Music1Volume");
    // Halfway through, the curve stands at the root of 1 - 0.5 * 0.5, about 0.866, which puts the
    // level near -10.7 dB on the way from -80 to 0.
    EXPECT_NEAR(reached, -80 + 80 * std::sqrt(0.75f), 0.01f);
    Facade().PlayMusic("NIGHT", 1, false);
    EXPECT_EQ(second->clip, "MUSIC_LAPLAND");
    // A frame of almost no length shows where the fade-out starts: at the level the interrupted
    // fade-in had reached, without a jump to full volume.
    app->Frame(1e-6);
    EXPECT_NEAR(Level("Music1Volume"), reached, 0.01f);
    app->RunFor(1.1, 0.05);
    EXPECT_FALSE(first->IsPlaying());
    EXPECT_EQ(Level("Music1Volume"), -80);
    EXPECT_EQ(Level("Music2Volume"), 0);

    // Asking for the tune that is playing does not start it again, so its time runs on. With true
    // as the last argument, as below, it starts afresh on the other track.
    Facade().PlayMusic("NIGHT", 0, false);  // plays already
    EXPECT_GT(second->Time(), 1);
    Facade().PlayMusic("NIGHT", 0, true);
    EXPECT_TRUE(first->IsPlaying());
    EXPECT_FALSE(second->IsPlaying());
    EXPECT_EQ(Level("Music1Volume"), 0);

    Facade().FadeMusicOut(1);
    app->RunFor(0.5);
    // Asked for halfway through its own fade-out, the tune turns round on the same track. The run
    // after it outlasts the old fade, which must not silence the track after all.
    Facade().PlayMusic("NIGHT", 0.2f, false);  // on its way out: comes back
    app->RunFor(1.5);
    EXPECT_EQ(Level("Music1Volume"), 0);
    Facade().FadeMusicOut(0);
    EXPECT_FALSE(first->IsPlaying() || second->IsPlaying());

    EXPECT_EQ(log.Problems(), "");
    Facade().PlayMusic("NOTHING", 0, false);
    EXPECT_FALSE(first->IsPlaying());
    Facade().PlayMusic("POLKA", 0, false);
    EXPECT_EQ(log.Count(Log::Level::ERROR, "No Music with Group ID Key: POLKA"), 1);
}

TEST_F(SoundFacadeTest, TheGamesEffectsFadeUntilTheSceneChanges) {
    Facade().FadeGameSFXOut(1, true);
    app->RunFor(0.5, 0.05);
    // The same curve run the other way: halfway down the level is also about -10.7 dB.
    EXPECT_NEAR(Level("SFXGameVolume"), -80 * (1 - std::sqrt(0.75f)), 0.01f);
    app->RunFor(0.6);
    EXPECT_EQ(Level("SFXGameVolume"), -80);
    Resources::AddFolder("tests/core/data");
    ASSERT_TRUE(Scenes::Load("empty"));
    // The second argument of the fade ties it to the scene. Loading another one restores the level
    // at once, with no frame in between.
    EXPECT_EQ(Level("SFXGameVolume"), 0);
}

TEST_F(SoundFacadeTest, ChannelsHaveLevelsAndMutes) {
    // Levels are kept between 0.0001 and 1 and turned into decibels as 20 * log10: 0.0001 gives
    // -80, 0.1 gives -20 and 1 gives 0. The lower bound keeps zero out of the logarithm.
    const struct { float asked, kept, decibels; } cases[] = {{0, 0.0001f, -80}, {2, 1, 0}, {0.1f, 0.1f, -20}};
    for (const auto& c : cases) {
        SoundFacade::SetVolumeLevel(SFX_GAME, c.asked);
        EXPECT_EQ(SoundFacade::GetVolumeLevel(SFX_GAME), c.kept);
        EXPECT_NEAR(Level("SFXGameVolume"), c.decibels, 0.001f);
    }
    SoundFacade::UserMuteChannel(SFX_GAME, true);
    // A level set while muted is remembered but not heard. The last one was 0.1, so 0 dB after
    // unmuting shows that the 1 was kept.
    SoundFacade::SetVolumeLevel(SFX_GAME, 1);
    EXPECT_EQ(Level("SFXGameVolume"), -80);
    SoundFacade::UserMuteChannel(SFX_GAME, false);
    EXPECT_EQ(Level("SFXGameVolume"), 0);

    SoundFacade::RequestMuteChannel(SFX_GAME, true, *ear, 1);
    SoundFacade::RequestMuteChannel(SFX_GAME, true, Facade(), 2);
    // Requests are held per requester, so the channel stays muted until the last of them is
    // withdrawn.
    SoundFacade::RequestMuteChannel(SFX_GAME, false, *ear, 1);
    EXPECT_EQ(Level("SFXGameVolume"), -80);
    SoundFacade::RequestMuteChannel(SFX_GAME, false, Facade(), 2);
    EXPECT_EQ(Level("SFXGameVolume"), 0);
}

TEST_F(SoundFacadeTest, LevelsLastFromThePauseOn) {
    SoundFacade::SetVolumeLevel(SFX_GUI, 0.1f);
    SoundFacade::UserMuteChannel(SFX_GAME, true);
    SoundFacade::UserMuteChannel(MUSIC_MASTER, true);
    SoundController::_pInstance()->SetMusicVolume(0.5f);
    SceneObject::Make("Pause").Add<OnApplicationPauseManager>();
    app->SetPaused(true);
    // Changed after the pause, so the saved value read below is still 0.1: levels are written at
    // the pause and not at each change.
    SoundFacade::SetVolumeLevel(SFX_GUI, 1);
    EXPECT_FLOAT_EQ(Preferences::GetFloat("sfv_3"), 0.1f);
    EXPECT_EQ(Preferences::GetInt("sfm_4"), 1);
    app->SetPaused(false);
    // Brings the level back in line with the saved one before the restart.
    SoundFacade::SetVolumeLevel(SFX_GUI, 0.1f);

    Start();
    EXPECT_NEAR(Level("SFXGUIVolume"), -20, 0.001f);
    EXPECT_EQ(Level("SFXGameVolume"), -80);
    EXPECT_EQ(SoundController::_pInstance()->GetMusicVolumeSliderValue(), 0.5f);
    // The controller's slider uses the natural logarithm: 20 * ln(0.5) is -13.863, where the
    // channels' formula would give about -6.
    EXPECT_NEAR(Level("MusicVolume"), -13.863f, 0.001f);
    EXPECT_EQ(Level("MusicMasterVolume"), -80) << "the other volume has undone it";
}

TEST_F(SoundFacadeTest, AnOldSecondVolumeOfTheMusicIsJoinedWithTheOther) {
    app.reset();
    {
        // Stands for a previous run that leaves a value behind. The block ends it before Start
        // builds the next app.
        const App earlierRun;
        Preferences::SetFloat("sfv_1", 0.0001f);
    }
    Start();
    EXPECT_EQ(SoundController::_pInstance()->GetMusicVolumeSliderValue(), 0.001f);
    SoundController::_pInstance()->SetMusicVolume(1);
    // The sum is checked because both levels act on the music. With the slider at full, nothing of
    // the old second volume may remain to hold it down.
    EXPECT_EQ(Level("MusicVolume") + Level("MusicMasterVolume"), 0);
}

// NaN compares false with everything, so an ordinary clamp lets it through. Both stores are tried:
// the preference of a channel and the saved field of the controller.
TEST_F(SoundFacadeTest, ASavedLevelThatIsNoNumberCountsAsFull) {
    app.reset();
    {
        const App earlierRun;
        Preferences::SetFloat("sfv_3", NAN);
        SaveManager::SaveField<float>("SOUND_MV", NAN);
    }
    Start();
    EXPECT_EQ(SoundFacade::GetVolumeLevel(SFX_GUI), 1);
    EXPECT_EQ(SoundController::_pInstance()->GetMusicVolumeSliderValue(), 1);
}

TEST_F(SoundFacadeTest, SlidersAndAdvertsSetTheVolume) {
    SoundController& controller = *SoundController::_pInstance();
    controller.SetSFXVolume(0);
    EXPECT_EQ(controller.GetSFXVolumeSliderValue(), 0.001f);
    // The slider's floor of 0.001 keeps the logarithm finite: 20 * ln(0.001) is -138.155.
    EXPECT_NEAR(Level("SFXMaster"), -138.155f, 0.001f);
    // A level other than full, so that the end of the advert must restore this one and cannot pass
    // by setting 0 dB.
    SoundFacade::SetVolumeLevel(MASTER, 0.1f);
    controller.OnBeginFullScreenAd();
    EXPECT_EQ(Level("MasterVolume"), -80);
    controller.OnEndFullScreenAd();
    EXPECT_NEAR(Level("MasterVolume"), -20, 0.001f);
    controller.OnBeginFullScreenAd();
    // The controller goes while the advert is still on and will never get the end call, so its
    // mute has to be lifted with it, or the game would stay silent.
    SceneObject::Destroy(controller.Object());
    app->Frame(0.03);
    EXPECT_NEAR(Level("MasterVolume"), -20, 0.001f);
    EXPECT_FALSE(SoundController::_pInstance());
}

TEST_F(SoundFacadeTest, TheListenerFollows) {
    SceneObject& camera = SceneObject::Make("Camera");
    camera.SetPosition({1, 2, 3});
    camera.Add<MakeAudioListenerFollowThis>();
    app->Frame(0.03);
    const Ref<SceneObject> listener = ObjectRegistry::FindObject("Sound/Listener");
    EXPECT_EQ(listener->Position(), Vec3(1, 2, 3));
    SceneObject::Destroy(camera);
    app->RunFor(0.1);
    // With its target destroyed, the listener stays at the last position instead of falling back
    // to the origin.
    EXPECT_EQ(listener->Position(), Vec3(1, 2, 3));
}

TEST_F(SoundFacadeTest, TheMostImportantListenerIsOn) {
    ASSERT_TRUE(Scenes::Load("listeners"));
    // Leaves out listeners that carry no priority, since those take no part in the contest.
    const auto on = [] {
        std::vector<std::string> names;
        for (const Ref<SoundListener>& listener : ObjectRegistry::FindAll<SoundListener>())
            if (listener->IsEnabled() && listener->Get<AudioListenerPriority>()) names.push_back(listener->Name());
        return names;
    };
    EXPECT_THAT(on(), ElementsAre("High"));
    // The turn passes on at once, without a frame, whether the object is switched off, as here, or
    // just its priority component, as below.
    ObjectRegistry::FindObject("High")->SetActive(false);
    EXPECT_THAT(on(), ElementsAre("Equal"));
    ObjectRegistry::FindObject("Equal")->Get<AudioListenerPriority>()->SetEnabled(false);
    EXPECT_THAT(on(), ElementsAre("Low"));
    ObjectRegistry::FindObject("Low")->Get<AudioListenerPriority>()->SetEnabled(false);
    EXPECT_THAT(on(), IsEmpty());
}
}  // namespace
