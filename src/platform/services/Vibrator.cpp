/*
 * Keeps the one vibrator of the run. Current makes a mute one when none is set, so callers never
 * need to test for null.
 */
#include "platform/services/Vibrator.h"

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"

namespace {
class NoVibrator final : public Vibrator {
public:
    // The 26 after the dash lets callers use the calls with strengths too.
    std::string SystemDescription() const override { return "Desktop / API-26"; }
    void Vibrate() override { Tell(); }
    void Vibrate(long long) override { Tell(); }
    void Vibrate(std::span<const long long>, int) override { Tell(); }
    void PlayOneShot(long long, int) override { Tell(); }
    void PlayWaveform(std::span<const long long>, std::span<const int>, int) override { Tell(); }
    void Cancel() override {}

private:
    void Tell() {
        if (!_hasTold) Log::Info("This device does not vibrate.");
        _hasTold = true;
    }
    bool _hasTold = false;
};

// Replace destroys the vibrator that was here, so a reference from Current must not be kept across
// it.
PerRun<std::unique_ptr<Vibrator>> currentVibrator;
}  // namespace

Vibrator& Vibrator::Current() {
    if (!*currentVibrator) currentVibrator = std::make_unique<NoVibrator>();
    return **currentVibrator;
}

void Vibrator::Replace(std::unique_ptr<Vibrator> vibrator) { currentVibrator = std::move(vibrator); }
