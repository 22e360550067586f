#pragma once

#include <string>
#include <string_view>

/// Logs the exception that is being handled. For the catch block of whoever walks hooks, listeners or jobs:
/// one that fails must not stop the others.
void LogCaughtException(std::string_view about);

/// Calls a function and logs what it throws. Answers whether it came through.
template <class F>
bool Guarded(std::string_view about, F&& function) {
    try {
        function();
        return true;
    } catch (...) {
        LogCaughtException(about);
        return false;
    }
}
