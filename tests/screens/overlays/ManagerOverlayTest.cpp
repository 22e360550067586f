/*
 * Checks when the manager's words can be dismissed, by which taps, and who hears of it. The
 * fixture subscribes a counter to the close event and then shows a text, so every test starts with
 * the overlay up and its minimum wait running.
 */
#include <memory>

#include "screens/overlays/cafe/ScreenOverlayManager.h"
#include "tests/screens/overlays/OverlayTest.h"
#include "tutorial/ScreenOverlayFtue.h"

namespace {

class ManagerOverlayTest : public OverlayTest {
protected:
    ManagerOverlayTest() : OverlayTest("ScreenOverlayManager/Safe/Stand") {
        ScreenOverlayManager::_OnCloseScreen->Add<&Lesson::OnDismissed>(*lesson);
        manager->SetManagerTextAndShowScreen("Hello");
    }

    struct Lesson : std::enable_shared_from_this<Lesson> {
        void OnDismissed() { ++dismissals; }
        int dismissals = 0;
    };

    // Both members are initialised before the constructor's body, which needs them to subscribe
    // and to show the text.
    const std::shared_ptr<Lesson> lesson = std::make_shared<Lesson>();
    const Ref<ScreenOverlayManager> manager = ScreenOverlayManager::_pInstance();
};

TEST_F(ManagerOverlayTest, IsDismissedOnceAndNotTooSoon) {
    Wait(0.7);
    EXPECT_FALSE(IsSeen("Panel/Hint"));
    Tap("Panel");
    // The hint has to be there after 0.7 + 0.3 s from the first text, although the new line is
    // only 0.3 s old.
    manager->SetManagerTextAndShowScreen("A new line does not start the wait again");
    Wait(0.3);
    EXPECT_EQ(lesson->dismissals, 0);
    EXPECT_TRUE(IsSeen("Panel/Hint"));

    TapTwice("Panel");
    EXPECT_EQ(lesson->dismissals, 1);
    EXPECT_FALSE(manager->_pIsShowing());
}

TEST_F(ManagerOverlayTest, ATapAnywhereDismissesItUnlessALessonPointsAtSomething) {
    Wait(2);
    TryShowOverlay<ScreenOverlayFtue>();
    ScreenOverlayFtue::_pInstance()->ShowFtueHandAtUiPosition(Vec3(0), true);
    Wait(0.1);
    game->TapAt({100, 600});
    EXPECT_EQ(lesson->dismissals, 0);
    ScreenOverlayFtue::_pInstance()->EndFlowWithFade();
    Wait(1);
    // The same point that did nothing under the hand now dismisses it.
    game->TapAt({100, 600});
    EXPECT_EQ(lesson->dismissals, 1);
}

TEST_F(ManagerOverlayTest, ALessonClosesItUnheardAndCanCallItBack) {
    Wait(1);
    manager->CloseScreen();
    Wait(0.1);
    // Comes 0.1 s after the close, and the earlier close must not take the new text away.
    manager->SetManagerTextAndShowScreen("One more thing");
    Wait(1);
    EXPECT_TRUE(IsSeen("Panel"));
    EXPECT_EQ(Text("Panel/Line"), "One more thing");

    manager->CloseScreen();
    Wait(1);
    EXPECT_FALSE(manager->_pIsShowing());
    EXPECT_EQ(lesson->dismissals, 0);
}

}  // namespace
