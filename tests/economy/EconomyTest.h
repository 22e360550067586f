#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "cafe/CafeController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/CafeMenuItem.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/io/Files.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "tests/support/TestDevice.h"

/// The economy and the tutorial's controller on the shipped balance, with no café around them to earn anything.
/// An error line fails the test, unless the test has looked at it and cleared the log.
class EconomyTest : public testing::Test {
protected:
    using ECafe = GameDefines::ECafe;
    using EInventoryItem = GameDefines::EInventoryItem;

    EconomyTest() { Restart(); }
    ~EconomyTest() override {
        app.reset();
        for (const Log::Line& line : log.Lines())
            EXPECT_LT(line.level, Log::Level::ERROR) << line.text << " " << line.about;
    }

    /// Quits and starts again, in no café yet, with these sections as the configuration.
    void Restart(const std::string& sections = {}) {
        app.reset();
        Files::Write(device.folder / "data/texts/economy-config.json",
                     R"({"APIVersion": 1)" + (sections.empty() ? "" : ", " + sections) + "}");
        app = std::make_unique<App>();
        DateTime::UseClock([this] { return device.now; });
        Resources::AddFolder("tests/scenes/economy");
        Resources::AddFolder(device.folder / "data");
        Scenes::Load("economy-services");
        app->RunFor(START_UP_SECONDS);
    }

    /// Replaces the scene, without the event of a proper exit.
    void Enter(ECafe cafe = ECafe::VARI_REREDAR) {
        GameController::_pInstance()->LoadActiveCafeData(cafe);
        Scenes::Load("economy-cafe");
        app->RunFor(START_UP_SECONDS);
        CafeController::_OnEnterCafe->Raise(cafe);
    }

    void Leave() {
        CafeController::_OnExitCafe->Raise(GameController::_pCurrentCafe());
        OnApplicationPauseManager::SaveNow();
    }

    /// All that the guests of a café will order one day.
    static const std::vector<Ref<CafeMenuItem>>& Menu(ECafe cafe = ECafe::VARI_REREDAR) {
        return CafeData::LoadCafeData(cafe)->_pMenuData();
    }

    static std::string Saved(const std::string& key) { return SaveManager::LoadField<std::string>(key); }

    static constexpr double START_UP_SECONDS = 0.5;

    TestDevice device;
    LogCapture log;
    std::unique_ptr<App> app;
};
