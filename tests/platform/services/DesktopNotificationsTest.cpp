/*
 * Runs DesktopNotifications against a private dbus-daemon and a small notification service that
 * lives in the test itself. Both ends share one thread, so a request is answered only when the
 * test calls Serve, and ShowDue and Serve have to take turns. The bus is found through an
 * environment variable, which must be set before the object under test is made. Further tests put
 * a silent socket or a path that leads nowhere in its place.
 */
#include "platform/services/DesktopNotifications.h"

#include <sys/socket.h>
#include <sys/un.h>
#include <systemd/sd-bus.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "platform/io/ChildProcess.h"
#include "tests/platform/services/ServicesTest.h"

namespace {
using testing::ElementsAre;
using testing::IsEmpty;

/// A session bus of its own, and the service on it that shows notifications.
class Desktop {
public:
    Desktop() {
        std::string address;
        // Reads the address that the daemon prints, byte by byte. The letter starts as zero so
        // that the first test passes; a newline or a read that brings no byte ends the loop.
        for (std::uint8_t letter = 0; letter != '\n' && _daemon->Read({&letter, 1}, 5000) == 1;)
            address += static_cast<char>(letter);
        // The newline was appended before the loop saw it, and it is no part of the address.
        address.pop_back();
        // Must come before the bus is opened, because the library takes the address from here.
        setenv("DBUS_SESSION_BUS_ADDRESS", address.c_str(), true);
        sd_bus_open_user(&_bus);
    }
    // The body runs before the members go, so the connection is flushed and closed while the
    // daemon still runs.
    ~Desktop() {
        sd_bus_flush_close_unref(_bus);
        unsetenv("DBUS_SESSION_BUS_ADDRESS");
    }

    // Kept apart from the constructor so that a test can first meet a bus on which nobody shows
    // notifications. The filter keeps a pointer to this object, which must therefore stay where it
    // is.
    void StartService() {
        sd_bus_add_filter(_bus, nullptr, &OnMessage, this);
        sd_bus_request_name(_bus, "org.freedesktop.Notifications", 0);
    }
    void Serve() {
        // The call returns a positive number as long as it had work and does not wait for more, so
        // this handles what has arrived and comes back.
        while (sd_bus_process(_bus, nullptr) > 0) {
        }
    }

    std::vector<std::string> heard;

private:
    static int OnMessage(sd_bus_message* call, void* self, sd_bus_error*) {
        std::vector<std::string>& heard = static_cast<Desktop*>(self)->heard;
        if (sd_bus_message_is_method_call(call, nullptr, "Notify")) {
            const char *program, *icon, *title, *body;
            std::uint32_t replaced;
            // Reads the leading five arguments in the order of the signature and leaves the rest.
            // The texts belong to the message, so they are copied into the line before it goes.
            sd_bus_message_read(call, "susss", &program, &replaced, &icon, &title, &body);
            heard.push_back(fmt::format("{} ({}): {}: {}", program, icon, title, body));
            // The answer carries the id 7; "close 7" later shows that the sender kept it.
            return sd_bus_reply_method_return(call, "u", 7);
        }
        if (sd_bus_message_is_method_call(call, nullptr, "CloseNotification")) {
            std::uint32_t id;
            sd_bus_message_read(call, "u", &id);
            heard.push_back(fmt::format("close {}", id));
            return sd_bus_reply_method_return(call, "");
        }
        // Zero lets other handlers have the message.
        return 0;
    }

    // Started by its initialiser, hence before the constructor's body reads from it. It stays in
    // the foreground and prints its address to standard output, which is the pipe read above.
    std::unique_ptr<ChildProcess> _daemon =
        ChildProcess::Start({"dbus-daemon", "--session", "--nofork", "--print-address=1"}, OpenFile::InMemory(""));
    sd_bus* _bus = nullptr;
};

TEST_F(ServicesTest, TheDesktopShowsRemindersWhenTheyAreDueAndWithdrawsThem) {
    DateTime now = DateTime::Of(2026, 12, 18);
    // The clock reads the local variable by reference, so changing that variable moves the time
    // for everyone.
    DateTime::UseClock([&] { return now; });
    Desktop desktop;
    DesktopNotifications reminders("cafe");
    EXPECT_FALSE(reminders.CanShow()) << "nobody is there to show them";
    desktop.StartService();
    EXPECT_TRUE(reminders.CanShow());

    // Moves the set clock, then gives the real messages about 40 milliseconds in 20 rounds to
    // travel both ways. The exchange empties the list, so each call returns just what is new.
    const auto letPass = [&](int seconds) {
        now += TimeSpan::FromSeconds(seconds);
        for (int round = 0; round < 20; ++round) {
            reminders.ShowDue();
            desktop.Serve();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return std::exchange(desktop.heard, {});
    };
    const DateTime start = DateTime::Now();
    reminders.Register({.id = "reminders"});
    reminders.Send({.title = "A new dish",
                    .body = "Lift the lid",
                    .fireTime = start + TimeSpan::FromSeconds(60),
                    .channel = "reminders"});
    reminders.Send({.title = "Never", .fireTime = start + TimeSpan::FromSeconds(600), .channel = "reminders"});
    EXPECT_THAT(letPass(59), IsEmpty());
    now += TimeSpan::FromSeconds(1);
    // Asks once and leaves the request unanswered for a while. The many rounds that follow must
    // not send it a second time.
    reminders.ShowDue();
    std::this_thread::sleep_for(std::chrono::milliseconds(300));  // as when the service has to be started first
    EXPECT_THAT(letPass(0), ElementsAre("Café (cafe): A new dish: Lift the lid"));
    EXPECT_THAT(letPass(1), IsEmpty());
    reminders.CancelAll();
    // The clock now stands 661 seconds after the start, past the 600 of the second reminder. Its
    // absence shows that it was cancelled too, while the one on display is closed by its id.
    EXPECT_THAT(letPass(600), ElementsAre("close 7"));
}

TEST_F(ServicesTest, AfterARefusalTheDesktopShowsNoReminderUntilThePlayerAgrees) {
    Desktop desktop;
    desktop.StartService();
    // Makes a new object on each call, so the count reflects the permission in force at that time.
    // The reminder has no time set and is due at once.
    const auto countShown = [&] {
        DesktopNotifications reminders("cafe");
        reminders.Register({.id = "reminders"});
        reminders.Send({.title = "A new dish", .channel = "reminders"});
        for (int round = 0; round < 20; ++round) {
            reminders.ShowDue();
            desktop.Serve();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
        return std::exchange(desktop.heard, {}).size();
    };
    LocalNotifications::Current().SetAllowed(false);
    // The refusal has to outlast a restart of the game.
    Restart();
    EXPECT_EQ(countShown(), 0u);
    LocalNotifications::Current().SetAllowed(true);
    EXPECT_EQ(countShown(), 1u);
}

TEST_F(ServicesTest, ASessionBusThatNeverAnswersHoldsNobodyUp) {
    Files::MakeFolder(device);
    const std::string place = device / "bus";
    sockaddr_un address{.sun_family = AF_UNIX};
    // Copies at most one byte less than fits; the rest of the structure is zero, so the path stays
    // terminated.
    place.copy(address.sun_path, sizeof address.sun_path - 1);
    const int silent = socket(AF_UNIX, SOCK_STREAM, 0);
    ASSERT_EQ(bind(silent, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    // Nobody ever accepts. The kernel still completes the connection from the queue, so the client
    // gets through and then waits for an answer that does not come.
    listen(silent, 1);
    setenv("DBUS_SESSION_BUS_ADDRESS", ("unix:path=" + place).c_str(), true);
    const auto start = std::chrono::steady_clock::now();
    EXPECT_FALSE(DesktopNotifications("cafe").CanShow());
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10));
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
    close(silent);
}

TEST_F(ServicesTest, WithoutASessionBusNothingCanBeShown) {
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere", true);
    DesktopNotifications reminders("cafe");
    // Removed right after the object was made, so the calls below run without it.
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
    EXPECT_FALSE(reminders.CanShow());
    // These calls have no result to check: without a bus they just have to come back.
    reminders.Register({.id = "reminders"});
    reminders.Send({.title = "Lost", .channel = "reminders"});
    reminders.ShowDue();
    reminders.CancelAll();
}
}  // namespace
