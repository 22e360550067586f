/*
 * Plays vibrations by kind of event, subject to the player's stored setting. DoHaptic maps a kind
 * to a duration or pattern and hands it to the AndroidVibrate overloads, which choose between
 * effects with strengths and plain vibration by the API level. That level is read from the
 * system's description once and then remembered.
 */
#include "ui/haptics/HapticManager.h"

#include <fmt/format.h>
#include <exception>
#include <stdexcept>

#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/io/Preferences.h"
#include "platform/services/Vibrator.h"

void HapticManager::DoHaptic(eHapticType type) {
    if (!IsActive()) return;
    // Finding the API level can throw, and this catch keeps that from the caller. The overloads
    // that take amplitudes do not catch it when called directly.
    try {
        switch (type) {
            case eHapticType::SELECTION:
            case eHapticType::LIGHT_IMPACT:
                AndroidVibrate(_lightDuration, _lightAmplitude);
                break;
            case eHapticType::MEDIUM_IMPACT:
                AndroidVibrate(_mediumDuration, _mediumAmplitude);
                break;
            case eHapticType::HEAVY_IMPACT:
                AndroidVibrate(_heavyDuration, _heavyAmplitude);
                break;
            case eHapticType::SUCCESS:
                // The -1 means no repeat. Times alternate between pause and vibration: no wait, 20
                // ms at strength 40, 20 ms still, 80 ms at 255.
                AndroidVibrate(_successPattern, _successPatternAmplitude, -1);
                break;
            case eHapticType::WARNING:
                AndroidVibrate(_warningPattern, _warningPatternAmplitude, -1);
                break;
            case eHapticType::FAILURE:
                AndroidVibrate(_failurePattern, _failurePatternAmplitude, -1);
                break;
        }
    } catch (const std::exception&) {
        // A tap counts without its vibration.
    }
}

// Counts as on when nothing is stored yet, since the default converts to 1. A stored value other
// than 1 means off.
bool HapticManager::IsActive() { return Preferences::GetInt(PREFS_KEY, IS_DEFAULT_ON) == 1; }
void HapticManager::SetIsActive(bool isActive) { Preferences::SetInt(PREFS_KEY, isActive ? 1 : 0); }

void HapticManager::DoVibrate() {
    const bool isActive = IsActive();
    Log::Info(fmt::format("{}{}", LOG_TAG, isActive ? "Standard Vibrate" : "Vibrate DISABLED"));
    if (isActive) Vibrator::Current().Vibrate();
}

// The AndroidVibrate overloads do not look at the player's setting; DoHaptic and DoVibrate do that
// before calling on the vibrator.
void HapticManager::AndroidVibrate(long long milliseconds) { Vibrator::Current().Vibrate(milliseconds); }

void HapticManager::AndroidVibrate(long long milliseconds, int amplitude) {
    if (HasEffects()) {
        Vibrator::Current().PlayOneShot(milliseconds, amplitude);
    } else {
        AndroidVibrate(milliseconds);
    }
}

void HapticManager::AndroidVibrate(std::span<const long long> pattern, int repeat) {
    // Empty amplitudes mean that no strengths are given.
    AndroidVibrate(pattern, {}, repeat);
}

void HapticManager::AndroidVibrate(std::span<const long long> pattern, std::span<const int> amplitudes, int repeat) {
    if (HasEffects()) {
        Vibrator::Current().PlayWaveform(pattern, amplitudes, repeat);
    } else {
        Vibrator::Current().Vibrate(pattern, repeat);
    }
}

void HapticManager::AndroidCancelVibrations() { Vibrator::Current().Cancel(); }

int HapticManager::AndroidSDKVersion() {
    // Only a success is remembered; after a failure the next call asks the system again.
    if (_sdkVersion->has_value()) return **_sdkVersion;
    const std::string system = Vibrator::Current().SystemDescription();
    const std::size_t dash = system.find('-');
    if (dash == std::string::npos) throw std::runtime_error("the system does not tell its API level");
    // Takes at most three characters after the first dash: a text ending in "API-26" gives 26,
    // which is above 25, so HasEffects is true.
    const auto version = NumberText::ToInt(system.substr(dash + 1, 3));
    if (!version) throw std::runtime_error("the API level is no number");
    _sdkVersion = version;
    return *version;
}
