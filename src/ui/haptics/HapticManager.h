#pragma once

#include <array>
#include <optional>
#include <span>
#include <string>

#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"

ENUM(eHapticType, SELECTION = 0, SUCCESS = 1, WARNING = 2, FAILURE = 3, LIGHT_IMPACT = 4, MEDIUM_IMPACT = 5,
     HEAVY_IMPACT = 6)

/// Short vibrations for taps and events, unless the player has switched them off.
class HapticManager {
public:
    /// A device that cannot do it stays still; nobody is told.
    static void DoHaptic(eHapticType type);

    static bool IsActive();
    static void SetIsActive(bool isActive);
    static void ToggleVibrate() { SetIsActive(!IsActive()); }

    static void DoVibrate();
    static void AndroidVibrate(long long milliseconds);
    /// Older systems know neither strengths nor this call's waveforms: they get what they can do.
    static void AndroidVibrate(long long milliseconds, int amplitude);
    static void AndroidVibrate(std::span<const long long> pattern, int repeat);
    static void AndroidVibrate(std::span<const long long> pattern, std::span<const int> amplitudes, int repeat);
    static void AndroidCancelVibrations();
    /// The API level. Throws when the system does not tell.
    static int AndroidSDKVersion();

    static constexpr bool IsAndroid() { return true; }
    static constexpr bool IsiOS() { return false; }
    static constexpr bool IsHapticsSupported() { return false; }

    // Those other phones have haptics of their own. Here, these do nothing.
    static std::optional<std::string> iOSSDKVersion() { return {}; }
    static void iOSInitializeHaptics() {}
    static void iOSReleaseHaptics() {}
    static void iOSTriggerHaptics(eHapticType) {}
    static void InstantiateFeedbackGenerators() {}
    static void ReleaseFeedbackGenerators() {}
    static void SelectionHaptic() {}
    static void SuccessHaptic() {}
    static void WarningHaptic() {}
    static void FailureHaptic() {}
    static void LightImpactHaptic() {}
    static void MediumImpactHaptic() {}
    static void HeavyImpactHaptic() {}

private:
    static constexpr const char* LOG_TAG = "[HapticManager] ";
    static constexpr const char* PREFS_KEY = "vibrate";
    static constexpr bool IS_DEFAULT_ON = true;

    static constexpr long long _lightDuration = 20;  // milliseconds
    static constexpr long long _mediumDuration = 40;
    static constexpr long long _heavyDuration = 80;
    static constexpr int _lightAmplitude = 40;
    static constexpr int _mediumAmplitude = 120;
    static constexpr int _heavyAmplitude = 255;

    static constexpr std::array _successPattern{0LL, _lightDuration, _lightDuration, _heavyDuration};
    static constexpr std::array _successPatternAmplitude{0, _lightAmplitude, 0, _heavyAmplitude};
    static constexpr std::array _warningPattern{0LL, _heavyDuration, _lightDuration, _mediumDuration};
    static constexpr std::array _warningPatternAmplitude{0, _heavyAmplitude, 0, _mediumAmplitude};
    static constexpr std::array _failurePattern{
        0LL,           _mediumDuration, _lightDuration, _mediumDuration, _lightDuration, _heavyDuration, _lightDuration,
        _lightDuration};
    static constexpr std::array _failurePatternAmplitude{0, _mediumAmplitude, 0, _mediumAmplitude,
                                                         0, _heavyAmplitude,  0, _lightAmplitude};

    static bool HasEffects() { return AndroidSDKVersion() > 25; }

    static inline PerRun<std::optional<int>> _sdkVersion;
};
