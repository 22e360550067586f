#include <gtest/gtest.h>

#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "tests/support/OpenCafeTest.h"
#include "tutorial/FtueController.h"
#include "tutorial/FtueData.h"

namespace {

using FtueDataTest = OpenCafeTest;

TEST_F(FtueDataTest, TheLayoutAndTheCameraChooseTheRecord) {
    const struct {
        bool isLarge, isAngled, isOrthographic;
        const char* record;
    } cases[] = {{false, true, true, "_smallBar"},
                 {true, false, false, "_largeBar"},
                 {true, true, true, "_largeBarPerspective"},
                 {true, false, true, "_largeBarOrthographic"}};
    GameData& switches = *GameController::_pGameData();
    FtueData& data = *FtueController::_pFtueData();
    float mark = 100;
    for (const auto& one : cases) {
        Field<bool>(switches, "_useLargeCafe") = one.isLarge;
        Field<bool>(switches, "_useAngledPerspectiveLargeCafe") = one.isAngled;
        Field<bool>(switches, "_useOrthographicCamera") = one.isOrthographic;
        Field<FtueData::CameraData>(data, one.record)._cameraFov = ++mark;
        EXPECT_EQ(data.GetBarCameraData()._cameraFov, mark) << one.record;
    }
}

}  // namespace
