#pragma once

#include <functional>
#include <memory>
#include <string>

#include "platform/object/Ref.h"
#include "tests/robot/RobotDiary.h"
#include "tests/robot/RobotHand.h"
#include "tests/robot/RobotShopper.h"
#include "tests/robot/RobotTraveller.h"

class Button;
class GameRun;
class SceneObject;

struct RobotHabits {
    /// It keeps the cash boost running and takes what tabs and mascot offer. Otherwise it never asks for an advert.
    bool watchesAdverts = false;
    /// It prints each errand as it takes it up.
    bool thinksAloud = false;
    RobotHand::Manner taps = RobotHand::Manner::HUMAN;
};

/// Plays one run of the game as the balance expects a person to. It reads the game's state to decide, but changes it
/// by touches alone.
///
///     Robot robot(game);
///     ASSERT_TRUE(robot.Play(60)) << robot.Trouble();
///
/// It looks at the screen afresh before every touch, so a test may do anything to the game between two calls.
class Robot {
public:
    /// Waits for the game to start. For a later visit of the same player, give it the diary of the last one.
    explicit Robot(GameRun& game, RobotHabits habits = {},
                   std::shared_ptr<RobotDiary> diary = std::make_shared<RobotDiary>());

    /// For so many seconds, and to the end of the touch. False when it is stuck: Trouble says where.
    bool Play(double seconds);
    /// False also when the time runs out first.
    bool PlayUntil(const std::function<bool()>& condition, double maxSeconds);

    const std::string& Trouble() const { return _trouble; }
    const RobotDiary& Diary() const { return *_diary; }

private:
    // ---- deciding (Robot.cpp). A step that answers false has nothing to do, and leaves the turn to the next.

    void Step();
    void StepInCafe();
    bool FollowLesson();
    /// Where a lesson's hand or the manager asks for it.
    bool TapAsAsked();
    bool CollectRewards();
    bool TakeAdverts();
    bool TakeUpgradeAdvert();
    bool SpendGold();
    bool SpendMoney();
    bool Travel();
    void PassTime();
    void HurryCooks();

    /// Presses a button of the café's screen, first closing the panel that hides it.
    bool Open(const std::string& errand, Ref<Button> button);
    bool WantsAdvert() const;
    bool IsUpgradeAdvertDue() const;
    void TakeUp(const std::string& errand);
    void CheckProgress();

    // ---- answering popups (RobotPopups.cpp)

    /// False when there is none, or only the panel of an area.
    bool AnswerPopup();
    void AnswerResearch(SceneObject& popup);
    void AnswerRoad(SceneObject& popup);
    void AnswerNewItem(SceneObject& popup);
    void AnswerAdvertOffer(SceneObject& popup, bool isWanted);
    void Dismiss(SceneObject& popup);

    GameRun& _game;
    const RobotHabits _habits;
    const std::shared_ptr<RobotDiary> _diary;
    RobotHand _hand;
    RobotShopper _shopper;
    RobotTraveller _traveller;

    std::string _errand, _trouble;
    /// When it last had nothing to do, or bought something.
    double _lastProgress = 0;
    double _lastMoney = 0;
};
