#pragma once

#include <string_view>

/// Takes the place of the log in code whose lines nobody wants for now.
class NoDebugLogger {
public:
    static void Log(std::string_view /*message*/, std::string_view /*context*/ = {}) {}
    static void LogWarning(std::string_view /*message*/, std::string_view /*context*/ = {}) {}
    static void LogError(std::string_view /*message*/, std::string_view /*context*/ = {}) {}
};
