#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "debug/menu/TovixDebugMenu.h"
#include "platform/io/Json.h"

/// Labels and their values, a line each, for the text of a page.
inline std::string InfoLines(std::initializer_list<std::pair<const char*, Json>> lines) {
    std::string text;
    for (const auto& [label, value] : lines) text += label + value.ToText() + TovixDebugMenu::NEW_LINE;
    return text;
}
