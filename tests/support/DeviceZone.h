/*
 * Switches the process to another time zone through TZ and puts the old one back at the end of the
 * scope.
 */
#pragma once

#include <cstdlib>
#include <ctime>
#include <optional>
#include <string>

/// The device is in this time zone for as long as this lives.
class DeviceZone {
public:
    explicit DeviceZone(const char* zone) { Use(zone); }
    ~DeviceZone() { Use(_before ? _before->c_str() : nullptr); }
    // A copy would put the old zone back a second time, at the end of its own life.
    DeviceZone(const DeviceZone&) = delete;
    DeviceZone& operator=(const DeviceZone&) = delete;

private:
    // Copies the text, since the pointer from getenv may not survive setenv. No value means that
    // TZ was unset, which differs from an empty one.
    static std::optional<std::string> Current() {
        const char* zone = std::getenv("TZ");
        return zone ? std::optional<std::string>(zone) : std::nullopt;
    }
    static void Use(const char* zone) {
        if (zone) {
            setenv("TZ", zone, 1);
        } else {
            unsetenv("TZ");
        }
        tzset();
    }

    // Initialised before the constructor's body calls Use, so it holds the zone from before the
    // change.
    const std::optional<std::string> _before = Current();
};
