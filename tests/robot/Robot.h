#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "platform/object/Ref.h"
#include "tests/robot/RobotHand.h"
#include "tests/robot/RobotOffer.h"

class CafeAreaBase;
class GameRun;
class SceneObject;

/// Plays the first café as the balance expects a person to, without adverts. It reads the game's state to decide, but
/// changes it by touches alone.
class Robot {
public:
    struct Milestone {
        std::string name;
        std::function<bool()> isReached;
        std::optional<double> minute;
    };

    /// Waits for the café to open.
    explicit Robot(GameRun& game);

    /// False when it got stuck: Trouble says where.
    bool Play(double minutes);

    const std::string& Trouble() const { return _trouble; }
    const std::vector<Milestone>& Milestones() const { return _milestones; }
    /// The milestones, one a line, and the figures of the whole run.
    std::string Report() const;

private:
    double Seconds() const;
    void Step();
    void TakeNotes();

    bool DealWithOverlay();
    bool ClaimGoal();
    bool ClaimRoadReward(SceneObject& road);
    bool WorkOnResearch(SceneObject& screen);

    bool OpenWhatWaits();
    bool BuyInteriorDesign();
    bool BuyBestOffer();
    bool Buy(const RobotOffer& offer);
    bool PressTrack(const RobotOffer& offer);
    bool OpenPanel(Ref<CafeAreaBase> area);
    void TapForGoals();
    void HurryCooks();

    GameRun& _game;
    RobotHand _hand;
    std::vector<Milestone> _milestones;
    double _startTime = 0;
    /// When it last had nothing left to do, or bought something.
    double _lastSuccess = 0;
    std::string _errand, _trouble;
    /// Seconds, without table levels.
    std::vector<double> _purchaseTimes;
    double _lastGold = 0, _goldEarned = 0;
    int _goalsClaimed = 0;
};
