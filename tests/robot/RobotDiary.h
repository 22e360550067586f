#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "gamedata/GameDefines.h"

/// What a robot has reached, and when. It lasts from one visit to the next. Times are seconds of play: neither adverts
/// nor the hours between two visits count.
class RobotDiary : public std::enable_shared_from_this<RobotDiary> {
    using ECafe = GameDefines::ECafe;

public:
    static constexpr double MINUTE = 60, HOUR = 60 * MINUTE;

    struct Milestone {
        std::string name;
        /// Asked in an open café.
        std::function<bool(const RobotDiary&)> isReached;
        std::optional<double> seconds = {};
        /// Counted from 0.
        int visit = 0;
    };
    /// Of one minute of play.
    struct Takings {
        /// Bills, rewards and offline earnings.
        double money = 0;
        int bills = 0;
    };
    struct FirstHour {
        double gold = 0;
        int goals = 0;
        int roadStages = 0;
    };

    RobotDiary();

    /// Once for each run of the game, when it has loaded the player's money.
    void BeginVisit();
    /// For every step in an open café.
    void TakeNotes();
    /// For every step anywhere.
    void KeepTime();

    double Seconds() const { return _seconds; }
    /// Everything in it is bought, and its road has nothing more to stay for.
    bool IsFinished(ECafe cafe) const;
    bool HasReached(std::string_view milestone) const;
    const std::vector<Milestone>& Milestones() const { return _milestones; }
    const std::vector<Takings>& TakingsByMinute() const { return _takings; }
    const FirstHour& InFirstHour() const { return _firstHour; }
    /// When things other than levels of tables were bought.
    const std::vector<double>& PurchaseTimes() const { return _purchaseTimes; }

    /// When it last watched an advert for interior design or research.
    double lastUpgradeAdvert = 0;

private:
    struct CafeState {
        bool isMaxed = false;
        bool isRoadWorthStaying = true;
    };

    static std::vector<Milestone> MakeMilestones();
    bool IsMaxed(ECafe cafe) const { return _cafes.contains(cafe) && _cafes.at(cafe).isMaxed; }
    bool IsFirstHour() const;
    Takings& ThisMinute();
    void NoteCafe();
    void OnMoneyChanged();
    void OnGoldChanged();

    std::vector<Milestone> _milestones;
    std::map<ECafe, CafeState> _cafes;
    std::vector<Takings> _takings;
    std::vector<double> _purchaseTimes;
    FirstHour _firstHour;
    int _visit = -1;
    double _seconds = 0, _lastClockTime = 0;
    double _lastMoney = 0, _lastGold = 0;
    /// Counts the purchases that PurchaseTimes lists, in the café of the last notes.
    int _thingsOwned = 0;
    ECafe _lastCafe = ECafe::NULL_;
};
