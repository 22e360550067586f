#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/base/Random.h"
#include "platform/io/Json.h"
#include "tests/soak/Belongings.h"
#include "tests/support/GameRun.h"

class Auditor;
class Robot;

/// Where a run meets its SIGKILL. All but PLAY and START strike in the middle of writing a file.
ENUM(Doom, PLAY, START, SAVE_AT_START, SAVE, ADVERT, PURCHASE, TRIP)

/// What the killed runs of one player have left for the next to find.
struct Legacy {
    /// What the player had when the game began a save.
    struct Moment {
        double secondsBeforeKill = 0;
        Belongings::Counts belongings;
        /// The auditors' tallies of all runs up to then.
        Belongings::Counts tally;
    };
    /// Takes in what a run has told.
    void Inherit(const std::vector<Json>& messages);

    /// The oldest first. Empty for a new player.
    std::vector<Moment> moments;
    /// The products by their receipts.
    std::map<std::string, std::string> receipts;
    std::optional<DateTime> lastSeen;

    // Figures
    double secondsPlayed = 0, mostSecondsLost = 0;
    int recoveredPurchases = 0;
};

/// A run of the game in a child process. It compares what it finds with the legacy, lets the robot play, and is killed.
class DoomedRun : public std::enable_shared_from_this<DoomedRun> {
public:
    DoomedRun(TestDevice& device, Legacy legacy, std::uint64_t seed);
    virtual ~DoomedRun() = default;
    [[noreturn]] void Live(Doom doom);

private:
    // ---- what is found
    void OnCafeOpened();
    void CheckGoods();

    // ---- what is told
    void OnFrame();
    void NoteBelongings();
    void TellReceipts();
    void TellMoment();
    void TellFaults();

    // ---- the end
    void Play(Robot& robot, double seconds);
    void KillInFileOperation(int most);

    GameRun _game;
    const std::shared_ptr<Auditor> _auditor;
    Legacy _legacy;
    RandomGenerator _dice;
    /// Empty until the first café has opened.
    std::optional<Legacy::Moment> _present;
    double _killTime;
};
