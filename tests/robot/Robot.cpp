/*
 * Decides what the robot does next and keeps watch over whether it gets anywhere. PlayUntil
 * repeats Step until its condition holds, the time is up or there is trouble. A step goes down a
 * fixed order of wishes, from lessons and popups to rewards, travel, adverts, money and gold, and
 * the first that answers true uses up the turn. Longer errands are not remembered as plans: one
 * step may only close a panel, and the next one finds the same wish again and presses the button.
 * Time is taken from the diary, which may already hold earlier visits.
 */
#include "tests/robot/Robot.h"

#include <fmt/format.h>

#include <utility>

#include "cafe/CafeController.h"
#include "cafe/ITimedEvent.h"
#include "cafe/areas/AdGuy.h"
#include "cafe/bubbles/Popup.h"
#include "economy/currency/CurrencyController.h"
#include "economy/goals/GoalsController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/frame/Clock.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/map/ScreenMap.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "tests/robot/RobotWishes.h"
#include "tests/support/GameRun.h"
#include "tests/support/LessonFollower.h"
#include "tutorial/FtueController.h"

namespace {
/// With nothing to do, it looks again after this time; with something that cannot be touched yet, after a glance.
constexpr double ROUND_SECONDS = 2, GLANCE_SECONDS = 0.1;
/// The longest frame that the game's own loop runs. Most of a long run is spent waiting.
constexpr double IDLE_FRAME_SECONDS = 1 / 20.0;
/// A lesson may wait for guests for minutes.
constexpr double PATIENCE_SECONDS = 300;
// In seconds of play as the diary counts them, so the hours between two visits do not shorten the
// wait.
constexpr double SECONDS_BETWEEN_UPGRADE_ADVERTS = 300;

bool IsInCafe() {
    // The order matters: each instance is followed only after the test before it has shown that it
    // is there.
    return IsScreenShowing<ScreenCafeRoot>() && !ScreenCafeRoot::_pInstance()->_pIsShowingLoadingScreen() &&
           CafeController::_pExists() && CafeController::_pInstance()->_pIsInitialised();
}

// Follows the instance unasked, so it may be called only while IsInCafe holds. Here that is so
// because its callers are all reached through StepInCafe.
ScreenLayerMainHUD& Hud() { return *ScreenLayerMainHUD::_pInstance(); }
// The path has to exist, since the result of Find is followed at once. Whether the button can be
// pressed is for IsOffered to say.
Ref<Button> HudButton(std::string_view path) { return Hud().Object().Find(path)->Get<Button>(); }
/// The one that is up, if any.
Ref<Button> AdvertTab() { return Hud().Object().Find("Safe/Advert tabs")->GetBelow<Button>(); }
/// It lies over the happiness bar while a reward waits.
Ref<Button> RoadButton() {
    return GameRun::Find("ScreenLayerTopMain/Safe/Column/Happiness/Visuals/Claim").Get<Button>();
}

/// Lessons bring the buttons in one by one.
bool IsOffered(Ref<Button> button) { return button && button->Object().IsActiveInScene() && button->IsInteractable(); }
}  // namespace

Robot::Robot(GameRun& game, RobotHabits habits, std::shared_ptr<RobotDiary> diary)
    : _game(game),
      _habits(habits),
      _diary(std::move(diary)),
      _hand(game, habits.taps),
      _shopper(_hand),
      _traveller(_hand, *_diary) {
    if (!game.app.RunUntil([] { return IsInCafe() || IsScreenShowing<ScreenMap>(); })) {
        _trouble = "the game does not start";
        return;
    }
    _diary->BeginVisit();
    // Not left at 0, since a diary from earlier visits goes on counting: with 600 seconds in it,
    // the first check would find more than PATIENCE_SECONDS without progress.
    _lastProgress = _diary->Seconds();
}

bool Robot::Play(double seconds) {
    PlayUntil([] { return false; }, seconds);
    // The condition above is never true, so PlayUntil returns false even after a good run. Only
    // the trouble tells the two apart.
    return _trouble.empty();
}

bool Robot::PlayUntil(const std::function<bool()>& condition, double maxSeconds) {
    // What the caller has done since the last call is not the robot's time.
    const double before = _diary->Seconds();
    _diary->KeepTime();
    // Both sides move by the same amount: if the caller let 400 seconds pass, the robot's patience
    // is as long as before. The end below is also counted from after them.
    _lastProgress += _diary->Seconds() - before;

    for (const double end = _diary->Seconds() + maxSeconds; !condition();) {
        if (!_trouble.empty() || _diary->Seconds() >= end) return false;
        const long long frame = Clock::Frame();
        Step();
        // A step that touched nothing has run no frame. Without this wait the game's time would
        // stand still and the loop would never end.
        if (Clock::Frame() == frame) _game.app.RunFor(GLANCE_SECONDS);
        _diary->KeepTime();
        // The notes read the café's own controllers, so they have to wait until it is up.
        if (IsInCafe()) _diary->TakeNotes();
        CheckProgress();
    }
    return true;
}

void Robot::CheckProgress() {
    const Ref<CurrencyController> purse = CurrencyController::_pInstance();
    // Only spending counts as progress: from 100 to 60 does, from 60 to 90 does not. A robot that
    // earns but cannot buy is still found to be stuck.
    if (IsInCafe() && purse->_pMoney() < std::exchange(_lastMoney, purse->_pMoney())) _lastProgress = _diary->Seconds();
    if (_diary->Seconds() - _lastProgress < PATIENCE_SECONDS) return;
    _trouble = fmt::format("stuck in minute {:.0f} at {}, with: {}", _diary->Seconds() / 60, _game.Location(), _errand);
}

void Robot::TakeUp(const std::string& errand) {
    // An errand that takes several steps is printed once. It is stored even when nothing is
    // printed, because CheckProgress names it in the trouble.
    if (std::exchange(_errand, errand) == errand || !_habits.thinksAloud) return;
    const Ref<CurrencyController> purse = CurrencyController::_pInstance();
    const int seconds = static_cast<int>(_diary->Seconds());
    // With 125 seconds this prints 2:05. There may be no purse yet, hence the zeros.
    fmt::print("{}:{:02}  {:.0f} money, {:.0f} gold: {}\n", seconds / 60, seconds % 60, purse ? purse->_pMoney() : 0,
               purse ? purse->_pGold() : 0, errand);
}

// ---- what to do next

void Robot::Step() {
    // A running lesson always ends the step here, even if there was nothing to tap, so the robot
    // never shops or travels in the middle of one.
    if (_game.app.IsPaused() || FollowLesson()) return;
    if (IsInCafe()) {
        StepInCafe();
    } else if (IsScreenShowing<ScreenMap>() && !AnswerPopup()) {
        TakeUp("the globe");
        _traveller.StepOnMap();
    }
}

void Robot::StepInCafe() {
    _traveller.NoteStay();
    // The order is the priority, since || stops at the first that had something to do. Travel thus
    // comes before spending, and gold is looked at only when no money can be spent.
    if (AnswerPopup() || CollectRewards() || Travel() || TakeAdverts() || SpendMoney() || SpendGold()) return;
    // Happy guests count only while no panel is open.
    if (!_shopper.ClearView()) PassTime();
}

bool Robot::FollowLesson() {
    if (!LessonFollower::IsLessonRunning()) return false;
    TakeUp("the lesson " + EnumText(FtueController::_pActiveModule()->_pModuleType()));
    // Only when the lesson points nowhere are popups and open panels dealt with.
    if (TapAsAsked()) return true;
    // This lesson pauses with the panel open, and goes on in it. The others wait for it to be closed.
    const bool needsPanel = FtueController::IsModuleRunning(FtueModuleBase::EModuleType::UPGRADE_SEATING);
    if (!AnswerPopup() && !needsPanel && IsInCafe()) _shopper.ClearView();
    return true;
}

bool Robot::TapAsAsked() {
    const std::optional<Vec2> point = LessonFollower::NextTap();
    if (point) _hand.Tap(*point);
    return point.has_value();
}

bool Robot::Open(const std::string& errand, Ref<Button> button) {
    if (!IsOffered(button)) return false;
    TakeUp(errand);
    // If a panel had to be closed first, the press is left to a later step. True therefore means
    // that the turn is used, not that the button was pressed.
    if (!_shopper.ClearView()) _hand.Press(button);
    return true;
}

bool Robot::CollectRewards() {
    using namespace RobotWishes;
    // When a reward waits but its button is not offered yet, Open is false and the next kind gets
    // its chance.
    return (IsRoadRewardWaiting() && Open("the road", RoadButton())) ||
           (IsAnyGoalAchieved() && Open("goals", Hud()._pGoalsButton())) ||
           ((IsResearchDone() || CanStartResearch()) && Open("research", Hud()._pResearchButton()));
}

bool Robot::Travel() {
    const std::optional<GameDefines::ECafe> cafe = _traveller.CafeThatIsDue();
    // While the map button is not offered, the turn passes on, and the robot goes on buying where
    // it is.
    if (!cafe || !IsOffered(Hud()._pMapButton())) return false;
    TakeUp("the way to " + EnumText(*cafe));
    if (!_shopper.ClearView()) _traveller.SetOutFor(*cafe);
    return true;
}

// ---- adverts

bool Robot::WantsAdvert() const {
    return _habits.watchesAdverts && !FtueController::_pBlockAdsAndBoosts() && RobotWishes::IsAdvertReady();
}

bool Robot::IsUpgradeAdvertDue() const {
    return WantsAdvert() && _diary->Seconds() >= _diary->lastUpgradeAdvert + SECONDS_BETWEEN_UPGRADE_ADVERTS;
}

bool Robot::TakeAdverts() {
    if (!WantsAdvert()) return false;
    if (RobotWishes::IsCashBoostRunningOut() && Open("the cash boost", Hud()._pCashBoostButton())) return true;
    if (Open("an advert tab", AdvertTab()) || Open("the mascot", HudButton("Safe/Sky/Mascot"))) return true;
    if (GoalsController::_pIsWatchAdGoalClaimable() &&
        Open("the adverts' goal", HudButton("Safe/Column/Offers/Advert goal")))
        return true;
    return IsUpgradeAdvertDue() && TakeUpgradeAdvert();
}

bool Robot::TakeUpgradeAdvert() {
    // With no interior design to gain, the advert can go to research that is already running.
    if (!RobotWishes::WantsInteriorDesign())
        return RobotWishes::IsResearchRunning() && Open("research for an advert", Hud()._pResearchButton());
    TakeUp("interior design for an advert");
    _shopper.BuyInteriorDesign(/*isForAdvert=*/true);
    // Only an open modal starts the pause. If this step merely came closer, the advert stays due
    // and the next step goes on.
    if (_game.app.IsModalOpen()) _diary->lastUpgradeAdvert = _diary->Seconds();
    return true;
}

// ---- buying

bool Robot::SpendMoney() {
    const std::vector<Purchase> list = ShoppingList::Make();
    if (list.empty()) return false;
    const Purchase& purchase = RobotShopper::ChooseFrom(list);
    TakeUp(purchase.Describe());
    // NULL_ stands for a purchase in the café the robot is in. Any other value has to be travelled
    // to first, and the list is made anew there.
    if (purchase.cafe == GameDefines::ECafe::NULL_) {
        _shopper.Buy(purchase);
    } else if (!_shopper.ClearView()) {
        _traveller.SetOutFor(purchase.cafe);
    }
    return true;
}

bool Robot::SpendGold() {
    // Interior design comes first, and research gets the gold only when that cannot be bought.
    if (!RobotWishes::CanBuyInteriorDesign())
        return RobotWishes::WantsToPayForResearch() && Open("research for gold", Hud()._pResearchButton());
    TakeUp("interior design");
    _shopper.BuyInteriorDesign(/*isForAdvert=*/false);
    return true;
}

// ---- in between

void Robot::PassTime() {
    TakeUp("waiting");
    // Having nothing to do is not being stuck, so waiting starts the patience anew.
    _lastProgress = _diary->Seconds();
    // Set before the touches below, so the time they take comes off the round.
    const double end = Clock::UnscaledTime() + ROUND_SECONDS;
    // One after the other: the promoter and the cooks are too far apart to be in view together.
    if (RobotWishes::IsGoalOpen(Goal::EGoalType::ATTRACT)) {
        _shopper.Reach(AdGuy::_pInstance()->Object());
    } else if (RobotWishes::IsGoalOpen(Goal::EGoalType::SPEED_UP_COOKING)) {
        HurryCooks();
    }
    // Two seconds take 40 frames at this length.
    _game.app.RunUntil([end] { return Clock::UnscaledTime() >= end; }, ROUND_SECONDS, IDLE_FRAME_SECONDS);
}

/// One tap for each job, since only the first one counts: a ring that has been tapped is never this full again.
void Robot::HurryCooks() {
    // If a tap takes 25 percent, this is 0.75: a ring at 0.9 cannot have been tapped yet, while
    // one at 0.75 or less is passed over.
    const float leftAfterTap = 1 - GameController::_pGameData()->_pPopupTapPercentage() / 100.0f;
    Ref<Popup> untouched;
    for (const Ref<Popup>& ring : ScreenCafeRoot::_pInstance()->Object().GetAllBelow<Popup>()) {
        if (!ring || !ring->_pIsShowing() || ring->_pType() != Popup::EPopupType::COOKING) continue;
        if (ring->_pTimedEvent()->_pBoostedTimeNormalised() <= leftAfterTap) continue;
        // One ring for each round. A ring that cannot be pressed is remembered, and the view is
        // dragged towards it only if no other could be pressed.
        if (_hand.Press(ring->Object().GetBelow<Button>())) return;
        untouched = ring;
    }
    if (untouched) _hand.DragTowards(untouched->_pWorldPosition());
}
