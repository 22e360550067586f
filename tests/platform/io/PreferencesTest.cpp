#include "platform/io/Preferences.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <bit>
#include <cerrno>
#include <csignal>
#include <thread>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/base/Random.h"
#include "platform/io/Files.h"
#include "platform/io/PreferencesText.h"

namespace {
/// While there is such a file, it takes the room that a new folder would need.
const char* fillsDisk = nullptr;
}  // namespace

/// In place of the system's, since a disk cannot be filled up without special rights.
extern "C" int mkdir(const char* folder, mode_t mode) noexcept {
    if (!fillsDisk || access(fillsDisk, F_OK) != 0) return mkdirat(AT_FDCWD, folder, mode);
    errno = ENOSPC;
    return -1;
}

namespace {
class PreferencesTest : public testing::Test {
protected:
    void SetUp() override {
        std::filesystem::remove_all(_folder);
        Run::End();
        Files::SetPersistentFolder(_folder);
    }
    void TearDown() override {
        Run::End();
        Files::SetPersistentFolder(_before);
        std::filesystem::remove_all(_folder);
    }

    Files::Path File() const { return _folder / "preferences.txt"; }
    int FileCount() const { return static_cast<int>(std::distance(std::filesystem::directory_iterator(_folder), {})); }

    const Files::Path _before = Files::PersistentFolder();
    const Files::Path _folder = std::filesystem::temp_directory_path() / fmt::format("preferences-{}", getpid());
    LogCapture _log;
};

TEST_F(PreferencesTest, KeepsEveryValueExactly) {
    const std::vector<float> numbers{0.1f,        -0.0f,    1e-45f,    std::numeric_limits<float>::max(),
                                     16777217.0f, 1.0f / 3, -INFINITY, NAN};
    std::string bytes;
    for (int c = 0; c < 256; ++c) bytes += static_cast<char>(c);
    const std::vector<std::string> texts{"", " ", "a = b ", "\\n", "end\nend\n", R"({"a":[1,2]})", "кафе", bytes};

    for (std::size_t i = 0; i < numbers.size(); ++i) Preferences::SetFloat(fmt::format("number {}", i), numbers[i]);
    for (const std::string& text : texts) Preferences::SetText(text, text);
    Preferences::SetInt("lowest", std::numeric_limits<int>::min());
    Preferences::SetInt("highest", std::numeric_limits<int>::max());
    ASSERT_TRUE(Preferences::Flush());
    Run::End();

    for (std::size_t i = 0; i < numbers.size(); ++i) {
        const float number = Preferences::GetFloat(fmt::format("number {}", i), 7);
        EXPECT_EQ(std::bit_cast<unsigned>(number), std::bit_cast<unsigned>(numbers[i])) << numbers[i];
    }
    for (const std::string& text : texts) EXPECT_EQ(Preferences::GetText(text, "none"), text);
    EXPECT_EQ(Preferences::GetInt("lowest"), std::numeric_limits<int>::min());
    EXPECT_EQ(Preferences::GetInt("highest"), std::numeric_limits<int>::max());
    EXPECT_EQ(_log.Problems(), "");
}

TEST_F(PreferencesTest, HasOneValueForEachKey) {
    Preferences::SetInt("A", 5);
    EXPECT_EQ(Preferences::GetFloat("A", 2.5f), 2.5f);
    Preferences::SetText("A", "five");
    EXPECT_TRUE(Preferences::HasKey("A"));
    EXPECT_EQ(Preferences::GetInt("A", 9), 9);
    EXPECT_EQ(Preferences::GetText("A"), "five");
    Preferences::DeleteKey("A");
    Preferences::DeleteKey("never there");
    EXPECT_FALSE(Preferences::HasKey("A"));
}

TEST_F(PreferencesTest, WritesOnlyWhatHasChangedSinceTheLastFlush) {
    Preferences::SetInt("A", 5);
    EXPECT_FALSE(Files::Exists(File()));
    Preferences::Flush();
    std::filesystem::remove(File());
    Preferences::SetInt("A", 5);
    Preferences::Flush();
    EXPECT_FALSE(Files::Exists(File()));
    Preferences::DeleteAll();
    Preferences::Flush();
    EXPECT_TRUE(Files::Exists(File()));
}

TEST_F(PreferencesTest, KeepsADamagedFileAsideAndUsesWhatCanBeRead) {
    const struct {
        const char* what;
        std::string text;
        bool hasB;
        const char* file = "preferences.txt";
    } cases[] = {
        {"one bad entry", "preferences 1\nint A = 1\nint B = 2x\nint C = 3\nend\n", false},
        {"a hole of zeros", "preferences 1\nint A = 1\nint" + std::string(9, '\0') + "\nint C = 3\nend\n", false},
        {"another version", "preferences 2\nint A = 1\nint B = 2\nint C = 3\nend\n", true},
        {"cut between lines", "preferences 1\nint A = 1\nint B = 2\nint C = 3\n", true},
        {"cut inside a number", "preferences 1\nint A = 1\nint C = 3\nint B = 2", false},
        {"only a spare copy, cut short", "preferences 1\nint A = 1\nint C = 3\n", false, "preferences.spare.txt"},
    };
    for (const auto& [what, text, hasB, file] : cases) {
        SCOPED_TRACE(what);
        std::filesystem::remove_all(_folder);
        Files::Write(_folder / "preferences.damaged-1.txt", "of another day");
        Files::Write(_folder / file, text);
        _log.Clear();
        Run::End();
        EXPECT_EQ(Preferences::GetInt("A"), 1);
        EXPECT_EQ(Preferences::HasKey("B"), hasB);
        EXPECT_EQ(Preferences::GetInt("C"), 3);
        EXPECT_EQ(_log.Count(Log::Level::ERROR), 1) << _log.Problems();
        EXPECT_EQ(Files::Read(_folder / "preferences.damaged-1.txt"), "of another day");
        EXPECT_EQ(Files::Read(_folder / "preferences.damaged-2.txt"), text);
        Run::End();
        EXPECT_EQ(Preferences::GetInt("C"), 3);
        EXPECT_EQ(_log.Count(Log::Level::ERROR), 1) << "the next start finds a whole file";
    }
}

TEST_F(PreferencesTest, FallsBackOnTheLastGoodCopy) {
    constexpr const char* GONE = nullptr;
    for (const char* damage : {"", "\x01\x02 noise", "preferences 1\nint A = 7\n", GONE}) {
        Preferences::SetInt("A", 1);
        Preferences::SetInt("B", 2);
        Preferences::Flush();
        Run::End();
        std::filesystem::remove(File());
        if (damage) Files::Write(File(), damage);
        EXPECT_EQ(Preferences::RepairAtStart(), Preferences::Repair::RESTORED);
        EXPECT_EQ(Preferences::GetInt("A"), 1);
        EXPECT_EQ(Preferences::GetInt("B"), 2);
        Run::End();
        EXPECT_EQ(Preferences::RepairAtStart(), Preferences::Repair::NONE);
    }
}

TEST_F(PreferencesTest, NeverWritesOverWhatItCannotRead) {
    // The first opens and then fails with an input/output error; the others do not open.
    for (const Files::Path& target : {Files::Path("/proc/self/mem"), File(), Files::Path("elsewhere/save.txt")}) {
        Run::End();
        std::filesystem::remove_all(_folder);
        std::filesystem::create_directories(_folder);
        std::filesystem::create_symlink(target, File());
        Preferences::SetInt("A", 1);
        EXPECT_TRUE(Preferences::ReadError()) << target;
        EXPECT_FALSE(Preferences::Flush());
        EXPECT_TRUE(std::filesystem::is_symlink(File()));
        EXPECT_EQ(FileCount(), 1);
    }
}

TEST_F(PreferencesTest, LeavesASaveAloneThatComesIntoReachLater) {
    const Files::Path stick = _folder.string() + "-stick", save = stick / "preferences.txt";
    std::filesystem::create_directory_symlink(stick, _folder);
    Preferences::SetInt("A", 1);
    EXPECT_FALSE(Preferences::Flush());
    Files::Write(save, "of another day");
    EXPECT_FALSE(Preferences::Flush());
    EXPECT_EQ(Files::Read(save), "of another day");
    std::filesystem::remove_all(stick);
}

TEST_F(PreferencesTest, WritesToWhereALinkLeads) {
    const Files::Path kept = _folder / "kept/cafe.txt";
    for (const Files::Path& target : {kept, Files::Path("kept/cafe.txt")}) {
        SCOPED_TRACE(target);
        Run::End();
        std::filesystem::remove(File());
        Files::Write(kept, "preferences 1\nint A = 1\nend\n");
        std::filesystem::create_symlink(target, File());
        Preferences::SetInt("A", Preferences::GetInt("A") + 1);
        EXPECT_TRUE(Preferences::Flush());
        EXPECT_TRUE(std::filesystem::is_symlink(File()));
        EXPECT_EQ(Files::Read(kept), "preferences 1\nint A = 2\nend\n");
    }
}

TEST_F(PreferencesTest, NothingThatIsNoFileGivesWayToOne) {
    std::filesystem::create_directories(_folder / "folder");
    ASSERT_EQ(mkfifo((_folder / "pipe").c_str(), 0600), 0);
    for (const Files::Path target : {"folder", "pipe"}) {
        std::filesystem::create_symlink(target, _folder / ("link to " + target.string()));
        EXPECT_FALSE(Files::Write(_folder / target, "text")) << target;
        EXPECT_FALSE(Files::Write(_folder / ("link to " + target.string()), "text")) << target;
    }
    EXPECT_TRUE(std::filesystem::is_fifo(_folder / "link to pipe"));
    EXPECT_EQ(FileCount(), 4);
}

TEST_F(PreferencesTest, KeepsChangesWhenWritingFails) {
    Preferences::SetInt("A", 1);
    std::filesystem::create_directories(_folder / "preferences.txt.new");
    EXPECT_FALSE(Preferences::Flush());
    std::filesystem::remove(_folder / "preferences.txt.new");
    EXPECT_TRUE(Preferences::Flush());
    Run::End();
    EXPECT_EQ(Preferences::GetInt("A"), 1);
}

TEST_F(PreferencesTest, OnAFullDiskTheCacheGivesWayToASave) {
    setenv("XDG_CACHE_HOME", _folder.c_str(), true);
    const Files::Path model = Files::CacheFolder() / "table.mesh", other = _folder / "cafe/preferences.txt";
    Files::Write(model, "large");
    Files::Write(other, "another save");
    std::filesystem::create_symlink("/dev/full", _folder / "preferences.txt.new");  // the first try ends there
    Preferences::SetInt("A", 1);
    EXPECT_TRUE(Preferences::Flush());
    EXPECT_FALSE(Files::Exists(model));
    EXPECT_TRUE(Files::Exists(other));
    Run::End();
    EXPECT_EQ(Preferences::GetInt("A"), 1);
}

TEST_F(PreferencesTest, OnAFullDiskTheCacheAlsoGivesWayToTheFolderOfASave) {
    setenv("XDG_CACHE_HOME", _folder.c_str(), true);
    const Files::Path model = Files::CacheFolder() / "table.mesh", save = _folder / "new/preferences.txt";
    Files::Write(model, "large");
    fillsDisk = model.c_str();
    EXPECT_TRUE(Files::Write(save, "text"));
    fillsDisk = nullptr;
    EXPECT_EQ(Files::Read(save), "text");
}

// PREFERENCES_TRIALS=10000000 for a long hunt.
TEST(PreferencesTextTest, SurvivesAnyBytes) {
    const char* wanted = std::getenv("PREFERENCES_TRIALS");
    const PreferenceMap whole{{"A", 12}, {"B=", 0.25f}, {"C ", "x\n\x01 = y "}, {"", ""}, {"D", NAN}};
    const std::string good = PreferencesText::Write(whole);
    RandomGenerator random(4);
    for (long trial = wanted ? std::atol(wanted) : 20000; trial > 0; --trial) {
        std::string text = random.Below(8) == 0 ? std::string(static_cast<std::size_t>(random.Below(60)), ' ') : good;
        for (int changes = random.Below(6); changes >= 0 && !text.empty(); --changes) {
            const auto at = static_cast<std::size_t>(random.Below(static_cast<int>(text.size())));
            const auto length = static_cast<std::size_t>(random.Below(12));
            switch (random.Below(5)) {
                case 0:
                    text[at] = static_cast<char>(random());
                    break;
                case 1:
                    text.erase(at, length);
                    break;
                case 2:
                    text.insert(at, good, static_cast<std::size_t>(random.Below(static_cast<int>(good.size()))),
                                length);
                    break;
                case 3:
                    text.resize(at);
                    break;
                case 4:
                    text[at] = " =\\x\n\rend"[random.Below(9)];
                    break;
            }
        }
        PreferenceMap read, again;
        PreferencesText::Read(text, read);
        // Whatever was read can be kept.
        ASSERT_TRUE(PreferencesText::Read(PreferencesText::Write(read), again)) << text;
        ASSERT_EQ(PreferencesText::Write(again), PreferencesText::Write(read)) << text;
    }
}

TEST_F(PreferencesTest, OutlivesBeingKilledAtAnyMoment) {
    struct Shared {
        std::atomic<int> flushed, flushes;
    };
    auto* const shared =
        static_cast<Shared*>(mmap(nullptr, sizeof(Shared), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
    ASSERT_NE(static_cast<void*>(shared), MAP_FAILED);
    constexpr int KEYS = 300;
    int unreadable = 0, tooOld = 0, torn = 0;
    for (int kill = 0; kill < 200; ++kill) {
        const pid_t child = fork();
        if (child == 0) {
            Run::End();
            for (int round = shared->flushed + 1;; ++round) {
                for (int key = 0; key < KEYS; ++key) Preferences::SetInt(fmt::format("KEY_{}", key), round);
                if (round % 3 != 0) continue;
                if (!Preferences::Flush()) _exit(1);
                shared->flushed = round;
                ++shared->flushes;
            }
        }
        ASSERT_GT(child, 0);
        // Some die while they start, some in the middle of a flush, however fast the machine is.
        const int lastFlush = shared->flushes + Random::Range(0, 3);
        for (int i = 0; shared->flushes < lastFlush && i < 50000; ++i)
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        std::this_thread::sleep_for(std::chrono::microseconds(Random::Range(0, 3000)));
        ::kill(child, SIGKILL);
        int status = 0;
        waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));

        Run::End();
        const int round = Preferences::GetInt("KEY_0");
        tooOld += round < shared->flushed;
        for (int key = 1; key < KEYS; ++key) {
            if (Preferences::GetInt(fmt::format("KEY_{}", key)) == round) continue;
            ++torn;
            break;
        }
        unreadable += _log.Count(Log::Level::ERROR) > 0;
        _log.Clear();
    }
    std::printf("%d flushes finished\n", shared->flushes.load());
    EXPECT_GT(shared->flushes, 0);
    EXPECT_EQ(unreadable, 0);
    EXPECT_EQ(tooOld, 0);
    EXPECT_EQ(torn, 0);
    munmap(shared, sizeof(Shared));
}
}  // namespace
