/*
 * Plays the game in a child process until a SIGKILL, and checks near the start that the player
 * still has what earlier runs told. Callbacks tell the parent the time in each drawn frame, and
 * the date, belongings, tally and receipts at saves and pauses. In the parent, Legacy::Inherit
 * turns these messages into the moments that the next run may find. OnCafeOpened looks for the
 * moment that fits, and its tally is the base for CheckGoods and for the moments told later.
 */
#include "tests/soak/DoomedRun.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <limits>
#include <ranges>

#include "cafe/CafeController.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/offers/IAPBundleController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/IAPBundle.h"
#include "online/TruskBuildInfo.h"
#include "platform/frame/Clock.h"
#include "platform/scene/Resources.h"
#include "platform/services/AdvertMediation.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "tests/robot/Robot.h"
#include "tests/soak/Auditor.h"
#include "tests/soak/CarelessHand.h"
#include "tests/soak/ChildProcess.h"
#include "tests/soak/Temptations.h"
#include "tests/soak/Trial.h"

namespace {
constexpr double MOST_SECONDS_LOST = 30;
/// Longer than the time between two saves.
constexpr double LONGEST_PLAY_SECONDS = 45;
constexpr double START_SECONDS = 2;
/// A file is made and then renamed. A save writes two of them, and a purchase saves several times.
constexpr int OPERATIONS_OF_SAVE = 4, OPERATIONS_OF_START = 12, OPERATIONS_OF_PURCHASE = 16, OPERATIONS_OF_TRIP = 16;

// Counted down in a signal handler, hence its type. At 0 no kill is under way.
volatile std::sig_atomic_t fileOperationsLeft = 0;

// Nothing is destroyed or flushed on the way out, so the files stay just as the kill finds them.
// It is also called from the signal handler.
[[noreturn]] void Die() {
    std::raise(SIGKILL);
    std::abort();
}

Json ToJson(const Belongings::Counts& counts) {
    Json object = Json::Object();
    for (const auto& [name, count] : counts) object.Set(name, count);
    return object;
}

Belongings::Counts ToCounts(const Json& object) {
    Belongings::Counts counts;
    for (const auto& [name, count] : object.Members()) counts[name] = count.AsDouble();
    return counts;
}

void TellOne(std::string_view name, Json value) {
    Json message = Json::Object();
    message.Set(name, std::move(value));
    ChildProcess::Tell(message);
}

Belongings::Counts AllBelongings() {
    // For a name that is in both, merge keeps the count from Things.
    Belongings::Counts all = Belongings::Things();
    all.merge(Belongings::Balances());
    return all;
}

// A name that is only in b starts from 0.
Belongings::Counts Sum(Belongings::Counts a, const Belongings::Counts& b) {
    for (const auto& [name, count] : b) a[name] += count;
    return a;
}
}  // namespace

// Relies on the messages being in the order they were told. Receipts, the date and the figures are
// taken even from a run that never opened its café; the moments are then left as they were.
void Legacy::Inherit(const std::vector<Json>& messages) {
    std::vector<Moment> told;
    double seconds = 0;
    for (const Json& message : messages) {
        if (message["seconds"]) seconds = message["seconds"].AsDouble();
        if (message["date"]) lastSeen = DateTime::Parse(message["date"].AsText());
        if (message["lost"]) mostSecondsLost = std::max(mostSecondsLost, message["lost"].AsDouble());
        if (message["recovered"]) recoveredPurchases += message["recovered"].AsInt();
        // The time is stored as negative until the last one told is known, which stands for the
        // time of the kill. Moments at 10 s and 40 s in a run last heard of at 42 s become 32 s
        // and 2 s before the kill.
        if (message["belongings"])
            told.push_back({-seconds, ToCounts(message["belongings"]), ToCounts(message["tally"])});
        if (!message["receipts"]) continue;
        for (const auto& [receipt, product] : message["receipts"].Members()) receipts[receipt] = product.AsText();
    }
    // A run that never opened its café has changed nothing.
    if (told.empty()) return;
    for (Moment& moment : told) moment.secondsBeforeKill += seconds;
    secondsPlayed += told.front().secondsBeforeKill;
    // The older moments can go: the first one told holds what this run found when its café opened.
    moments = std::move(told);
}

DoomedRun::DoomedRun(TestDevice& device, Legacy legacy, std::uint64_t seed)
    : _game(device, {540, 960}, [] { TruskBuildInfo::Initialize("SEASON_END=2030-03-06 23:59"); }),
      _auditor(Auditor::Watch(_game)),
      _legacy(std::move(legacy)),
      _dice(seed),
      _killTime(std::numeric_limits<double>::max()) {}

// ---- what is found

void DoomedRun::OnCafeOpened() {
    // Only the first café of a run is compared with the legacy. Those opened later, as after a
    // trip, are not.
    if (_present) return;
    const Belongings::Counts found = AllBelongings();
    const auto isFound = [&](const Legacy::Moment& moment) {
        return Belongings::Differences(moment.belongings, found).empty();
    };
    // If several moments fit, the newest is taken, so that no more time counts as lost than must
    // be. If none fits, the newest still serves as the base for the tally. A new player gets an
    // empty moment with no time lost.
    const auto newestFirst = _legacy.moments | std::views::reverse;
    _present = newestFirst.empty() ? Legacy::Moment() : newestFirst.front();
    if (const auto match = std::ranges::find_if(newestFirst, isFound); match != newestFirst.end()) {
        _present = *match;
    } else if (!newestFirst.empty()) {
        ChildProcess::TellFault(fmt::format("the game is as it never was; against the last save: {}",
                                            Belongings::Differences(_present->belongings, found)));
    }
    if (_present->secondsBeforeKill > MOST_SECONDS_LOST)
        ChildProcess::TellFault(fmt::format("{:.2f} s of play are lost", _present->secondsBeforeKill));
    // With 3 videos and 2 rewards tallied, one reward is still owed to this run.
    _auditor->videosOwed = std::max(0.0, _present->tally["videos"] - _present->tally["rewards for videos"]);
    TellOne("lost", _present->secondsBeforeKill);
    // Names that were not found now keep their older counts.
    for (const auto& [name, count] : found) _present->belongings[name] = count;
    TellMoment();
}

/// All that was ever paid for is there, and once.
void DoomedRun::CheckGoods() {
    const auto catalogue = Resources::Asset<PurchaseFacadeBridge>(GlobalDefines::PURCHASE_FACADE_BRIDGE_OBJECT_NAME);
    IAPBundleController& bundles = *IAPBundleController::_pInstance();
    // Receipts already known are not added twice, so each counts once for the gold below.
    _legacy.receipts.insert(_auditor->Receipts().begin(), _auditor->Receipts().end());
    double leastGold = 0, mostGold = 0;
    for (const auto& [receipt, product] : _legacy.receipts) {
        const auto item = catalogue->GetPurchaseItem(product)->_purchaseItemID;
        const IAPBundle& bundle = *bundles.GetBundleByPurchaseId(item);
        if (!std::ranges::all_of(bundle.GetModifiers(), &BuffModifierController::IsBuffModifierActive) ||
            !std::ranges::all_of(bundle._pInventoryItems(), &InventoryController::IsItemInAnyInventoryByType) ||
            !(product.starts_with("coin") || ProjectPurchaseFacade::HasPurchased(item)))
            ChildProcess::TellFault(product + " was paid for, and is not there");
        // The gold given need only lie in a range, as it is not known here which goods were
        // replaced by gold. A bundle with 100 gold and 2 items, at 50 for an owned item, allows
        // 100 to 200, and more if its modifiers can be turned into gold.
        leastGold += bundle._pGold();
        // What the player had already was given as gold.
        mostGold += bundle._pGold() + IAPBundleController::GetGoldForOwnedItem() * bundle._pInventoryItems().size();
        for (const GameDefines::EBuffModifierType modifier : bundle.GetModifiers()) {
            if (double gold; bundles.TryConvertBundleModToGold(modifier, gold)) mostGold += gold;
        }
    }
    // Gold may have been given in an earlier run than the one that finds it, so the tallies are
    // added up over all runs.
    Belongings::Counts tally = Sum(_present->tally, _auditor->Tally());
    if (tally["store gold"] < leastGold || tally["store gold"] > mostGold) {
        ChildProcess::TellFault(
            fmt::format("{} to {} gold were paid for, {} given", leastGold, mostGold, tally["store gold"]));
    }
    for (const auto& [name, count] : tally) {
        if (name.starts_with("goal ") && count > 1) ChildProcess::TellFault(name + " was paid twice");
    }
    // The robot has not played yet, so a purchase in the tally by now was delivered by the start
    // itself.
    Belongings::Counts ofThisRun = _auditor->Tally();
    TellOne("recovered", static_cast<int>(ofThisRun["InAppPurchase"]));
}

// ---- what is told

void DoomedRun::OnFrame() {
    // Told before a possible death in this same frame, since Inherit measures the lost time from
    // the last seconds it hears of. The faults go out before it too.
    TellOne("seconds", Clock::UnscaledTime());
    TellFaults();
    if (Clock::UnscaledTime() >= _killTime) Die();
}

void DoomedRun::NoteBelongings() {
    // Until they are loaded, the counts of the last moment stay.
    if (!Belongings::AreLoaded()) return;
    // Decor goes to all cafés, so what was counted in another one is no longer true.
    std::erase_if(_present->belongings, [](const auto& entry) { return entry.first.ends_with(" items"); });
    for (const auto& [name, count] : AllBelongings()) _present->belongings[name] = count;
}

void DoomedRun::TellReceipts() {
    _auditor->NoteReceipts();
    Json receipts = Json::Object();
    for (const auto& [receipt, product] : _auditor->Receipts()) receipts.Set(receipt, product);
    TellOne("receipts", receipts);
}

void DoomedRun::TellMoment() {
    // Comes before the check for a café, so that a receipt is passed on even if the run dies
    // before one opens.
    TellReceipts();
    if (!_present) return;
    NoteBelongings();
    _auditor->CatchUp();
    Json message = Json::Object();
    message.Set("seconds", Clock::UnscaledTime());
    message.Set("date", DateTime::UtcNow().ToIso());
    message.Set("belongings", ToJson(_present->belongings));
    message.Set("tally", ToJson(Sum(_present->tally, _auditor->Tally())));
    // A kill during the save that follows may leave the older state on the disk or this one. Both
    // have then been told, and the next run can recognise either.
    ChildProcess::Tell(message);
}

void DoomedRun::TellFaults() {
    for (const std::string& error : Trial::TakeErrors(_game)) ChildProcess::TellFault(error);
    for (const std::string& fault : _auditor->TakeFaults()) ChildProcess::TellFault(fault);
}

// ---- the end

/// The system signals each file that is made or renamed in the folder, before the call that did it returns.
void DoomedRun::KillInFileOperation(int most) {
    // A countdown that has begun is not started again.
    if (fileOperationsLeft > 0) return;
    // Strikes at one of the next operations, from the first to the one numbered most: with 4, at
    // 1, 2, 3 or 4.
    fileOperationsLeft = 1 + _dice.Below(most);
    // The handler must be there before the folder is watched, because an unhandled SIGIO ends the
    // process.
    std::signal(SIGIO, [](int) {
        fileOperationsLeft = fileOperationsLeft - 1;
        if (fileOperationsLeft == 0) Die();
    });
    // DN_MULTISHOT keeps the signals coming after the first one. The folder stays open on purpose,
    // since closing it would end the watch.
    if (fcntl(open(_game.device.folder.c_str(), O_RDONLY), F_NOTIFY, DN_CREATE | DN_RENAME | DN_MULTISHOT) != 0)
        ChildProcess::TellFault("this system cannot watch a folder");
}

void DoomedRun::Play(Robot& robot, double seconds) {
    if (!robot.Play(seconds)) ChildProcess::TellFault(robot.Trouble());
}

void DoomedRun::Live(Doom doom) {
    _game.app.On(App::Phase::DRAW, [this] { OnFrame(); });
    CafeController::_OnCafeManagerInitialised->Add<&DoomedRun::OnCafeOpened>(*this);
    OnApplicationPauseManager::RegisterOnSaveCallBack<&DoomedRun::TellMoment>(*this);
    OnApplicationPauseManager::RegisterOnPauseCallBack<&DoomedRun::TellMoment>(*this);
    TellReceipts();
    // Both kills at the start are prepared before the robot is made, because the café can open
    // while its constructor runs. This time is counted from the clock's zero, unlike that of PLAY,
    // which is added to the present time.
    if (doom == Doom::START) _killTime = _dice.Fraction() * START_SECONDS;
    if (doom == Doom::SAVE_AT_START) KillInFileOperation(OPERATIONS_OF_START);

    Robot robot(_game, {.watchesAdverts = true, .thinksAloud = Trial::Setting("TRACE", 0) > 0});
    // False when the café has not opened yet; there is then no tally to check against.
    if (IAPBundleController::_pInstance() && _present) CheckGoods();
    if (doom == Doom::PLAY) _killTime = Clock::UnscaledTime() + _dice.Fraction() * 2 * LONGEST_PLAY_SECONDS;
    if (_dice.Below(2) == 0) Temptations::BringAny(_game, _dice);
    // The countdown begins only when a video opens, so the kill falls into the saves around it.
    if (doom == Doom::ADVERT) {
        AdvertMediation::Current().onRewardedVideoAdOpenedEvent.Add(
            *this, [this] { KillInFileOperation(2 * OPERATIONS_OF_SAVE); });
    }
    if (_dice.Below(8) == 0) Temptations::BuyInShop(_game, _dice);
    // A player who only looks on makes the game save least often.
    if (_dice.Below(5) == 0) _game.app.RunFor(LONGEST_PLAY_SECONDS);
    Play(robot, _dice.Fraction() * LONGEST_PLAY_SECONDS);

    if (doom == Doom::SAVE) KillInFileOperation(OPERATIONS_OF_SAVE);
    // Without a calm café there is no trip and no countdown, and the run goes on to its end.
    if (doom == Doom::TRIP && CarelessHand(_game, _dice()).CalmDown()) {
        KillInFileOperation(OPERATIONS_OF_TRIP);
        Temptations::Travel(_game, _dice);
    }
    if (doom == Doom::ADVERT) Temptations::BringAdvertTab(_game);
    for (int second = 0; second < LONGEST_PLAY_SECONDS; ++second) {
        // Tries again each second until a purchase has begun the countdown, and then leaves the
        // shop alone.
        if (doom == Doom::PURCHASE && fileOperationsLeft == 0)
            Temptations::BuyInShop(_game, _dice, [this] { KillInFileOperation(OPERATIONS_OF_PURCHASE); });
        Play(robot, 1);
    }
    // The last message of a run that its doom has missed; KillTest looks for it there. The run
    // still dies by SIGKILL, as the test demands of all runs.
    TellOne("outlived", true);
    Die();
}
