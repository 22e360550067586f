/*
 * Tests sound at three levels: samples made from the game's recipes are measured, SoundEngine
 * plays to a Notebook that writes down the calls, and OpenAlDevice plays into a file or pipe that
 * is read back. The engine is driven by hand: Advance lets playing time pass, and Render tells the
 * device what is to be heard now. Samples come from other threads, so a test that needs them first
 * waits until a voice appears. The fixtures build on one another, from a folder with small recipes
 * to a recording device.
 */
#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <future>
#include <span>
#include <thread>

#include <fmt/format.h>

#include "platform/audio/OpenAlDevice.h"
#include "platform/audio/SoundEngine.h"
#include "platform/base/Log.h"
#include "platform/io/Files.h"
#include "platform/io/OpenFile.h"

namespace {

// ---- the sounds of the game

float LargestStep(const SoundSamples& samples, std::size_t channel) {
    const auto channels = static_cast<std::size_t>(samples.channels);
    int step = 0;
    // The channels alternate in the values, so neighbours of one channel are that many places
    // apart: in stereo, channel 1 compares index 3 with 1, then 5 with 3.
    for (std::size_t i = channel + channels; i < samples.values.size(); i += channels)
        step = std::max(step, std::abs(samples.values[i] - samples.values[i - channels]));
    return static_cast<float>(step);
}

/// In decibels, over the loudest moment of this length.
float Loudness(const SoundSamples& samples, double seconds) {
    // The length of the window in values, counting all channels.
    const std::size_t moment =
        static_cast<std::size_t>(seconds * SoundSamples::RATE) * static_cast<std::size_t>(samples.channels);
    double sum = 0, loudest = 0;
    for (std::size_t i = 0; i < samples.values.size(); ++i) {
        const auto square = [&](std::size_t at) { return std::pow(samples.values[at] / 32768.0, 2); };
        // A sliding sum: the new square comes in and the one that falls out of the window is taken
        // off, so the cost does not grow with the window. A sound shorter than the window is still
        // divided by its full length and counts as quieter.
        sum += square(i) - (i >= moment ? square(i - moment) : 0);
        loudest = std::max(loudest, sum);
    }
    // The powers of the channels are added: a full-scale sine gives -3 dB in mono, and 3 dB more
    // if it is on both sides of a stereo sound. Silence gives minus infinity, which no range below
    // accepts.
    return static_cast<float>(10 * std::log10(loudest * samples.channels / static_cast<double>(moment)));
}

TEST(SoundFilesTest, AllAreEvenAndWithoutClicks) {
    Files::SetDataFolder("data");
    LogCapture log;
    SoundLibrary library;
    // Refers to a recipe inside the library, as its thread does. The library is declared before
    // the list and therefore outlives it, and a future from std::async waits for its thread when
    // it is destroyed.
    struct Made {
        const SoundRecipe& recipe;
        std::future<SoundSamples> samples;
    };
    std::vector<Made> all;
    for (const auto& file : std::filesystem::directory_iterator("data/sounds")) {
        const std::string name = file.path().stem();
        if (!library.Has(name)) continue;
        const SoundRecipe& recipe = library.Get(name).recipe;
        all.push_back({recipe, std::async(std::launch::async, [&recipe] {
                           if (!recipe.isTune) return Synthesise(recipe);
                           // From round to round it closes: what hangs in the air goes on.
                           constexpr double BEFORE = 8;
                           // Starts eight seconds before the end and throws those away. A tune of
                           // 60 seconds is played from 52 to 60 and then measured over the full
                           // round that follows, with the echoes of its end in the beginning.
                           TunePlayer player(recipe, recipe.seconds - BEFORE);
                           player.Next(BEFORE);
                           return player.Next(recipe.seconds);
                       })});
    }
    // The recipes were read in the loop above, so their problems are in the log by now.
    EXPECT_EQ(log.Problems(), "");
    // Guards against a folder that was not found or is nearly empty, for which the loop below
    // would pass without a check.
    ASSERT_GE(all.size(), 10u);
    for (Made& made : all) {
        SCOPED_TRACE(made.recipe.name);
        const SoundSamples samples = made.samples.get();
        const auto [lowest, highest] = std::ranges::minmax(samples.values);
        // Leaves room for sounds that play together: two such peaks add up to 0.7 of full scale.
        // The int keeps -(-32768) from overflowing.
        EXPECT_LT(std::max<int>(-lowest, highest), 0.35f * 32768);
        EXPECT_THAT(Loudness(samples, 0.125), testing::AllOf(testing::Gt(-33), testing::Lt(-19)));
        if (made.recipe.isTune) {
            // About -29 LUFS.
            EXPECT_NEAR(Loudness(samples, samples.Seconds()), -28.8f, 1) << "Change its volume.";
        }
        for (std::size_t channel = 0; channel < static_cast<std::size_t>(samples.channels); ++channel) {
            const int first = samples.values[channel];
            const int last =
                samples.values[samples.values.size() - static_cast<std::size_t>(samples.channels) + channel];
            if (made.recipe.isLoop) {
                // Going from the last sample back to the first may be no bigger a jump than the
                // sound has within itself; a bigger one would click in each round.
                EXPECT_LE(std::abs(first - last), LargestStep(samples, channel));
            } else {
                // Without a loop, a sound has to begin and end close to zero, here within about
                // 0.12 percent of full scale.
                EXPECT_LT(std::abs(first), 40);
                EXPECT_LT(std::abs(last), 40);
            }
        }
    }
}

// ---- playing

class SoundEngineTest : public testing::Test {
protected:
    SoundEngineTest() {
        Files::Write(folder / "sounds/HUM.json", R"({"seconds": 1, "loop": true, "room": 0, "notes": ["0 hum A3 0 1"],
            "instruments": {"hum": {"wave": "sine", "attack": 0.001, "release": 0.01}}})");
        Files::Write(folder / "sounds/BELL.json", R"({"seconds": 2, "notes": ["0 bell A4"],
            "instruments": {"bell": {"wave": "partials", "partials": [[1, 0, 1.5]]}}})");
        Files::Write(folder / "sounds/POLKA.json", R"({"tempo": 240, "chords": ["C"],
            "tracks": [{"plays": "hum", "bars": ["r"]}], "instruments": {"hum": {"wave": "sine"}}})");
        // Done in the base class, so the recipes are in place before the engine of a derived
        // fixture is made.
        Files::SetDataFolder(folder);
    }
    ~SoundEngineTest() override {
        Files::SetDataFolder("data");
        std::filesystem::remove_all(folder);
    }

    // The process number keeps test processes that run side by side out of each other's folder.
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("sound-{}", getpid());
};

TEST_F(SoundEngineTest, PlaysOnItsTimeWithoutADevice) {
    LogCapture log;
    SoundEngine engine;
    SoundSettings settings{.clip = "BELL"};
    // The source keeps looking at these settings: the changes below take effect without telling
    // it, so they have to outlive it.
    SoundEngine::Source source(engine, settings);
    const auto lasts = [&] {
        double seconds = 0;
        // Counts the time until the source ends, and gives up at 10 for one that loops. A quarter
        // is exact in binary, so the results can be compared for equality.
        for (; source.IsPlaying() && seconds < 10; seconds += 0.25) engine.Advance(0.25);
        return seconds;
    };
    source.Play();
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_EQ(lasts(), 2);
    settings.pitch = 2;
    source.Play();
    EXPECT_EQ(lasts(), 1);

    settings.pitch = 1;
    source.Play();
    engine.Advance(1.5);
    source.Pause();
    EXPECT_FALSE(source.IsPlaying());
    // Time does not pass for a paused source: it resumes at 1.5 and has 0.5 of its 2 seconds left.
    engine.Advance(5);
    source.Play();
    EXPECT_EQ(source.Time(), 1.5);
    EXPECT_EQ(lasts(), 0.5);
    source.Play();
    // A finished source starts from the beginning on Play; moved to 1, it has one second left.
    source.SetTime(1);
    EXPECT_EQ(lasts(), 1);

    settings.isLoop = true;
    source.Play();
    EXPECT_EQ(lasts(), 10);
    // Ten seconds are five full rounds of two, which puts it back at the start.
    EXPECT_EQ(source.Time(), 0);
    source.Stop();
    EXPECT_FALSE(source.IsPlaying());
    settings.clip.clear();
    source.Play();
    EXPECT_FALSE(source.IsPlaying());

    settings = {.clip = "NO SUCH SOUND"};
    // An unknown clip counts as playing, but ends soon, so nothing that waits for its end hangs.
    // The second attempt does not log the error again.
    for (int i = 0; i < 2; ++i) {
        source.Play();
        EXPECT_TRUE(source.IsPlaying());
        EXPECT_LT(lasts(), 0.5);
    }
    EXPECT_EQ(log.Count(Log::Level::ERROR), 1);
}

/// Writes down what it is told.
class Notebook final : public SoundDevice {
public:
    struct Heard {
        int clip;
        double from;
        Voice voice;
    };
    int AddClip(const SoundSamples& samples) override {
        EXPECT_FALSE(samples.values.empty());
        return ++clips;
    }
    // The numbers count upwards and are not used again, so the first entry of the map is the
    // oldest voice still on.
    int Start(int clip, double fromSeconds, const Voice& voice) override {
        heard[++last] = {clip, fromSeconds, voice};
        return last;
    }
    // A stream is noted as clip 0, a number that AddClip does not give out.
    int StartStream(const Voice& voice) override { return Start(0, 0, voice); }
    void Append(int stream, const SoundSamples& piece) override {
        EXPECT_TRUE(heard.contains(stream));
        pieces.push_back(piece);
    }
    // Nothing really plays here: a test sets playedPieces to say how many are over.
    int PiecesLeft(int) override { return static_cast<int>(pieces.size()) - playedPieces; }
    void Change(int voice, const Voice& changed) override { heard.at(voice).voice = changed; }
    // Fails if the engine stops a voice that is not on, or stops it twice.
    void Stop(int voice) override { EXPECT_EQ(heard.erase(voice), 1u); }
    void SetPaused(bool) override {}

    std::map<int, Heard> heard;
    std::vector<SoundSamples> pieces;
    int playedPieces = 0;
    int clips = 0;
    int last = 0;
};

class HeardSoundTest : public SoundEngineTest {
protected:
    // The engine takes over the notebook and deletes it; the reference is for looking in while the
    // engine lives.
    HeardSoundTest() { engine.SetDevice(std::unique_ptr<SoundDevice>(&device)); }

    /// The samples are made by another thread.
    void WaitForSamples(SoundEngine::Source& source) {
        source.Play();
        // Waits up to about five seconds. Finished samples are handed to the device in Render, so
        // sleeping alone would not do. It works for the first voice of a test, since it stops as
        // soon as one is heard.
        for (int i = 0; i < 1000 && device.heard.empty(); ++i) {
            engine.Render();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        ASSERT_FALSE(device.heard.empty());
    }
    // Lets a tenth of a second pass before looking, so that changes which take time have arrived.
    // The reference stays valid as long as the voice is on, and it shows later changes too.
    const SoundDevice::Voice& OnlyVoice() {
        engine.Advance(0.1);
        engine.Render();
        EXPECT_EQ(device.heard.size(), 1u);
        return device.heard.begin()->second.voice;
    }

    Notebook& device = *new Notebook;
    SoundEngine engine;
};

TEST_F(HeardSoundTest, GroupsWeakenWhatPlaysThroughThem) {
    engine.AddGroup("All");
    engine.AddGroup("Effects", "All", -6);
    SoundSettings settings{.clip = "HUM", .group = "Effects", .volume = 0.5f, .isLoop = true};
    SoundEngine::Source source(engine, settings);
    WaitForSamples(source);
    // -6 dB is a factor of about 0.5, on top of the volume of 0.5.
    EXPECT_NEAR(OnlyVoice().gain, 0.5f * 0.5f, 0.01f);
    EXPECT_TRUE(engine.SetLevel("All", -20));
    EXPECT_EQ(engine.Level("All"), -20);
    // -20 dB on the parent group is another factor of 0.1.
    EXPECT_NEAR(OnlyVoice().gain, 0.5f * 0.5f * 0.1f, 0.001f);
    EXPECT_FALSE(engine.SetLevel("Elsewhere", 0));
    EXPECT_EQ(engine.Level("Elsewhere"), std::nullopt);
    engine.AddGroup("All", "Effects");  // round in a circle: must not hang
    OnlyVoice();
}

TEST_F(HeardSoundTest, APressThatSilencesAllIsHeardItself) {
    engine.AddGroup("All");
    const SoundSettings settings{.clip = "HUM", .group = "All", .isLoop = true};
    SoundEngine::Source source(engine, settings);
    WaitForSamples(source);
    source.Play();
    // No time has passed since the press, so the next Render still gives it full gain. Only once
    // time advances does the lower level arrive, and -80 dB is a factor of 0.0001.
    engine.SetLevel("All", -80);
    engine.Render();
    EXPECT_EQ(device.heard.begin()->second.voice.gain, 1);
    EXPECT_LT(OnlyVoice().gain, 0.001f);
    // Upwards there is no delay: the next Render has the full gain again.
    engine.SetLevel("All", 0);
    engine.Render();
    EXPECT_EQ(device.heard.begin()->second.voice.gain, 1);
}

TEST_F(HeardSoundTest, EffectsThatBeginTogetherLeaveEachOtherRoom) {
    const SoundSettings settings{.clip = "BELL"};
    // A deque leaves its elements where they are when it grows, so the engine and the references
    // to earlier sources stay right.
    std::deque<SoundEngine::Source> sources;
    WaitForSamples(sources.emplace_back(engine, settings));
    const auto gainOfNext = [&] {
        sources.emplace_back(engine, settings).Play();
        // Renders without advancing: for the engine, these sounds begin at the same moment.
        for (int frame = 0; frame < 3; ++frame) engine.Render();
        return device.heard.at(device.last).voice.gain;
    };
    const float second = gainOfNext(), third = gainOfNext();
    EXPECT_LT(second, 0.85f);
    EXPECT_LT(third, second);
    // What already plays is not turned down; the later ones give way.
    EXPECT_EQ(device.heard.begin()->second.voice.gain, 1);
    // The bells last two seconds and still ring, so it is the time since they began that counts,
    // not whether they are over.
    engine.Advance(0.6);
    EXPECT_EQ(gainOfNext(), 1);
}

TEST_F(HeardSoundTest, ATuneIsMadeWhileItIsHeard) {
    const SoundSettings settings{.clip = "POLKA", .isLoop = true};
    SoundEngine::Source source(engine, settings);
    // Awaited means asked to play but not yet heard, so it is false before Play and false again
    // once the device has begun the stream.
    EXPECT_FALSE(source.IsAwaited());
    source.Play();
    EXPECT_TRUE(source.IsAwaited());
    WaitForSamples(source);
    EXPECT_FALSE(source.IsAwaited());
    const auto waitFor = [&](std::size_t pieces) {
        for (int i = 0; i < 2000 && device.pieces.size() < pieces; ++i) {
            engine.Render();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        EXPECT_GE(device.pieces.size(), pieces);
    };
    // Some pieces ahead, and further ones only when those are over.
    waitFor(3);
    // Claims that the first three are over, which has to bring further pieces.
    device.playedPieces = 3;
    waitFor(6);
    // Plenty of chances to make too many: with three played, the supply has to stay below twelve.
    for (int i = 0; i < 50; ++i) {
        engine.Render();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    EXPECT_LT(device.pieces.size(), 12u);

    // They fit together, and go round as often as wanted: the tune lasts one second.
    std::vector<std::int16_t> heard;
    for (const SoundSamples& piece : device.pieces) heard.insert(heard.end(), piece.values.begin(), piece.values.end());
    const SoundRecipe recipe = SoundLibrary().Get("POLKA").recipe;
    // A second player makes the same length in one go. The joined pieces have to match it sample
    // for sample, across the end of the round too.
    const SoundSamples whole = TunePlayer(recipe).Next(SoundSamples{recipe.channels, heard}.Seconds());
    EXPECT_TRUE(heard == whole.values);
}

TEST_F(HeardSoundTest, ComesFromWhereItIs) {
    SoundSettings settings{.clip = "HUM", .isLoop = true, .space = 1, .maxDistance = 10};
    SoundEngine::Source source(engine, settings);
    source.position = {5, 0, 4};
    WaitForSamples(source);
    EXPECT_EQ(OnlyVoice().gain, 0);  // nobody listens
    const Quat toTheRight = FromEuler({0, 90, 0});
    engine.SetListener(SoundEngine::Listener{{5, 0, 0}, toTheRight});
    const SoundDevice::Voice& voice = OnlyVoice();
    // The source is 4 away from the listener, and the gain falls as one over the distance.
    EXPECT_NEAR(voice.gain, 0.25f, 0.001f);
    EXPECT_LT(glm::distance(voice.direction, Vec3(-1, 0, 0)), 0.001f);  // on the left of who looks along x
    source.position = {5, 0, 400};
    // Beyond maxDistance it gets no quieter: 400 away counts as 10, which gives a tenth.
    EXPECT_NEAR(OnlyVoice().gain, 0.1f, 0.001f);
    settings.rolloff = SoundRolloff::LINEAR;
    // A linear fall reaches zero at maxDistance.
    EXPECT_EQ(OnlyVoice().gain, 0);
    settings.space = 0;
    settings.pan = 1;
    // Without space the distance has no effect, and the pan alone sets the direction.
    EXPECT_EQ(OnlyVoice().gain, 1);
    EXPECT_EQ(voice.direction, Vec3(1, 0, 0));
}

TEST_F(HeardSoundTest, TheMostImportantAreHeard) {
    // The sources refer to these settings, and a deque does not move them when more are added.
    std::deque<SoundSettings> settings;
    std::deque<SoundEngine::Source> sources;
    const auto add = [&](int priority, std::string clip) {
        settings.push_back({.clip = std::move(clip), .isLoop = true, .priority = priority});
        return &sources.emplace_back(engine, settings.back());
    };
    SoundEngine::Source& important = *add(1, "HUM");
    WaitForSamples(important);
    const int itsVoice = device.heard.begin()->first;
    // One source more than there are voices. The newcomers have the lower priority, so one of them
    // has to go without.
    for (int i = 0; i < SoundEngine::MAX_VOICES; ++i) add(0, "HUM")->Play();
    engine.Advance(0.25);
    engine.Render();
    EXPECT_EQ(device.heard.size(), std::size_t{SoundEngine::MAX_VOICES});
    EXPECT_TRUE(device.heard.contains(itsVoice));
    // The one left out is silent but goes on playing as far as its owner can tell.
    EXPECT_TRUE(std::ranges::all_of(sources, &SoundEngine::Source::IsPlaying));

    // A place becomes free: the one left out comes in where it would be by now.
    const int latest = device.last;
    important.Stop();
    // With two gone, one place fewer than the limit is needed. The paused one has to be among
    // those heard, or nobody would be left to come in.
    sources[5].Pause();
    engine.Advance(0.25);
    engine.Render();
    EXPECT_EQ(device.heard.size(), std::size_t{SoundEngine::MAX_VOICES} - 1);
    EXPECT_GT(device.last, latest);
}

// ---- the real thing

/// Writes what is heard into a file. The library reads its settings once, so its place is always the same.
class WaveDeviceTest : public SoundEngineTest {
protected:
    WaveDeviceTest() {
        // Written, and named in the environment, before a device is opened, since the settings are
        // not read again later.
        const std::filesystem::path settings = folder / "alsoft.conf";
        Files::Write(settings, "[wave]\nfile = " + wave.string() + "\n");
        setenv("ALSOFT_CONF", settings.c_str(), 1);
        setenv("ALSOFT_DRIVERS", "wave", 1);
    }

    /// Of the left side, whatever format the device chose.
    static std::vector<float> SamplesOf(const std::string& bytes) {
        // Copies bytes out at an offset, which need not be aligned for the type. The second
        // argument only tells which type is wanted.
        const auto number = [&](std::size_t at, auto value) {
            return std::memcpy(&value, bytes.data() + at, sizeof value), value;
        };
        // Channels and bits stand at fixed places in a wave header.
        const int channels = number(22, std::uint16_t{}), bits = number(34, std::uint16_t{});
        const std::size_t step = static_cast<std::size_t>(bits / 8 * channels);
        std::vector<float> samples;
        // Skips the name and the size of the data chunk. A step covers one sample of all channels,
        // 4 bytes for 16-bit stereo, so what is read is the first channel. The size in the header
        // is not used; it goes on to the end of the bytes.
        for (std::size_t at = bytes.find("data") + 8; at + step <= bytes.size(); at += step)
            samples.push_back(bits == 32 ? number(at, float{})
                                         : static_cast<float>(number(at, std::int16_t{})) / 32768);
        return samples;
    }
    /// The loudness of the hum lies in its slope; a click is many times steeper.
    static void ExpectHumWithoutAClick(const std::vector<float>& samples) {
        // Starting from zero, a sound that sets in at full height counts as a click as well.
        float last = 0, loudest = 0, steepest = 0;
        for (const float x : samples) {
            loudest = std::max(loudest, std::abs(x));
            steepest = std::max(steepest, std::abs(x - last));
            last = x;
        }
        EXPECT_GT(loudest, 0.02f);
        EXPECT_LT(steepest, loudest * 0.08f);  // 220 Hz: 0.03 for each sample
    }

    const std::filesystem::path wave = folder / "heard.wav";
};

TEST_F(WaveDeviceTest, IsSentNoMoreOfATuneOnceItIsUnplugged) {
    std::filesystem::create_symlink("/dev/full", wave);  // the first sound ends it
    const auto device = OpenAlDevice::Open();
    ASSERT_TRUE(device);
    const int stream = device->StartStream({});
    device->Append(stream, {1, std::vector<std::int16_t>(100)});
    // One piece was appended, so a device at work reports 1 and later 0. More than 1 is how a lost
    // device says that it wants nothing more; this waits up to three seconds for it.
    for (int i = 0; i < 300 && device->PiecesLeft(stream) <= 1; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_GT(device->PiecesLeft(stream), 1);
}

TEST_F(WaveDeviceTest, IsNotWaitedForWhenItHangsAndTheGamePauses) {
    constexpr int LEAST_PIPE = 4096;  // 23 ms of sound
    ASSERT_EQ(mkfifo(wave.c_str(), 0600), 0);
    // Open for both directions, the pipe needs no partner: this call does not block, and neither
    // does the device when it opens its end to write.
    const OpenFile listener(open(wave.c_str(), O_RDWR | O_NONBLOCK | O_CLOEXEC));
    ASSERT_EQ(fcntl(listener.Descriptor(), F_SETPIPE_SZ, LEAST_PIPE), LEAST_PIPE);
    auto device = OpenAlDevice::Open();
    ASSERT_TRUE(device);
    // Far longer than the pipe can hold, so by now it is full and the device is stuck in a write.
    std::this_thread::sleep_for(std::chrono::milliseconds(200));

    // On a thread of its own, so that a pause that hangs fails the check instead of stopping the
    // test.
    const auto pause = std::async(std::launch::async, [&] { device->SetPaused(true); });
    EXPECT_EQ(pause.wait_for(std::chrono::seconds(3)), std::future_status::ready);

    // Empties the pipe from here on, so that the stuck write ends and the device can close. Even
    // after a failed check the pause then returns; otherwise its future would wait for ever. An
    // empty pipe gives a negative result and not a wait.
    const std::jthread listening([&](const std::stop_token& end) {
        char piece[LEAST_PIPE];
        while (!end.stop_requested()) {
            if (read(listener.Descriptor(), piece, sizeof piece) < 0) std::this_thread::yield();
        }
    });
    pause.wait();
    // Closed while the pipe is still being emptied; the listening thread is stopped after this, at
    // the end of the test.
    device.reset();
}

TEST_F(WaveDeviceTest, StopsWithoutAClick) {
    auto device = OpenAlDevice::Open();
    ASSERT_TRUE(device);
    {
        // The engine owns the device, so the end of this block closes the file, and it is complete
        // when it is read.
        SoundEngine engine;
        engine.SetDevice(std::move(device));
        const SoundSettings settings{.clip = "HUM", .isLoop = true};
        SoundEngine::Source source(engine, settings);
        const auto run = [&](double seconds) {
            // Real time and the engine's time go side by side in steps of 20 ms, because the
            // device plays on its own clock.
            for (double passed = 0; passed < seconds; passed += 0.02) {
                std::this_thread::sleep_for(std::chrono::milliseconds(20));
                engine.Advance(0.02);
                engine.Render();
            }
        };
        // Silence, start, pause, resume and stop follow one another, and each change is a place
        // where the wave could break off.
        run(0.3);
        source.Play();
        run(0.4);
        source.Pause();
        run(0.2);
        source.Play();
        run(0.2);
        source.Stop();
        run(0.2);
    }
    const std::optional<std::string> bytes = Files::Read(wave);
    ASSERT_TRUE(bytes);
    ExpectHumWithoutAClick(SamplesOf(*bytes));
}

/// Keeps all that is heard: after a pause, a file would be begun again.
class PausedDeviceTest : public WaveDeviceTest {
protected:
    PausedDeviceTest() {
        EXPECT_EQ(mkfifo(wave.c_str(), 0600), 0);
        // Started before the device is opened: opening a pipe to read waits for a writer, and
        // opening it to write waits for a reader.
        recorder = std::jthread([this] {
            std::ifstream pipe(wave);
            // The bytes belong to this thread until it is joined. Others may look at the atomic
            // count in the meantime.
            for (char byte = 0; pipe.get(byte); ++heard) bytes.push_back(byte);
        });
        device = OpenAlDevice::Open();
        const SoundRecipe hum = SoundLibrary().Get("HUM").recipe;
        device->Start(device->AddClip(Synthesise(hum)), 0, {.isLoop = true});
        Wait(200);
    }
    static void Wait(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

    /// How loud each 20 ms were from the beginning of the hum, as a share of the loudest.
    std::vector<float> End() {
        // Closing the device ends the pipe, and that ends the recorder's loop. The other way
        // round, join would wait for ever.
        device.reset();
        recorder.join();
        std::vector<float> samples = SamplesOf(bytes);
        while (!samples.empty() && std::abs(samples.back()) < 0.0001f) samples.pop_back();  // after the device's end
        ExpectHumWithoutAClick(samples);
        const float loudest = std::ranges::max(samples);
        constexpr std::size_t MOMENT = SoundSamples::RATE / 50;
        std::vector<float> levels;
        for (std::size_t at = 0; at + MOMENT <= samples.size(); at += MOMENT) {
            const float level = std::ranges::max(std::span(samples).subspan(at, MOMENT)) / loudest;
            // Levels count from the first loud one, so the silence before the hum is left out.
            if (!levels.empty() || level > LOUD) levels.push_back(level);
        }
        return levels;
    }
    static constexpr float LOUD = 0.9f;

    std::string bytes;
    std::atomic<std::size_t> heard = 0;
    std::jthread recorder;
    std::unique_ptr<SoundDevice> device;
};

TEST_F(PausedDeviceTest, HearsThePressOutThenFadesAndComesBack) {
    // Quick changes in a row: the last one counts, so the device ends up paused.
    for (const bool isPaused : {true, false, true}) device->SetPaused(isPaused);
    // Waits until 200 ms have brought no new bytes, which means that the device has really stopped
    // sending.
    for (std::size_t before = 0; before != heard; Wait(200)) before = heard;
    for (const bool isPaused : {false, true, false}) device->SetPaused(isPaused);
    Wait(200);
    const std::vector<float> levels = End();
    // The first level below LOUD comes after more than 20 moments of 20 ms: the hum stays loud for
    // over 400 ms before it fades.
    EXPECT_GT(std::ranges::find_if(levels, [](float level) { return level < LOUD; }) - levels.begin(), 20);
    // The fade has to reach silence before the device stops, and the hum has to be loud again at
    // the end.
    EXPECT_LT(std::ranges::min(levels), 0.001f);
    EXPECT_GT(levels.back(), LOUD);
}

TEST_F(PausedDeviceTest, ComesBackFromTheMiddleOfTheFade) {
    device->SetPaused(true);
    Wait(350);
    // The device has not stopped yet at this point, so it has to turn the fade round instead of
    // starting anew.
    device->SetPaused(false);
    Wait(200);
    EXPECT_GT(End().back(), LOUD);
}
}  // namespace
