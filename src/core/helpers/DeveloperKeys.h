#pragma once

#include <string_view>

/// Whether a developers' short cut has gone down in this frame. Never in a release build, nor while a text is typed.
bool IsDeveloperKeyPressed(std::string_view key);
