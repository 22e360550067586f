/*
 * Compares what the game reports in its analytics events with what the player really has. CatchUp
 * reads the events from a file, both when a screen is shown and at the start of CheckFrame, and
 * Book sorts them into a tally for the run and a page for the frame. CheckFrame then holds the
 * page against balances, research and belongings, and starts a new one. Faults pile up as text
 * without stopping the run, until TakeFaults fetches them. Events must be booked before balances
 * are compared, or an honest change would look unexplained.
 */
#include "tests/soak/Auditor.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <utility>

#include "economy/currency/CurrencyController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/inventory/ResearchController.h"
#include "economy/offers/LaplandCafeController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/frame/Clock.h"
#include "platform/io/Text.h"
#include "platform/services/AdvertMediation.h"
#include "platform/services/ServiceAccount.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "services/ads/InterstitialAdController.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tests/soak/Trial.h"
#include "tests/support/GameRun.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenFacade.h"

namespace {
/// Each service gets every event. This one's are read.
constexpr std::string_view AUDITED_SERVICE = R"("service":"attribution")";
/// What these buy is used up, so it cannot be counted afterwards.
const std::set<std::string> SPENT_ON_MOMENTS = {"FREE_MONEY", "FREE_GOLD", "SPEED_BOOST", "FEEDING_FRENZY"};

Files::Path EventFile() { return Files::PersistentFolder() / "events.jsonl"; }

bool IsAtEndOfRoad() {
    const Ref<HappinessController> road = HappinessController::_pInstance();
    return road && road->_pCurrentHappinessStage() >= road->_pMaxHappinesStage();
}
}  // namespace

// The frame handler shares ownership, so the auditor lives as long as the app keeps that handler.
// The game is held by a plain pointer and must outlive it.
std::shared_ptr<Auditor> Auditor::Watch(GameRun& game) {
    const auto auditor = std::make_shared<Auditor>();
    auditor->_game = &game;
    auditor->Subscribe();
    std::filesystem::remove(EventFile());
    game.app.On(App::Phase::DRAW, [auditor] { auditor->CheckFrame(); });
    return auditor;
}

void Auditor::Subscribe() {
    AdvertMediation& adverts = AdvertMediation::Current();
    adverts.onRewardedVideoAdRewardedEvent.Add(*this, [this](const std::string&) { ++_tally["videos"]; });
    adverts.onInterstitialAdOpenedEvent.Add(*this, [this] { ++_tally["interstitials"]; });
    // The store keeps its record until the game has saved.
    OnApplicationPauseManager::RegisterOnSaveCallBack<&Auditor::NoteReceipts>(*this);
    // Payments of the last popup may still be waiting in the file when the next screen shows. They
    // are booked before the set is cleared, or they would count against the new popup.
    ScreenFacade::_pOnRegisterScreen->Add(*this, [this](ScreenBase& screen) {
        screen._pOnShowScreen.Add(*this, [this] {
            CatchUp();
            _paidByPopup.clear();
        });
    });
}

std::vector<std::string> Auditor::TakeFaults() { return std::exchange(_faults, {}); }

void Auditor::Fault(const std::string& text) {
    _faults.push_back(fmt::format("{}, in frame {} at {}", text, Clock::Frame(), _game->Location()));
}

// Receipts are the keys, so noting a purchase again adds nothing, and one stays known after it has
// left the store's record. Their number is the limit for InAppPurchase events.
void Auditor::NoteReceipts() {
    const Json purchases = ServiceAccount::Data()["purchases"];
    if (!purchases.IsArray()) return;
    for (const Json& purchase : purchases.Elements())
        _receipts[purchase["receipt"].AsText()] = purchase["product"].AsText();
}

// ---- the events

void Auditor::CatchUp() {
    std::error_code error;
    // For a missing file the size is not zero but the error is set, so both are asked.
    if (std::filesystem::file_size(EventFile(), error) == 0 || error) return;
    const std::string lines = *Files::Read(EventFile());
    // Emptied right after reading, so that no event is booked twice.
    std::filesystem::resize_file(EventFile(), 0);
    for (const std::string_view line : Text::Split(lines, '\n')) {
        if (line.find(AUDITED_SERVICE) == line.npos) continue;
        const Json event = Json::Parse(line);
        Book(event["event"].AsText(), event["details"]);
    }
}

void Auditor::Book(const std::string& event, const Json& details) {
    ++_tally[event];
    if (Trial::Setting("TRACE", 0) > 0)
        fmt::print("frame {} at {}: {} {:.100}\n", Clock::Frame(), _game->Location(), event, details.ToJson());
    if (event == "GoldGained" || event == "moneyGained") {
        BookGain(event, details["Placement"].AsText(), details["AmountGained"].AsDouble());
    } else if (event == "GoldSpent" || event == "CashSpent") {
        BookSpend(event, details["reason"].AsText(), details["amount"].AsDouble());
    } else if (event == "goalClaimed") {
        const std::string goal = "goal " + details["index"].AsText();
        ++_tally[goal];
        AtMost(goal, 1);
    } else if (event == "trophyRoadRewardClaimed") {
        ++_page.roadClaims;
        // The last stage's VIP reward comes again and again, and leaves no mark.
        if (!details["isVip"].AsBool() || !IsAtEndOfRoad()) ++_page.things;
    } else if (event == "adWatched" && details["typeAd"].AsText() != "interstitialAd") {
        if (!InterstitialAdController::_pIsAdsRemoved()) ++_tally["rewards for videos"];
    }
}

// The amount goes on the page whatever its placement; the branches only choose a further rule.
// IsLateReward has to run before OncePerPopup, because it looks for an earlier payment in the
// popup's set and would otherwise find this one.
void Auditor::BookGain(const std::string& event, const std::string& placement, double amount) {
    const bool isGold = event == "GoldGained";
    (isGold ? _page.gold : _page.money) += amount;
    ++_tally[event + " " + placement];
    if (placement == "IAP") {
        if (isGold) _tally["store gold"] += amount;
    } else if (placement == "HAPPINESS") {
        ++_page.roadPayments;
    } else if (placement == "AD" && isGold && IsScreenShowing<ScreenOverlayPremiumShop>()) {
        ++_tally["gold from the offerwall"];
    } else if (placement != "TIP" && !IsLateReward(placement, amount)) {
        OncePerPopup(event + " " + placement);
    }
}

/// Whoever collects the plain offline earnings after a video gets the rest when its reward is reported late. Once.
bool Auditor::IsLateReward(const std::string& placement, double amount) {
    if (placement != "OFFLINE") return false;
    // With a multiplier of 3, plain earnings of 100 leave a rest of 200. The first payment finds
    // no earlier one, so 100 is remembered. A following 200 matches if a video is still without
    // its reward, and sets the memory to 0. Another 200 is then compared with 0 and ends as a
    // fault in OncePerPopup.
    const int multiplier = GameController::_pGameData()->_pOfflineEarningsAdMultiplier();
    const double rest = _plainOfflineEarnings * (multiplier - 1);
    const bool isVideoUnpaid = _tally["videos"] + videosOwed > _tally["rewards for videos"];
    const bool isRest = isVideoUnpaid && _paidByPopup.contains("moneyGained OFFLINE") && std::abs(amount - rest) < 1;
    _plainOfflineEarnings = isRest ? 0 : amount;
    return isRest;
}

void Auditor::BookSpend(const std::string& event, const std::string& reason, double amount) {
    (event == "GoldSpent" ? _page.gold : _page.money) -= amount;
    if (SPENT_ON_MOMENTS.contains(reason)) {
        OncePerPopup(reason);
    } else if (reason == "RESEARCH_PURCHASE") {
        ++_page.researches;
    } else {
        ++_page.things;
    }
}

void Auditor::OncePerPopup(const std::string& what) {
    if (!_paidByPopup.insert(what).second) Fault("one popup has booked this twice: " + what);
}

// After a fault the count falls back to the limit, so one excess is not reported again in each
// frame. A goal claimed twice goes from 2 to 1, and a third claim is a new fault.
void Auditor::AtMost(const std::string& name, double most) {
    if (_tally[name] <= most) return;
    Fault(fmt::format("{}: {} where {} are due", name, _tally[name], most));
    _tally[name] = most;
}

// ---- the end of a frame

void Auditor::CheckFrame() {
    CatchUp();
    if (!Belongings::AreLoaded()) {
        // A café that is entered for the first time brings money of its own.
        _money.reset();
        _wasLoaded = false;
        // The page is kept: gold is still compared with its balance from before loading, and what
        // was booked meanwhile has to explain the change.
        return;
    }
    CheckBalances();
    const bool isNewScene = !std::exchange(_wasLoaded, true);
    if (isNewScene || _page.things > 0) CheckThings();
    if (_page.researches > 0) CheckResearch();
    if (_page.roadPayments > _page.roadClaims) Fault("the road has paid without a claim");
    AtMost("InAppPurchase", static_cast<double>(_receipts.size()));
    AtMost("rewards for videos", _tally["videos"] + videosOwed);
    _page = {};
}

void Auditor::CheckBalances() {
    const CurrencyController::Balances purse = CurrencyController::_pInstance()->BalancesOnceLanded();
    double money = 0;
    for (const auto& [cafe, amount] : purse.money) {
        money += amount;
        if (amount < 0) Fault(EnumText(cafe) + " is in debt");
    }
    if (purse.gold < 0) Fault("gold is below zero");

    // After the event its money moves to the open café, and only the arrival is reported.
    constexpr auto EVENT = GameDefines::ECafe::LAPLAND;
    const double eventMoney = CurrencyController::_pInstance()->GetCafeMoney(EVENT);
    // If 500 move out of the closed event, the total stays the same but a gain of 500 is booked.
    // Taking off the 500 remembered from the last check brings the page back to 0. After that the
    // remembered sum is 0 and nothing more is taken off.
    if (LaplandCafeController::IsClosed(EVENT) && eventMoney == 0) _page.money -= _eventMoney;
    _eventMoney = eventMoney;

    // Gold must match exactly. Money may be off by a billionth of both totals together, so by 2000
    // if each is 1e12.
    if (_gold && purse.gold != *_gold + _page.gold)
        Fault(fmt::format("gold went from {} to {}, but {} were booked", *_gold, purse.gold, _page.gold));
    if (_money && std::abs(money - *_money - _page.money) > 1e-9 * (money + *_money))
        Fault(fmt::format("money went from {} to {}, but {} were booked", *_money, money, _page.money));
    // Taken over even after a fault, so that one wrong step is reported once.
    _gold = purse.gold;
    _money = money;
}

void Auditor::CheckResearch() {
    // This counts as 0 or 1, so two payments in one frame are a fault even with a result.
    const bool hasResult = static_cast<bool>(ResearchController::_pInstance()->_pCurrentResearchedItem());
    if (_page.researches > hasResult) Fault("a research was paid for in vain");
}

void Auditor::CheckThings() {
    double gained = 0;
    for (const auto& [name, count] : Belongings::Things()) {
        // A name seen for the first time is entered with its present count and so adds no gain.
        // Names of a café that is not open stay in the map, and are compared when it opens again.
        const double before = std::exchange(_things.try_emplace(name, count).first->second, count);
        if (count < before) Fault(fmt::format("{} went down from {} to {}", name, before, count));
        gained += count - before;
    }
    if (gained < _page.things) Fault(fmt::format("{} payments and claims have left {} things", _page.things, gained));
}
