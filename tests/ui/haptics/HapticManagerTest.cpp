/*
 * Puts a fake phone in place of the vibrator service and checks which of its calls a haptic
 * request ends in. The fake turns each call into a line of text in one shared list, and the tests
 * compare that list with what a given system description or switch setting should produce. The
 * fixture empties the list before each test and ends the run after it.
 */
#include <gmock/gmock.h>

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "platform/base/Log.h"
#include "platform/io/Preferences.h"
#include "platform/services/Vibrator.h"
#include "tests/support/TestDevice.h"
#include "ui/haptics/HapticManager.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// Kept outside the fake because Replace takes ownership of the phone, so a test holds no pointer
// to ask afterwards.
std::vector<std::string> felt;

class Phone final : public Vibrator {
public:
    explicit Phone(std::string system) : _system(std::move(system)) {}
    std::string SystemDescription() const override { return _system; }
    void Vibrate() override { felt.push_back("plain"); }
    void Vibrate(long long ms) override { felt.push_back(fmt::format("{} ms", ms)); }
    void Vibrate(std::span<const long long> pattern, int repeat) override {
        felt.push_back(fmt::format("{} {}", pattern, repeat));
    }
    void PlayOneShot(long long ms, int amplitude) override {
        felt.push_back(fmt::format("{} ms at {}", ms, amplitude));
    }
    void PlayWaveform(std::span<const long long> pattern, std::span<const int> amplitudes, int repeat) override {
        felt.push_back(fmt::format("{} at {} {}", pattern, amplitudes, repeat));
    }
    void Cancel() override {}

private:
    std::string _system;
};

class HapticManagerTest : public testing::Test {
protected:
    HapticManagerTest() { felt.clear(); }
    // The body runs before the members are destroyed, so the run ends while device and log still
    // exist.
    ~HapticManagerTest() override { Run::End(); }

    TestDevice device;
    LogCapture log;
};

TEST_F(HapticManagerTest, SpeaksTheLanguageOfTheSystem) {
    // The number after "API-" decides: 25 gets bare durations, 26 gets amplitudes as well. Without
    // a readable number nothing is felt at all.
    const struct {
        const char* system;
        std::vector<std::string> felt;
    } cases[] = {
        {"Android OS 7.1.1 / API-25 (NMF26X)", {"20 ms", "[0, 20, 20, 80] -1"}},
        {"Android OS 8.0.0 / API-26 (OPR1)", {"20 ms at 40", "[0, 20, 20, 80] at [0, 40, 0, 255] -1"}},
        {"Some other system", {}},
        {"Android OS 8 / API-?", {}},
    };
    for (const auto& c : cases) {
        Run::End();
        // The cases share one list, so entries of the case before would otherwise be compared too.
        felt.clear();
        Vibrator::Replace(std::make_unique<Phone>(c.system));
        HapticManager::DoHaptic(eHapticType::SELECTION);
        HapticManager::DoHaptic(eHapticType::SUCCESS);
        EXPECT_EQ(felt, c.felt) << c.system;
    }
}

TEST_F(HapticManagerTest, KeepsStillWhenSwitchedOff) {
    Vibrator::Replace(std::make_unique<Phone>("API-30"));
    EXPECT_TRUE(HapticManager::IsActive());
    HapticManager::ToggleVibrate();
    // The fallback 7 is neither on nor off, so a 0 here proves that the switch was really stored.
    EXPECT_EQ(Preferences::GetInt("vibrate", 7), 0);
    HapticManager::DoHaptic(eHapticType::HEAVY_IMPACT);
    HapticManager::DoVibrate();
    EXPECT_THAT(felt, IsEmpty());
    HapticManager::ToggleVibrate();
    HapticManager::DoHaptic(eHapticType::HEAVY_IMPACT);
    EXPECT_THAT(felt, ElementsAre("80 ms at 255"));
    // A stored 2 counts as off, although it is not 0.
    Preferences::SetInt("vibrate", 2);
    EXPECT_FALSE(HapticManager::IsActive());
}

TEST_F(HapticManagerTest, ADesktopSaysOnceThatItCannot) {
    // No phone is put in here. Three requests leave one line in the log, and that line is not
    // counted as a problem.
    for (int i = 0; i < 3; ++i) HapticManager::DoHaptic(eHapticType::SELECTION);
    EXPECT_EQ(log.Lines().size(), 1u);
    EXPECT_EQ(log.Problems(), "");
}
}  // namespace
