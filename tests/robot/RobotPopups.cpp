/*
 * Deals with the screen that lies over the café. AnswerPopup picks an answer by the screen's name,
 * and RobotWishes says what is worth having. True means that a popup has the robot's attention,
 * even if no button could be touched; the next call then looks at the screen afresh, so an answer
 * may take several calls.
 */
#include <string>

#include "core/singletons/Facades.h"
#include "platform/ui/Button.h"
#include "tests/robot/Robot.h"
#include "tests/robot/RobotWishes.h"
#include "tests/support/GameRun.h"
#include "tests/support/LessonFollower.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenFacade.h"
#include "ui/widgets/AdButton.h"

namespace {
/// The road takes this long to come in and to scroll to its reward by itself.
constexpr double ROAD_ARRIVAL_SECONDS = 2;

// Several things on the road may have a "Collect" button, so its parent's name decides as well.
// The result is null when there is no free one.
Ref<Button> FreeRewardOn(SceneObject& road) {
    for (const Ref<Button>& button : road.GetAllBelow<Button>()) {
        if (button->Name() == "Collect" && button->Object().Parent()->Name() == "Free") return button;
    }
    return {};
}
}  // namespace

bool Robot::AnswerPopup() {
    const ScreenFacade& screens = *Facades<ScreenFacade>::Instance();
    if (!screens._pMoreThanOneFlowActive() || !screens._pCurrentScreen()) return false;
    SceneObject& popup = screens._pCurrentScreen()->Object();
    const std::string name = popup.Name();
    // An area's panel is where things are bought, so it is not treated as a popup to be answered.
    if (name == "ScreenOverlayAreas") return false;
    // Under a popup that is on its way in or out, or under the pointing hand, there is nothing to answer.
    if (name == "ScreenOverlayFtue" || name == "ScreenCafeRoot" || name == "ScreenMap") return true;
    if (!LessonFollower::IsLessonRunning()) TakeUp(name);

    if (name == "ScreenOverlayManager") {
        TapAsAsked();
    } else if (name == "ScreenOverlayResearch") {
        AnswerResearch(popup);
    } else if (name == "ScreenOverlayHappinessRewardRoad") {
        AnswerRoad(popup);
    } else if (name == "ScreenOverlayNewMenuItem") {
        AnswerNewItem(popup);
    } else if (name == "ScreenOverlayPremiumShop") {
        _game.PressBack();
    } else if (name == "ScreenOverlayBoost") {
        AnswerAdvertOffer(popup, RobotWishes::IsCashBoostRunningOut());
    } else if (name == "ScreenOverlayOfflineEarnings") {
        AnswerAdvertOffer(popup, RobotWishes::IsAbsenceWorthDoubling());
    } else if (name.starts_with("ScreenOverlayAdPlacement")) {
        AnswerAdvertOffer(popup, true);
    } else {
        Dismiss(popup);
    }
    return true;
}

void Robot::AnswerResearch(SceneObject& popup) {
    using namespace RobotWishes;
    // The order matters: finished research is collected before anything else is considered, and an
    // advert is watched only if no interior design wants it, since both share one waiting time.
    // Paying or closing is what remains.
    if (IsResearchDone()) {
        _hand.PressAny(popup, {"Collect"});
    } else if (CanStartResearch()) {
        _hand.PressAny(popup, {"Start"});
    } else if (IsUpgradeAdvertDue() && IsResearchRunning() && !WantsInteriorDesign()) {
        // The time is noted only if the press landed. After a miss the advert is still due, and
        // the next call tries again.
        if (_hand.PressAny(popup, {"Watch"})) _diary->lastUpgradeAdvert = _diary->Seconds();
    } else {
        _hand.PressAny(popup, {WantsToPayForResearch() ? "Pay" : "Close"});
    }
}

void Robot::AnswerRoad(SceneObject& popup) {
    if (!RobotWishes::IsRoadRewardWaiting()) {
        _hand.PressAny(popup, {"Close"});
        return;
    }
    // The road may close while the game runs for the next two seconds. The Ref can be tested
    // afterwards, which the plain reference could not.
    const Ref<SceneObject> road(&popup);
    _game.app.RunFor(ROAD_ARRIVAL_SECONDS);
    const Ref<Button> reward = road ? FreeRewardOn(*road) : nullptr;
    // A reward that cannot be pressed is out of view or covered, so one stroke brings it nearer,
    // and a later call presses it.
    if (!reward || _hand.Press(reward)) return;
    TakeUp("scrolling the road");
    _hand.ScrollTowards(reward->Object());
}

/// The card lies face down until it is tapped.
void Robot::AnswerNewItem(SceneObject& popup) { _hand.PressAny(popup, {"Collect", "Turn"}); }

void Robot::AnswerAdvertOffer(SceneObject& popup, bool isWanted) {
    const Ref<AdButton> watch = popup.GetBelow<AdButton>();
    // Without an advert button the offer is dismissed like any other popup, even if it was wanted.
    if (isWanted && WantsAdvert() && watch) {
        _hand.Press(watch->_pButton());
    } else {
        Dismiss(popup);
    }
}

/// Takes what is given, and declines what is asked.
void Robot::Dismiss(SceneObject& popup) { _hand.PressAny(popup, {"Collect", "Claim", "Confirm", "Close", "No", "OK"}); }
