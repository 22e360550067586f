#pragma once

#include <memory>
#include <span>
#include <string>

/// What makes a phone tremble. A desktop has nothing of the kind: there, one line in the log says so.
/// Patterns are milliseconds off, on, off, on...; they start again at the entry "repeat", or play once for -1.
class Vibrator {
public:
    virtual ~Vibrator() = default;

    /// Like "Android OS 11 / API-30 (RP1A)": the API level after the first dash tells which calls are understood.
    virtual std::string SystemDescription() const = 0;
    /// For as long as the system thinks right.
    virtual void Vibrate() = 0;
    virtual void Vibrate(long long milliseconds) = 0;
    virtual void Vibrate(std::span<const long long> pattern, int repeat) = 0;
    /// From API level 26 on. Strengths go from 1 to 255; without any, the system's own one is used.
    virtual void PlayOneShot(long long milliseconds, int amplitude) = 0;
    virtual void PlayWaveform(std::span<const long long> pattern, std::span<const int> amplitudes, int repeat) = 0;
    virtual void Cancel() = 0;

    static Vibrator& Current();
    /// For the rest of the run.
    static void Replace(std::unique_ptr<Vibrator> vibrator);
};
