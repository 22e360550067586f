/*
 * Kills the game again and again on one device, and has each new run check what the killed ones
 * left. Each round forks a child that plays a DoomedRun. The parent then takes the child's
 * messages into the legacy and moves the clock on, and the next child gets both with its copy of
 * the memory. The saved files pass from run to run on the disk.
 */
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include <algorithm>
#include <csignal>
#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "tests/soak/ChildProcess.h"
#include "tests/soak/DoomedRun.h"
#include "tests/soak/Trial.h"

namespace {
/// In turn. The first ones are those of the short form.
constexpr Doom DOOMS[] = {Doom::PLAY,   Doom::PURCHASE, Doom::SAVE_AT_START, Doom::SAVE, Doom::PURCHASE, Doom::TRIP,
                          Doom::ADVERT, Doom::SAVE,     Doom::START,         Doom::PLAY, Doom::TRIP};
constexpr double SECONDS_AWAY[] = {31, 300, 3 * 3600};

// A file keeps this extension until it is renamed, so one that is left over shows a write cut
// short.
bool IsWriteUnfinished(const TestDevice& device) {
    return std::ranges::any_of(device.ReadDisk(), [](const auto& file) { return file.first.extension() == ".new"; });
}

TEST(KillTest, TheGameStartsAgainWithAllButItsLastSecondsAndAllThatWasPaidFor) {
    const int kills = Trial::Setting("KILLS", 5);
    RandomGenerator dice(Random::Bits());
    TestDevice device;
    // The short form would never get past the lessons, during which the shop is closed.
    device.isNewPlayer = Trial::Setting("KILLS", 0) > 0;
    std::filesystem::create_directories(device.folder);
    Legacy legacy;
    std::map<std::string, int> killsByDoom;
    int unfinishedWrites = 0;

    for (int kill = 0; kill < kills; ++kill) {
        const Doom doom = DOOMS[kill % std::size(DOOMS)];
        // Drawn in the parent: a draw in the child would advance only the child's copy of the
        // dice, and all runs would get the same seed.
        const std::uint64_t seed = dice();
        const ChildProcess::Ending ending = ChildProcess::Run([&] {
            Trial::SeedGame(seed);
            std::make_shared<DoomedRun>(device, legacy, seed)->Live(doom);
        });
        SCOPED_TRACE(fmt::format("run {}, {}", kill, EnumText(doom)));
        EXPECT_THAT(ending.faults, testing::IsEmpty());
        // Stops the whole test, as the later runs build on this one.
        ASSERT_EQ(ending.signal, SIGKILL);

        legacy.Inherit(ending.messages);
        // The child's clock ran only in its own copy, so the last date it told is used, but never
        // to go back. If the device is at 12:00, the run was last seen at 12:01 and 300 s are
        // drawn, the next run starts at 12:06.
        device.now = std::max(device.now, legacy.lastSeen.value_or(device.now)) +
                     TimeSpan::FromSeconds(SECONDS_AWAY[dice.Below(std::size(SECONDS_AWAY))]);
        const bool hasOutlivedDoom = !ending.messages.empty() && ending.messages.back()["outlived"];
        // A run that its doom has missed was killed in ordinary play, and is counted as such.
        ++killsByDoom[EnumText(hasOutlivedDoom ? Doom::PLAY : doom)];
        unfinishedWrites += IsWriteUnfinished(device);
    }

    ASSERT_FALSE(legacy.moments.empty());
    // A few kills may all come before the payment.
    EXPECT_TRUE(kills < 50 || !legacy.receipts.empty());
    // Not const, since asking for a name that was never tallied adds it with 0.
    Belongings::Counts& tally = legacy.moments.back().tally;
    Trial::Report(fmt::format(
        "kills: {} {}, {} left a file half written; {:.0f} minutes played, at most {:.2f} s lost; {} purchases, {} of "
        "them delivered at the next start; {} videos, {} goals",
        kills, killsByDoom, unfinishedWrites, legacy.secondsPlayed / 60, legacy.mostSecondsLost, legacy.receipts.size(),
        legacy.recoveredPurchases, tally["videos"], tally["goalClaimed"]));
}
}  // namespace
