/*
 * Keeps the record of one player over all visits: time played, milestones, takings by the minute,
 * the first hour, purchases and the state of each café. It is fed from two sides: the robot's loop
 * calls KeepTime and then TakeNotes, while the game's events report money, gold, meals and claims
 * as they happen. BeginVisit has to come first in each visit, as it sets the marks from which the
 * others measure. Events are filed under _seconds, which moves only in KeepTime, so they carry the
 * time of its last call.
 */
#include "tests/robot/RobotDiary.h"

#include <algorithm>
#include <utility>

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/areas/FrontOfHouse.h"
#include "cafe/areas/Management.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/kitchen/StoreRoomController.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "economy/currency/CurrencyController.h"
#include "economy/goals/GoalsController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/happiness/HappinessReward.h"
#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/ResearchController.h"
#include "economy/inventory/StarRatingController.h"
#include "flow/GameController.h"
#include "platform/frame/Clock.h"
#include "tests/robot/RobotWishes.h"
#include "tests/robot/ShoppingList.h"
#include "tutorial/FtueController.h"

namespace {
CurrencyController& Purse() { return *CurrencyController::_pInstance(); }

/// The store room's lesson is only for those who run out of stock before they have improved a store.
bool AreLessonsOver() {
    constexpr int LESSONS = 9;
    const Ref<StoreRoomController> stores = StoreRoomController::_pInstance();
    // The test for completion keeps the lesson from counting twice. With the other eight done, an
    // improved store makes 8 + 1 = 9. Once the lesson itself is complete, the 9 come from the
    // count alone.
    const bool isOneSpared = !FtueController::IsFtueModuleComplete(FtueModuleBase::EModuleType::UPGRADE_FOOD_STORE) &&
                             stores && (stores->_pFoodStoreLevel() > 0 || stores->_pDrinkStoreLevel() > 0);
    return FtueController::_pCompletedModulesCount() + (isOneSpared ? 1 : 0) >= LESSONS;
}

bool IsZoneOpen(TableZone::EPosition side) {
    return std::ranges::any_of(CafeController::_pInstance()->_pTableZones(), [side](const Ref<TableZone>& zone) {
        return zone->_pPosition() == side && zone->_pIsUnlocked();
    });
}

int StepsBought(const CafeAreaBase& area) {
    int steps = 0;
    for (const auto& track : area._pUpgrades()) steps += track->_pLevel();
    return steps;
}

// The sum has no meaning of its own; NoteCafe only looks whether it has grown. A table with two
// tracks at levels 3 and 1 adds 1 + 4 = 5, and an open zone adds 1. The café has to be up, since
// its areas are followed unasked.
int CountThingsOwned() {
    int count = InteriorDesignController::_pLevel();
    count += IsZoneOpen(TableZone::EPosition::LEFT) + IsZoneOpen(TableZone::EPosition::RIGHT);
    for (const Ref<Tile>& table : CafeController::_pInstance()->SortedTileList()) count += 1 + StepsBought(*table);
    const Ref<CafeAreaBase> areas[] = {Kitchen::_pInstance(), Bar::_pInstance(), FrontOfHouse::_pInstance(),
                                       Management::_pInstance()};
    for (const Ref<CafeAreaBase>& area : areas) count += area->_pLevel() + StepsBought(*area);
    return count;
}
}  // namespace

RobotDiary::RobotDiary() : _milestones(MakeMilestones()) {}

std::vector<RobotDiary::Milestone> RobotDiary::MakeMilestones() {
    using enum ECafe;
    using Diary = const RobotDiary&;
    // These makers return tests that are run long after the maker has returned, so they must
    // capture by value. A reference to the parameter would dangle.
    const auto tables = [](int count) {
        return [count](Diary) { return CafeController::NumOfTablesPurchased() >= count; };
    };
    const auto zone = [](TableZone::EPosition side) { return [side](Diary) { return IsZoneOpen(side); }; };
    const auto owned = [](ECafe cafe) { return [cafe](Diary) { return GameController::IsCafeUnlocked(cafe); }; };
    // Asks the diary and not the game, because only the current café can be looked at directly,
    // and this may be about three.
    const auto maxed = [](std::vector<ECafe> cafes) {
        return [cafes](Diary diary) {
            return std::ranges::all_of(cafes, [&](ECafe cafe) { return diary.IsMaxed(cafe); });
        };
    };
    // As a constant it can be used in the lambda below without being captured.
    constexpr auto THIRD_LESSON = FtueModuleBase::EModuleType::UPGRADE_SEATING;
    // The names are also what --until accepts and HasReached looks up, so renaming one changes the
    // command line. Each test looks at the present state only; TakeNotes remembers that it was
    // once true.
    return {{"first table", tables(1)},
            {"first three lessons", [](Diary) { return FtueController::IsFtueModuleComplete(THIRD_LESSON); }},
            {"table 2", tables(2)},
            {"table 3", tables(3)},
            {"first road reward", [](Diary) { return HappinessController::_pInstance()->HasClaimedReward(0, false); }},
            {"first interior design", [](Diary) { return InteriorDesignController::_pLevel() > 0; }},
            {"all lessons", [](Diary) { return AreLessonsOver(); }},
            {"table 5", tables(5)},
            {"first research result", [](Diary) { return RobotWishes::IsResearchDone(); }},
            {"two stars", [](Diary) { return StarRatingController::_pInstance()->GetStarRating() >= 2; }},
            {"left zone", zone(TableZone::EPosition::LEFT)},
            {"table 8", tables(8)},
            {"table 10", tables(10)},
            {"right zone", zone(TableZone::EPosition::RIGHT)},
            {"Chinese cafe", owned(GOLDEN_DRAGON)},
            {"Mexican cafe", owned(MEXICAN)},
            {"burger cafe maxed", maxed({VARI_REREDAR})},
            {"Chinese cafe maxed", maxed({GOLDEN_DRAGON})},
            {"all three maxed", maxed({VARI_REREDAR, GOLDEN_DRAGON, MEXICAN})},
            {"event finished", [](Diary diary) { return diary.IsFinished(LAPLAND); }}};
}

// ---- writing

void RobotDiary::BeginVisit() {
    ++_visit;
    // Without these fresh marks, the first KeepTime would add the jump between two games' clocks,
    // and the first change of money would count against the purse of the last visit.
    _lastClockTime = Clock::UnscaledTime();
    _lastMoney = Purse().GetTotalMoney();
    _lastGold = Purse()._pGold();
    CurrencyController::_OnMoneyValueChanged->Add<&RobotDiary::OnMoneyChanged>(*this);
    CurrencyController::_OnGoldValueChanged->Add<&RobotDiary::OnGoldChanged>(*this);
    CafeController::_OnMealPurchased->Add(*this, [this] { ++ThisMinute().bills; });
    // The bool adds 1 within the first hour and 0 after it.
    GoalsController::_OnGoalClaimed->Add(*this, [this](Goal&) { _firstHour.goals += IsFirstHour(); });
    HappinessReward::_OnRewardClaimedNormal->Add(*this, [this](int) { _firstHour.roadStages += IsFirstHour(); });
}

void RobotDiary::KeepTime() {
    const double now = Clock::UnscaledTime();
    // A clock that went from 12.0 to 12.5 adds 0.5 and leaves the mark at 12.5, so no stretch is
    // counted twice.
    _seconds += now - std::exchange(_lastClockTime, now);
}

void RobotDiary::TakeNotes() {
    // Before the milestones, since those about maxed cafés read what this writes and would
    // otherwise lag one note behind.
    NoteCafe();
    for (Milestone& milestone : _milestones) {
        // Once reached, a milestone keeps its first time and is not tested again. A research
        // result thus still counts after it has been collected.
        if (milestone.seconds || !milestone.isReached(*this)) continue;
        milestone.seconds = _seconds;
        milestone.visit = _visit;
    }
}

void RobotDiary::NoteCafe() {
    const ECafe cafe = GameController::_pCurrentCafe();
    const int things = CountThingsOwned();
    const bool isSameCafe = std::exchange(_lastCafe, cafe) == cafe;
    // The exchange stands first so that the count is renewed on a change of café too. Arriving
    // where 40 things are owned after a place with 12 is no purchase, but going from 40 to 41
    // there is. Several purchases between two notes leave a single time.
    if (std::exchange(_thingsOwned, things) < things && isSameCafe) _purchaseTimes.push_back(_seconds);
    // The entry stays when the player moves on, so a café left behind is judged by how it was last
    // seen.
    _cafes[cafe] = {ShoppingList::IsCafeMaxed(), RobotWishes::IsRoadWorthStaying()};
}

void RobotDiary::OnMoneyChanged() {
    const double money = Purse().GetTotalMoney();
    // Only gains are takings: from 100 to 70 adds 0 but moves the mark, so that going on to 95
    // adds 25.
    ThisMinute().money += std::max(0.0, money - std::exchange(_lastMoney, money));
}

void RobotDiary::OnGoldChanged() {
    const double gold = Purse()._pGold();
    // The mark moves after the first hour as well; only the sum stops.
    const double gain = std::max(0.0, gold - std::exchange(_lastGold, gold));
    if (IsFirstHour()) _firstHour.gold += gain;
}

RobotDiary::Takings& RobotDiary::ThisMinute() {
    const auto minute = static_cast<std::size_t>(_seconds / MINUTE);
    // With 60 seconds to a minute, second 125 falls into minute 2 and makes three entries, so
    // minutes in which nothing happened get empty ones. The last entry is the current one only
    // because _seconds does not run backwards; a smaller size would cut entries off.
    _takings.resize(minute + 1);
    return _takings.back();
}

// ---- reading

bool RobotDiary::IsFirstHour() const { return _seconds < HOUR; }

// at throws for a café that was never noted, so IsMaxed has to stand first and be false for those.
bool RobotDiary::IsFinished(ECafe cafe) const { return IsMaxed(cafe) && !_cafes.at(cafe).isRoadWorthStaying; }

bool RobotDiary::HasReached(std::string_view name) const {
    const auto milestone = std::ranges::find(_milestones, name, &Milestone::name);
    // An unknown name gives the same answer as one not reached yet, so callers have to check the
    // spelling themselves, as Player does.
    return milestone != _milestones.end() && milestone->seconds;
}
