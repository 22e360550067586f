#pragma once

#include <optional>

#include "gamedata/GameDefines.h"

class RobotDiary;
class RobotHand;

/// Shares the robot's time equally among the cafés in which something is left to do, and knows the way over the globe.
class RobotTraveller {
    using ECafe = GameDefines::ECafe;

public:
    /// All cafés have their turn within this time.
    static constexpr double ROUND_TRIP_SECONDS = 600;

    RobotTraveller(RobotHand& hand, const RobotDiary& diary);

    /// For every step in a café: keeps the time of its turn.
    void NoteStay();
    /// The next café, once the turn of the open one is over.
    std::optional<ECafe> CafeThatIsDue() const;
    /// Presses the map's button. A café that is locked is bought on arrival.
    void SetOutFor(ECafe cafe);
    /// The next touch on the globe.
    void StepOnMap();

private:
    void TurnTo(ECafe cafe);
    void DealWithPanelOf(ECafe cafe);

    RobotHand& _hand;
    const RobotDiary& _diary;
    /// None when the game has led to the globe by itself.
    std::optional<ECafe> _destination;
    ECafe _cafeOfTurn = ECafe::NULL_;
    double _turnStart;
};
