#include <memory>
#include <string>
#include <vector>

#include "economy/buffs/CafeSpeedController.h"
#include "flow/TimedEventController.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "tests/economy/EconomyTest.h"
#include "tutorial/FtueController.h"

namespace {

using Type = FtueModuleBase::EModuleType;

/// Starts when the test lets it, and lasts for so many seconds: with none, it ends inside its start.
class TimedLesson final : public FtueModuleBase {
public:
    TimedLesson(Type type, float seconds) : _type(type), _seconds(seconds) {}

    EModuleType _pModuleType() const override { return _type; }
    void Initialise() override { _blockAutoAttract = _blockSpeedMeter = true; }
    bool CanStart() override { return isReady; }
    void OnStart() override { BeginSteps(Steps()); }
    void OnUpdate() override { ++updates; }
    void OnFinish() override {
        FtueModuleBase::OnFinish();
        ++finishes;
        FtueController::_pInstance()->OnModuleFinish();
    }

    bool isReady = true;
    int updates = 0;
    int finishes = 0;

private:
    Routine Steps() {
        if (_seconds > 0) co_await WaitSeconds(_seconds);
        OnFinish();
    }

    Type _type;
    float _seconds;
};

class FtueControllerTest : public EconomyTest {
protected:
    static FtueController& Tutorial() { return *FtueController::_pInstance(); }

    static std::shared_ptr<TimedLesson> AddLesson(Type type, float seconds = 1) {
        const auto lesson = std::make_shared<TimedLesson>(type, seconds);
        Tutorial().TryInitializeAndAddModule(lesson);
        return lesson;
    }

    void RecordEvents() {
        FtueController::_OnModuleStart->Add(Tutorial(), [this](FtueModuleBase& lesson) {
            events.push_back("start " + EnumText(lesson._pModuleType()));
        });
        FtueController::_OnModuleFinish->Add(Tutorial(), [this](FtueModuleBase& lesson) {
            EXPECT_TRUE(FtueController::_pIsFtueModuleActive());
            EXPECT_TRUE(FtueController::IsFtueModuleComplete(lesson._pModuleType()));
            events.push_back("finish " + EnumText(lesson._pModuleType()));
        });
    }

    std::vector<std::string> events;
};

TEST_F(FtueControllerTest, WithoutAControllerNothingIsBlockedOrOutstanding) {
    EXPECT_FALSE(FtueController::_pActiveModule());
    EXPECT_FALSE(FtueController::_pBlockManager());
    EXPECT_FALSE(FtueController::IsAnyRemainingModulesBlockAutoQueue());
    EXPECT_TRUE(FtueController::IsFtueModuleComplete(Type::GAME_LOOP));
    FtueController::QuitFtue();
}

TEST_F(FtueControllerTest, TheFirstLessonThatIsReadyRunsAloneAndIsSaved) {
    Enter();
    RecordEvents();
    const auto late = AddLesson(Type::MANAGER);
    const auto early = AddLesson(Type::GOALS);
    AddLesson(Type::RESEARCH);
    late->isReady = false;
    EXPECT_TRUE(FtueController::IsAnyRemainingModulesBlockAutoQueue());
    EXPECT_FALSE(FtueController::_pBlockAutoAttractCustomers());

    app->Frame(0.1);
    late->isReady = true;
    EXPECT_EQ(early->updates, 1);
    EXPECT_TRUE(FtueController::_pBlockAutoAttractCustomers());
    EXPECT_FALSE(FtueController::_pBlockAutoSeatCustomers());

    app->RunFor(4);
    EXPECT_EQ(events, (std::vector<std::string>{"start GOALS", "finish GOALS", "start MANAGER", "finish MANAGER",
                                                "start RESEARCH", "finish RESEARCH"}));
    EXPECT_EQ(Saved("COMPLETED_MODULES"), "GOALS~MANAGER~RESEARCH");
}

TEST_F(FtueControllerTest, CompletedAndSwitchedOffLessonsAreNotRegistered) {
    Restart(R"("FTUE": [{"Key": "FTUE_DM", "Value": "UPGRADE_BAR"}])");
    SaveManager::SaveField("COMPLETED_MODULES", "PURCHASE_TABLE~NOT_A_MODULE~GAME_LOOP");
    Enter();
    EXPECT_EQ(FtueController::_pCompletedModulesCount(), 2);
    EXPECT_TRUE(FtueController::IsFtueModuleComplete(Type::UPGRADE_BAR));
    EXPECT_FALSE(FtueController::IsFtueModuleComplete(Type::UPGRADE_KITCHEN));
    FtueController::QuitFtue();
    EXPECT_EQ(Saved("COMPLETED_MODULES"),
              "PURCHASE_TABLE~GAME_LOOP~UPGRADE_SEATING~UPGRADE_STAFF~UPGRADE_KITCHEN~UPGRADE_FOOD_STORE~HAPPINESS_1~"
              "HAPPINESS_2");
}

TEST_F(FtueControllerTest, ALessonThatEndsInsideItsStartIsNotAnnouncedAfterwards) {
    Enter();
    RecordEvents();
    AddLesson(Type::GOALS, 0);
    app->RunFor(0.2);
    EXPECT_EQ(events, std::vector<std::string>{"finish GOALS"});
}

TEST_F(FtueControllerTest, QuittingStopsTheStepsAndFreesTheButtons) {
    Enter();
    const auto lesson = AddLesson(Type::GOALS);
    const auto waiting = AddLesson(Type::RESEARCH);
    Button& button = SceneObject::Make("Button").Add<Button>();
    button.SetInteractable(false);
    app->RunFor(0.2);
    FtueController::QuitFtue();
    app->RunFor(2);
    EXPECT_TRUE(button.IsInteractable());
    EXPECT_EQ(lesson->finishes, 1);
    EXPECT_EQ(waiting->updates, 0);
    EXPECT_TRUE(FtueController::IsFtueModuleComplete(Type::RESEARCH));
}

TEST_F(FtueControllerTest, ALessonThatIsLeftHalfWayIsNotCompleted) {
    Enter();
    const auto lesson = AddLesson(Type::GOALS);
    app->RunFor(0.2);
    Enter();
    app->RunFor(2);
    EXPECT_EQ(lesson->finishes, 0);
    EXPECT_FALSE(SaveManager::HasKey("COMPLETED_MODULES"));
}

TEST_F(FtueControllerTest, APauseHoldsTheLessonsForTenSeconds) {
    Enter();
    AddLesson(Type::GOALS);
    FtueController::Pause();
    app->RunFor(9.8);
    EXPECT_FALSE(FtueController::_pIsFtueModuleActive());
    app->RunFor(0.4);
    EXPECT_TRUE(FtueController::IsModuleRunning(Type::GOALS));
}

TEST_F(FtueControllerTest, ASecondDelayKeepsTheFirstCountdown) {
    Enter();
    Tutorial().AddDelayedToFtueModule(Type::LAPLAND, 120);
    Tutorial().AddDelayedToFtueModule(Type::LAPLAND, 5);
    float seconds = 0;
    TimedEventController::TryGetEventTime("DMLAPLAND", seconds);
    EXPECT_EQ(seconds, 120);
}

TEST_F(FtueControllerTest, RushHourEndsAlsoWhileALessonBlocksTheGauge) {
    Enter();
    AddLesson(Type::GOALS, 5);
    TimedEventController::AddEventTimer("VARI_REREDARMOD_RUSH_HOUR", 1);
    app->RunFor(2);
    EXPECT_EQ(CafeSpeedController::_pInstance()->_pCafeSpeedLevel(), 0);
}

}  // namespace
