#include <fcntl.h>
#include <gmock/gmock.h>
#include <spawn.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "app/SaveNotices.h"
#include "platform/base/Log.h"
#include "platform/io/FolderLock.h"
#include "platform/io/OpenFile.h"
#include "platform/io/Preferences.h"
#include "tests/support/TestDevice.h"

namespace {
/// Starts the built game, as a player's desktop would.
class ProgramTest : public testing::Test {
protected:
    pid_t Start(std::string seconds) const {
        return Spawn({"--offscreen", "--size", "64x64", "--speed", "0", "--seconds", std::move(seconds)}, environ);
    }
    pid_t Spawn(std::vector<std::string> options, char** environment) const {
        std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "../cafe";
        std::string save = "--save", folder = device.folder;
        std::vector<char*> arguments{program.data(), save.data(), folder.data()};
        for (std::string& option : options) arguments.push_back(option.data());
        arguments.push_back(nullptr);
        pid_t process = 0;
        EXPECT_EQ(posix_spawn(&process, program.c_str(), nullptr, nullptr, arguments.data(), environment), 0);
        return process;
    }
    static int StatusOf(pid_t process) {
        int status = 0;
        waitpid(process, &status, 0);
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }
    void WaitForFirstSave() const {
        for (int i = 0; i < 2000 && !Files::Exists(save); ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }

    TestDevice device;
    const Files::Path save = device.folder / "preferences.txt";
};

TEST_F(ProgramTest, ASecondCopyEndsAndASignalIsAQuit) {
    for (const int signal : {SIGHUP, SIGINT, SIGTERM}) {
        std::filesystem::remove_all(device.folder);
        const pid_t first = Start("1000000");
        WaitForFirstSave();
        if (signal == SIGHUP) {
            EXPECT_EQ(StatusOf(Start("1000000")), 1);
        }
        kill(first, signal);
        EXPECT_EQ(StatusOf(first), 0) << signal;
    }
}

TEST_F(ProgramTest, DoesNotStartOverASaveThatItCannotRead) {
    std::filesystem::create_directories(device.folder);
    std::filesystem::create_symlink(save, save);
    EXPECT_EQ(StatusOf(Start("1000000")), 1);
    EXPECT_TRUE(std::filesystem::is_symlink(save));
}

TEST_F(ProgramTest, WithoutADisplayItEndsAndLeavesTheSaveAlone) {
    char* none = nullptr;
    EXPECT_EQ(StatusOf(Spawn({}, &none)), 1);
    EXPECT_FALSE(Files::Exists(device.folder));

    Files::Write(save, "damaged");
    const TestDevice::Disk before = device.ReadDisk();
    EXPECT_EQ(StatusOf(Spawn({}, &none)), 1);
    EXPECT_EQ(device.ReadDisk(), before);
}

TEST_F(ProgramTest, ASoundDeviceThatHangsDoesNotKeepTheSave) {
    std::filesystem::create_directories(device.folder);
    const std::string sound = device.folder / "sound", settings = device.folder / "alsoft.conf";
    ASSERT_EQ(mkfifo(sound.c_str(), 0600), 0);
    const OpenFile neverRead(open(sound.c_str(), O_RDWR | O_CLOEXEC));
    Files::Write(settings, "[wave]\nfile = " + sound + "\n");
    std::string variables[]{"SDL_VIDEODRIVER=offscreen", "ALSOFT_DRIVERS=wave", "ALSOFT_CONF=" + settings};
    char* environment[]{variables[0].data(), variables[1].data(), variables[2].data(), nullptr};

    const pid_t game = Spawn({"--size", "64x64"}, environment);
    WaitForFirstSave();
    kill(game, SIGTERM);
    const auto isTaken = [this] { return FolderLock(device.folder).IsTakenByAnother(); };
    for (int i = 0; i < 1000 && isTaken(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_FALSE(isTaken());
    kill(game, SIGKILL);
    StatusOf(game);
}

TEST_F(ProgramTest, EndsWithAFailureWhenTheLastSaveFails) {
    std::filesystem::create_directories(device.folder / "preferences.txt.new/in the way");
    EXPECT_EQ(StatusOf(Start("3")), 1);
}

TEST_F(ProgramTest, TellsThePlayerOnceOfDamageAndOnceOfFailingSaves) {
    const LogCapture log;
    Files::Write(save, "");
    App app;
    SaveNotices notices;
    app.On(App::Phase::PUBLISH, [&] { notices.Update(); });
    const auto countPages = [&] {
        int pages = 0;
        for (; app.RunUntil([&] { return app.IsModalOpen(); }, 1); ++pages) {
            app.RunUntil([&] { return !app.IsModalOpen(); });
        }
        return pages;
    };
    EXPECT_EQ(countPages(), 1);

    std::filesystem::create_directories(device.folder / "preferences.txt.new/in the way");
    Preferences::SetInt("A", 1);
    Preferences::Flush();
    EXPECT_EQ(countPages(), 1);
}
}  // namespace
