/*
 * Sends notifications over the session bus without waiting for the desktop's reply. ShowDue must
 * be called again and again: it sends what is due and then handles incoming messages, and only
 * there do the replies bring the ids by which CancelAll can withdraw what was shown. A connection
 * that could not be made or has broken leaves _bus empty; from then on nothing is sent, and
 * CanShow says no.
 */
#include "platform/services/DesktopNotifications.h"

#include <systemd/sd-bus.h>

#include <cstring>
#include <utility>

#include "platform/base/Log.h"

namespace {
constexpr const char* SERVICE = "org.freedesktop.Notifications";
constexpr const char* OBJECT = "/org/freedesktop/Notifications";
/// The game stands still for so long at the most, when the bus does not answer.
constexpr std::uint64_t LONGEST_WAIT_MICROSECONDS = 200'000;

void WarnOfFailure(const char* what, int error) {
    if (error < 0) Log::Warning(std::string("The desktop's notifications: ") + what + ": " + std::strerror(-error));
}

// Owns the reply that CallBus fills in. It must not be copied, since each copy would release the
// same message.
struct Answer {
    ~Answer() { sd_bus_message_unref(message); }
    sd_bus_message* message = nullptr;
};

/// Whether the bus has greeted the game. One that does not is as good as none, and a call would wait for it.
bool IsReady(sd_bus* bus) {
    // Handles what has arrived and waits only when there was nothing to handle. A wait that runs
    // out gives 0 and an error a negative number; both end the loop, and the bus then counts as
    // not ready.
    int progress = 1;
    while (progress > 0 && sd_bus_is_ready(bus) == 0) {
        progress = sd_bus_process(bus, nullptr);
        if (progress == 0) progress = sd_bus_wait(bus, LONGEST_WAIT_MICROSECONDS);
    }
    return sd_bus_is_ready(bus) > 0;
}

/// Calls the bus itself, which always answers at once.
template <class... Arguments>
bool CallBus(sd_bus* bus, const char* method, Answer& answer, const char* types, Arguments... arguments) {
    constexpr std::uint64_t USUAL_TIMEOUT = 0;
    sd_bus_set_method_call_timeout(bus, LONGEST_WAIT_MICROSECONDS);
    const int result = sd_bus_call_method(bus, "org.freedesktop.DBus", "/org/freedesktop/DBus", "org.freedesktop.DBus",
                                          method, nullptr, &answer.message, types, arguments...);
    // Nobody waits for the other calls, and the desktop may have to start its service first.
    sd_bus_set_method_call_timeout(bus, USUAL_TIMEOUT);
    return result >= 0;
}

bool IsRunning(sd_bus* bus) {
    Answer answer;
    // An int and not a bool: sd-bus writes a whole int for the type "b".
    int isOwned = 0;
    return CallBus(bus, "NameHasOwner", answer, "s", SERVICE) &&
           sd_bus_message_read(answer.message, "b", &isOwned) >= 0 && isOwned;
}

/// Many desktops start the service with its first notification.
bool CanBeStarted(sd_bus* bus) {
    Answer answer;
    if (!CallBus(bus, "ListActivatableNames", answer, "") ||
        sd_bus_message_enter_container(answer.message, SD_BUS_TYPE_ARRAY, "s") < 0)
        return false;
    const char* name = nullptr;
    // Reading gives 0 at the end of the array. The name belongs to the answer and is valid only as
    // long as that lives.
    while (sd_bus_message_read(answer.message, "s", &name) > 0) {
        if (!std::strcmp(name, SERVICE)) return true;
    }
    return false;
}
}  // namespace

// Flushes first, so that calls still in the queue, such as withdrawals, go out before the
// connection closes.
void DesktopNotifications::Closer::operator()(sd_bus* bus) const { sd_bus_flush_close_unref(bus); }

DesktopNotifications::DesktopNotifications(std::string program) : _program(std::move(program)) {
    sd_bus* bus = nullptr;
    // Without a bus there is no desktop that could show anything.
    if (sd_bus_open_user(&bus) < 0) return;
    if (!IsReady(bus)) {
        // Closed without a flush, which could itself wait for a bus that has not greeted.
        sd_bus_close_unref(bus);
        return;
    }
    _bus.reset(bus);
}

bool DesktopNotifications::CanShow() const { return _bus && (IsRunning(_bus.get()) || CanBeStarted(_bus.get())); }

void DesktopNotifications::ShowDue() {
    if (!_bus) return;
    const DateTime now = DateTime::Now();
    for (LocalNotification& notification : _all) {
        if (notification.hasCome || notification.fireTime > now) continue;
        // Marked even when the player has refused: taking the refusal back later does not bring up
        // old notifications.
        notification.hasCome = true;
        if (IsAllowed()) Show(notification);
    }
    // Each call handles at most one message, so it repeats until 0 says that none is left.
    // OnAnswer runs in here.
    int handled = 1;
    while (handled > 0) handled = sd_bus_process(_bus.get(), nullptr);
    if (handled < 0) {
        WarnOfFailure("the session has ended", handled);
        _bus.reset();
    }
}

void DesktopNotifications::Show(const LocalNotification& notification) {
    constexpr std::uint32_t REPLACES_NONE = 0;
    constexpr int USUAL_TIME = -1;
    const auto onAnswer = [](sd_bus_message* answer, void* self, sd_bus_error*) {
        static_cast<DesktopNotifications*>(self)->OnAnswer(answer);
        return 0;
    };
    // The values after the types must match them one by one: the 0 is the length of an empty list
    // of actions, the 1 that of the hints, whose single entry is "desktop-entry" with a string.
    // The reply comes with a bare pointer to this object, which therefore must not move while the
    // bus is open.
    WarnOfFailure(
        "one cannot be sent",
        sd_bus_call_method_async(_bus.get(), nullptr, SERVICE, OBJECT, SERVICE, "Notify", onAnswer, this,
                                 "susssasa{sv}i", "Café", REPLACES_NONE, _program.c_str(), notification.title.c_str(),
                                 notification.body.c_str(), 0, 1, "desktop-entry", "s", _program.c_str(), USUAL_TIME));
}

void DesktopNotifications::OnAnswer(sd_bus_message* answer) {
    std::uint32_t id = 0;
    if (const sd_bus_error* error = sd_bus_message_get_error(answer)) {
        Log::Warning(std::string("The desktop did not show a notification: ") + error->message);
    } else if (sd_bus_message_read(answer, "u", &id) >= 0) {
        _shown.push_back(id);
    }
}

void DesktopNotifications::CancelAll() {
    NotificationList::CancelAll();
    // Empties _shown before closing, so that a second CancelAll does not withdraw the same ids
    // again.
    for (const std::uint32_t id : std::exchange(_shown, {})) Close(id);
}

void DesktopNotifications::Close(std::uint32_t id) {
    if (!_bus) return;
    WarnOfFailure("one cannot be withdrawn", sd_bus_call_method_async(_bus.get(), nullptr, SERVICE, OBJECT, SERVICE,
                                                                      "CloseNotification", nullptr, nullptr, "u", id));
}
