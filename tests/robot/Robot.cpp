#include "tests/robot/Robot.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "cafe/CafeController.h"
#include "cafe/areas/AdGuy.h"
#include "cafe/bubbles/Popup.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "economy/currency/CurrencyController.h"
#include "economy/goals/GoalsController.h"
#include "economy/happiness/HappinessController.h"
#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/ResearchController.h"
#include "economy/inventory/StarRatingController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GameData.h"
#include "platform/frame/Clock.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/hud/panels/UpgradeSlot.h"
#include "tests/support/GameRun.h"
#include "tests/support/LessonFollower.h"
#include "tutorial/FtueController.h"

namespace {
using Track = RobotOffer::Track;
using Lesson = FtueModuleBase::EModuleType;
using GoalType = Goal::EGoalType;
using Research = ResearchController::EResearchState;

constexpr double ROUND_SECONDS = 2;
/// A lesson may wait for guests for minutes.
constexpr double PATIENCE_SECONDS = 300;
/// Interior design is worth saving for while it adds this share to the first table's bill.
constexpr double WORTHWHILE_BOOST = 0.1;
constexpr double FIRST_HALF_HOUR = 1800;

const std::string TABLE_PAGE = "ScreenOverlayAreas/Safe/Slide/Root/Column/Pages/Table/Bought/Middle/";
const std::map<Track, std::string> TABLE_TABS = {{Track::SEAT, "Seats"},
                                                 {Track::DECOR, "Decor"},
                                                 {Track::CONDIMENT, "Cutlery"},
                                                 {Track::PLANTS, "Plants"},
                                                 {Track::LIGHTING, "Lighting"}};

CafeController& Cafe() { return *CafeController::_pInstance(); }
CurrencyController& Purse() { return *CurrencyController::_pInstance(); }
ResearchController& Laboratory() { return *ResearchController::_pInstance(); }
HappinessController& Happiness() { return *HappinessController::_pInstance(); }
SceneObject& AreaPanel() { return ScreenOverlayAreas::_pInstance()->Object(); }

bool IsGoalOpen(GoalType type) {
    return std::ranges::any_of(GoalsController::_pActiveGoals(), [type](const Ref<Goal>& goal) {
        return goal->_pType() == type && !GoalsController::IsGoalAchieved(*goal);
    });
}

bool IsAnyGoalAchieved() {
    return std::ranges::any_of(GoalsController::_pActiveGoals(),
                               [](const Ref<Goal>& goal) { return GoalsController::IsGoalAchieved(*goal); });
}

bool IsRoadRewardWaiting() {
    for (int stage = 0; stage < Happiness()._pMaxHappinesStage(); ++stage) {
        if (Happiness().IsRewardAvailableToClaim(stage, false)) return true;
    }
    return false;
}

bool WantsInteriorDesign() {
    const std::vector<Ref<Tile>> tables = Cafe().SortedTileList();
    if (tables.empty() || InteriorDesignController::_pNextItem() == GameDefines::EInventoryItem::NULL_) return false;
    return IsGoalOpen(GoalType::UPGRADE_INTERIOR_DESIGN) ||
           Cafe()._pCafeData()->GetPremiumTableIncomeBoost() >= WORTHWHILE_BOOST * tables.front()->_pIncome();
}

bool WantsToFinishResearch() {
    return Laboratory()._pResearchState() == Research::RESEARCHING && !WantsInteriorDesign() &&
           !ResearchController::IsAllMenuResearchComplete() &&
           Purse()._pGold() >= GameController::_pGameData()->_pResearchInstantFinishGold();
}

bool CanStartResearch() {
    return Laboratory()._pResearchState() == Research::WAITING && Laboratory()._pCurrentNumResearches() > 0 &&
           !ResearchController::_pIsAllResearchComplete();
}

bool IsZoneOpen(TableZone::EPosition side) {
    return std::ranges::any_of(Cafe()._pTableZones(), [side](const Ref<TableZone>& zone) {
        return zone->_pPosition() == side && zone->_pIsUnlocked();
    });
}

std::vector<Robot::Milestone> MakeMilestones() {
    const auto tables = [](int count) { return [count] { return CafeController::NumOfTablesPurchased() >= count; }; };
    return {{"first table", tables(1)},
            {"first three lessons", [] { return FtueController::IsFtueModuleComplete(Lesson::UPGRADE_SEATING); }},
            {"table 2", tables(2)},
            {"table 3", tables(3)},
            {"first road reward", [] { return Happiness().HasClaimedReward(0, false); }},
            {"first interior design", [] { return InteriorDesignController::_pLevel() > 0; }},
            {"table 5", tables(5)},
            {"first research result", [] { return Laboratory()._pResearchState() == Research::COMPLETE; }},
            {"two stars", [] { return StarRatingController::_pInstance()->GetStarRating() >= 2; }},
            {"left zone", [] { return IsZoneOpen(TableZone::EPosition::LEFT); }},
            {"table 8", tables(8)},
            {"table 10", tables(10)},
            {"right zone", [] { return IsZoneOpen(TableZone::EPosition::RIGHT); }}};
}

std::string DescribeGaps(const std::vector<double>& times) {
    std::vector<double> gaps;
    for (size_t i = 1; i < times.size() && times[i] <= FIRST_HALF_HOUR; ++i) gaps.push_back(times[i] - times[i - 1]);
    if (gaps.empty()) return "none";
    std::ranges::sort(gaps);
    return fmt::format("9 in 10 under {:.0f} s, longest {:.0f} s", gaps[gaps.size() * 9 / 10], gaps.back());
}
}  // namespace

Robot::Robot(GameRun& game) : _game(game), _hand(game), _milestones(MakeMilestones()) {
    if (!game.app.RunUntil([] { return CafeController::_pExists() && Cafe()._pIsInitialised(); })) {
        _trouble = "the café does not open";
        return;
    }
    _startTime = Clock::RealTime();
    _lastGold = Purse()._pGold();
}

double Robot::Seconds() const { return Clock::RealTime() - _startTime; }

bool Robot::Play(double minutes) {
    for (const double end = Seconds() + minutes * 60; _trouble.empty() && Seconds() < end;) {
        Step();
        TakeNotes();
        if (Seconds() - _lastSuccess > PATIENCE_SECONDS)
            _trouble =
                fmt::format("stuck in minute {:.0f} at {}, after: {}", Seconds() / 60, _game.Location(), _errand);
    }
    return _trouble.empty();
}

void Robot::Step() {
    const bool isInLesson = LessonFollower::IsLessonRunning();
    if (isInLesson) _errand = "the lesson " + EnumText(FtueController::_pActiveModule()->_pModuleType());
    if (isInLesson && LessonFollower::NextTap()) {
        LessonFollower::Step(_game);
    } else if (DealWithOverlay() || isInLesson) {
        _game.app.RunFor(LessonFollower::STEP_SECONDS);
    } else if (OpenWhatWaits() || BuyInteriorDesign() || BuyBestOffer()) {
        _game.app.RunFor(LessonFollower::STEP_SECONDS / 3);
    } else if (!_hand.Press(ScreenOverlayAreas::_pInstance()->_pCloseButton())) {
        const double roundEnd = Seconds() + ROUND_SECONDS;
        _lastSuccess = Seconds();
        TapForGoals();
        _game.app.RunUntil([&] { return Seconds() >= roundEnd; });
    }
}

void Robot::TakeNotes() {
    for (Milestone& milestone : _milestones) {
        if (!milestone.minute && milestone.isReached()) milestone.minute = Seconds() / 60;
    }
    _goldEarned += std::max(0.0, Purse()._pGold() - _lastGold);
    _lastGold = Purse()._pGold();
}

std::string Robot::Report() const {
    std::string text;
    for (const Milestone& milestone : _milestones) {
        text += fmt::format("{:<24}{}\n", milestone.name,
                            milestone.minute ? fmt::format("minute {:.1f}", *milestone.minute) : "not reached");
    }
    if (!CafeController::_pExists()) return text;
    return text + fmt::format(
                      "gaps between purchases in the first half hour: {}\n"
                      "after {:.0f} minutes: {:.0f} gold earned, {} goals, {} road stages\n",
                      DescribeGaps(_purchaseTimes), Seconds() / 60, _goldEarned, _goalsClaimed,
                      Happiness()._pCurrentHappinessIndex());
}

// ---- overlays

/// False when there is none, or only the panel of an area.
bool Robot::DealWithOverlay() {
    ScreenFacade& screens = *Facades<ScreenFacade>::Instance();
    if (!screens._pMoreThanOneFlowActive()) return false;
    SceneObject& top = screens._pCurrentScreen()->Object();
    const std::string name = top.Name();
    const bool isInLesson = LessonFollower::IsLessonRunning();
    if (name == "ScreenOverlayFtue" || name == "ScreenOverlayManager") return true;
    if (name == "ScreenOverlayAreas") {
        // This lesson pauses with the panel open, and goes on in it. The others wait for it to be closed.
        if (isInLesson && !FtueController::IsModuleRunning(Lesson::UPGRADE_SEATING)) _hand.PressAny(top, {"Close"});
        return isInLesson;
    }
    if (name == "ScreenOverlayCompletedGoal") {
        if (_hand.PressAny(top, {"Claim"})) ++_goalsClaimed;
        return true;
    }
    if (name == "ScreenOverlayResearch" && WorkOnResearch(top)) return true;
    if (name == "ScreenOverlayHappinessRewardRoad") {
        if (!ClaimRoadReward(top)) _hand.PressAny(top, {"Close"});
        return true;
    }
    if (name == "ScreenOverlayGoals" && ClaimGoal()) return true;
    const bool hasPressed = _hand.PressAny(top, {"Collect", "Close", "No", "OK", "Claim"});
    // A new dish lies face down until it is tapped.
    if (!hasPressed && name == "ScreenOverlayNewMenuItem") _game.Tap("ScreenOverlayNewMenuItem/Stage/Place");
    return true;
}

bool Robot::ClaimGoal() {
    const GoalsController::Goals goals = GoalsController::_pActiveGoals();
    for (size_t line = 0; line < goals.size(); ++line) {
        if (GoalsController::IsGoalAchieved(*goals[line]))
            return _hand.Press(fmt::format("ScreenOverlayGoals/Window/Board/Line {}/Slip", line + 1));
    }
    return false;
}

bool Robot::ClaimRoadReward(SceneObject& road) {
    if (!IsRoadRewardWaiting()) return false;
    // The road scrolls to its reward by itself.
    _game.app.RunFor(ROUND_SECONDS);
    return std::ranges::any_of(road.GetAllBelow<Button>(), [this](const Ref<Button>& button) {
        return button->Name() == "Collect" && button->Object().Parent()->Name() == "Free" && _hand.Press(button);
    });
}

bool Robot::WorkOnResearch(SceneObject& screen) {
    if (CanStartResearch()) return _hand.PressAny(screen, {"Start"});
    return WantsToFinishResearch() && _hand.PressAny(screen, {"Pay"});
}

/// Goals, the road or research, if one of them has something to give or to do.
bool Robot::OpenWhatWaits() {
    const ScreenLayerMainHUD& hud = *ScreenLayerMainHUD::_pInstance();
    const auto open = [this](Ref<Button> button) {
        if (!_hand.Press(button)) return false;
        _errand = "the button " + button->Name();
        return true;
    };
    if (IsAnyGoalAchieved() && open(hud._pGoalsButton())) return true;
    if ((Happiness()._pReadyForLevelUp() || IsRoadRewardWaiting()) &&
        open(GameRun::Find("ScreenLayerTopMain/Safe/Column/Happiness/Visuals").Get<Button>()))
        return true;
    const bool isResearchDue =
        Laboratory()._pResearchState() == Research::COMPLETE || CanStartResearch() || WantsToFinishResearch();
    return isResearchDue && open(hud._pResearchButton());
}

// ---- buying

bool Robot::BuyInteriorDesign() {
    if (!WantsInteriorDesign() || Purse()._pGold() < Cafe()._pCafeData()->GetPremiumTableGoldCost()) return false;
    _errand = "interior design";
    if (!OpenPanel(Cafe().SortedTileList().front())) return true;
    _hand.Press(TABLE_PAGE + "Premium");
    _hand.Press(TABLE_PAGE + "Card/Page/Premium/Gold");
    return true;
}

/// False while it has to save.
bool Robot::BuyBestOffer() {
    const std::optional<RobotOffer> offer = RobotOffer::Best();
    if (!offer || offer->price > Purse()._pMoney()) return false;
    _errand = offer->Describe();
    const bool isTableLevel = offer->IsTableLevel();
    if (Buy(*offer) && RobotOffer::Best() != offer) {
        _lastSuccess = Seconds();
        if (!isTableLevel) _purchaseTimes.push_back(Seconds());
    }
    return true;
}

bool Robot::Buy(const RobotOffer& offer) {
    if (offer.zone) {
        const auto pay = [this] { return _hand.Press("ScreenCafeRoot/Zone offer/Card/Money"); };
        _hand.Press(ScreenOverlayAreas::_pInstance()->_pCloseButton());
        return pay() || (_hand.TapInCafe(offer.zone->Object().Find("Tap area")->Position()) && pay());
    }
    if (!OpenPanel(offer.area)) return false;
    return offer.track == Track::NULL_ ? _hand.PressAny(AreaPanel(), {"Buy", "Upgrade"}) : PressTrack(offer);
}

bool Robot::PressTrack(const RobotOffer& offer) {
    if (TABLE_TABS.contains(offer.track)) {
        return _hand.Press(TABLE_PAGE + TABLE_TABS.at(offer.track)) &&
               _hand.Press(TABLE_PAGE + "Card/Page/Track/Money");
    }
    for (const Ref<UpgradeSlot>& slot : AreaPanel().GetAllBelow<UpgradeSlot>()) {
        if (slot->_pUpgradeType() == offer.track && _hand.Press(slot->_pUpgradeButton())) return true;
    }
    return false;
}

bool Robot::OpenPanel(Ref<CafeAreaBase> area) {
    const auto isOpen = [area] { return IsScreenShowing<ScreenOverlayAreas>() && Cafe()._pCurrentCafeArea() == area; };
    if (isOpen()) return true;
    if (IsScreenShowing<ScreenOverlayAreas>() && !_hand.Press(ScreenOverlayAreas::_pInstance()->_pCloseButton()))
        return false;
    return !LessonFollower::IsLessonRunning() && _hand.TapInCafe(area->_pTapPosition()) && isOpen();
}

void Robot::TapForGoals() {
    if (IsGoalOpen(GoalType::ATTRACT)) {
        _hand.TapInCafe(AdGuy::_pInstance()->_pTapPosition());
    } else if (IsGoalOpen(GoalType::SPEED_UP_COOKING)) {
        HurryCooks();
    }
}

void Robot::HurryCooks() {
    for (const Ref<Popup>& popup : ScreenCafeRoot::_pInstance()->Object().GetAllBelow<Popup>()) {
        if (!popup || !popup->_pIsShowing() || popup->_pType() != Popup::EPopupType::COOKING) continue;
        if (popup->_pTimedEvent()->_pBoostedTimeNormalised() > 0) continue;
        if (!_hand.BringIntoView(Kitchen::_pInstance()->_pTapPosition())) return;
        if (popup && popup->_pIsShowing()) _hand.TapOn(popup->Object());
    }
}
