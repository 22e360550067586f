/*
 * Puts a new player's café on the screen for the HUD tests and lets them start lessons by hand. A
 * lesson from AddLesson is known to the controller but refuses to start until Begin allows it and
 * runs the app until it is under way. From then on the test steers it through the shared pointer
 * and ends it through the controller.
 */
#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>

#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenLayerMainHUD.h"
#include "screens/hud/ScreenLayerTopMain.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/GameRun.h"
#include "tutorial/FtueController.h"

/// A lesson that starts at once and runs until it is told to end.
class HeldLesson final : public FtueModuleBase {
public:
    HeldLesson(EModuleType type, bool hidesCounter) : _type(type) { _hideBottomPanel = hidesCounter; }
    EModuleType _pModuleType() const override { return _type; }
    bool CanStart() override { return _mayStart; }
    void ShowCounter() { _hideBottomPanel = false; }

    // Begin sets this; until then CanStart keeps the lesson waiting.
    bool _mayStart = false;

private:
    EModuleType _type;
};

/// A new player's café with the splash gone and the lessons skipped.
class HudFixture : public testing::Test {
protected:
    using Lesson = FtueModuleBase::EModuleType;

    static inline const std::string TOP = "ScreenLayerTopMain/Safe/Column/", HUD = "ScreenLayerMainHUD/Safe/";

    HudFixture() {
        game.GoToCafe();
        CafeSetUp::SkipLessons();
        app.RunFor(1);
    }

    // Valid only once the café has been entered, which the constructor sees to, as the instance is
    // dereferenced unchecked.
    static ScreenLayerMainHUD& Hud() { return *ScreenLayerMainHUD::_pInstance(); }
    static ScreenLayerTopMain& TopBar() { return *ScreenLayerTopMain::_pInstance(); }
    static bool IsSeen(const std::string& path) { return GameRun::Find(path).Object().IsActiveInScene(); }

    /// It is still to come.
    std::shared_ptr<HeldLesson> AddLesson(Lesson type, bool hidesCounter = false) {
        const auto lesson = std::make_shared<HeldLesson>(type, hidesCounter);
        FtueController::_pInstance()->TryInitializeAndAddModule(lesson);
        app.RunFor(0.1);
        return lesson;
    }
    void Begin(HeldLesson& lesson) {
        lesson._mayStart = true;
        // A failed ASSERT leaves only this function, not the test that called it.
        ASSERT_TRUE(app.RunUntil([&] { return FtueController::IsModuleRunning(lesson._pModuleType()); }, 15));
        app.RunFor(0.1);
    }

    // The order counts: the game is built from the device, and app refers to a member of the game.
    TestDevice device;
    GameRun game{device};
    App& app = game.app;
};
