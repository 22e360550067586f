#include "tests/robot/Robot.h"

#include <gtest/gtest.h>

#include "cafe/CafeController.h"
#include "tests/support/GameRun.h"

TEST(RobotTest, ANewPlayerGrowsTheCafeByTouchesAlone) {
    TestDevice device;
    device.isNewPlayer = true;
    GameRun game(device);
    Robot robot(game);

    ASSERT_TRUE(robot.Play(12)) << robot.Trouble();

    EXPECT_GE(CafeController::NumOfTablesPurchased(), 4) << robot.Report();
}
