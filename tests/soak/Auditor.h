#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "platform/io/Json.h"
#include "tests/soak/Belongings.h"

class GameRun;

/// Checks the books of one run after every frame, against the game's own analytics events:
///
/// - gold and money change by just what was reported, and are never below zero;
/// - every payment buys something, and nothing that was bought goes away;
/// - a popup pays once, a goal once, a stage of the road once, a video once, a receipt once.
class Auditor : public std::enable_shared_from_this<Auditor> {
public:
    /// Before the run's first frame. It takes the file of events for itself.
    static std::shared_ptr<Auditor> Watch(GameRun& game);
    virtual ~Auditor() = default;

    /// Those since the last call.
    std::vector<std::string> TakeFaults();

    /// Goes through what has happened since the last frame.
    void CatchUp();
    /// Of this run. "videos", "interstitials", "store gold", "goal 12", and each event by its name and placement.
    const Belongings::Counts& Tally() const { return _tally; }
    /// The store's products by their receipts, for all that was paid for and has been seen on the store's record.
    const std::map<std::string, std::string>& Receipts() const { return _receipts; }
    void NoteReceipts();

    /// Those that earlier runs have shown, and whose rewards were not collected.
    double videosOwed = 0;

private:
    /// What the events of one frame add up to.
    struct Page {
        double gold = 0, money = 0;
        /// Payments and claims, each of which must have left a thing behind.
        int things = 0;
        int researches = 0, roadPayments = 0, roadClaims = 0;
    };

    void Subscribe();
    void Book(const std::string& event, const Json& details);
    void BookGain(const std::string& event, const std::string& placement, double amount);
    bool IsLateReward(const std::string& placement, double amount);
    void BookSpend(const std::string& event, const std::string& reason, double amount);
    void OncePerPopup(const std::string& what);
    void AtMost(const std::string& name, double most);

    void CheckFrame();
    void CheckBalances();
    void CheckResearch();
    void CheckThings();
    void Fault(const std::string& text);

    GameRun* _game = nullptr;
    std::vector<std::string> _faults;
    Belongings::Counts _tally, _things;
    std::map<std::string, std::string> _receipts;
    Page _page;
    std::optional<double> _gold, _money;
    double _eventMoney = 0;
    std::set<std::string> _paidByPopup;
    double _plainOfflineEarnings = 0;
    bool _wasLoaded = false;
};
