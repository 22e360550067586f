#pragma once

#include <string_view>

#include "platform/io/Json.h"

/// Where events, purchases and names go that a service for statistics would get: one line of JSON each in the file
/// "events.jsonl" beside the player's data. It leaves the device nowhere.
class EventRecord {
public:
    static void Add(std::string_view service, std::string_view event, const Json& details = {});
};
