#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <system_error>

/// Small values that outlive the run, each under a key of its own, in one file. A new value is there
/// for the next read at once, and survives a crash from the next Flush on. Main thread only.
class Preferences {
public:
    /// Whether there is a value of whatever kind.
    static bool HasKey(std::string_view key);

    /// The value; the one given here when the key has none, or one of another kind.
    static std::int32_t GetInt(std::string_view key, std::int32_t otherwise = 0);
    static float GetFloat(std::string_view key, float otherwise = 0);
    static std::string GetText(std::string_view key, std::string_view otherwise = {});

    /// Replaces the value, also one of another kind.
    static void SetInt(std::string_view key, std::int32_t value);
    static void SetFloat(std::string_view key, float value);
    static void SetText(std::string_view key, std::string_view value);

    static void DeleteKey(std::string_view key);
    static void DeleteAll();

    /// Writes the file when something has changed. False, with an error line, when that failed: the changes
    /// then wait for the next call.
    static bool Flush();
    static bool HasLastFlushFailed();

    /// Set when the file is there but the system could not read it. Nothing is written then, for the whole run.
    static std::error_code ReadError();
    /// What became of a file that was gone or garbled: replaced by its spare copy, or, without a sound one, by the
    /// entries that could still be read. A damaged file is kept aside.
    enum class Repair { NONE, RESTORED, SALVAGED };
    static Repair RepairAtStart();
};
