/*
 * Gives the kitchen and store room tests a running café in which they place orders by hand and
 * measure game time. Start builds the game on the device and clears out the waiters, and it can be
 * called again in the middle of a test to see what a new run restores. PlaceOrder feeds a station
 * directly, while WaitForPopup and SecondsUntil run frames until something happens.
 */
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "cafe/CafeController.h"
#include "cafe/bubbles/Popup.h"
#include "cafe/jobs/Order.h"
#include "cafe/kitchen/Bar.h"
#include "cafe/kitchen/Kitchen.h"
#include "cafe/kitchen/StoreRoomController.h"
#include "cafe/people/Waiter.h"
#include "core/pools/ObjectPoolProject.h"
#include "gamedata/CafeMenuItem.h"
#include "platform/frame/Clock.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "tests/support/GameRun.h"
#include "tutorial/FtueController.h"

/// A new player's café, without lessons, tables or waiters: the test brings the orders and the money bags itself.
class BackOfHouseTest : public testing::Test {
protected:
    using EAreaUpgradeType = GameDefines::EAreaUpgradeType;

    void SetUp() override { Start(); }

    /// Quits first when the game runs.
    void Start() {
        // The old run ends before the next begins on the same device, so the next one finds what
        // the old one saved there.
        game.reset();
        game.emplace(device);
        game->GoToCafe();
        FtueController::QuitFtue();
        for (const Ref<Waiter>& waiter : ObjectRegistry::FindAll<Waiter>()) SceneObject::Destroy(waiter->Object());
        game->app.RunFor(0.1);
    }

    // Looked up on each call, so it still fits after Start has replaced the game.
    static Kitchen& TheKitchen() { return *Kitchen::_pInstance(); }
    static StoreRoomController& Store() { return *StoreRoomController::_pInstance(); }
    static int Lent(ePooledObjects pool) { return ObjectPoolProject::GetActiveObjectCount(pool); }

    static std::shared_ptr<Order> PlaceOrder(std::size_t guests, const char* item = "BURGER") {
        const auto order =
            std::make_shared<Order>(nullptr, std::vector<Ref<Customer>>(guests), Resources::Asset<CafeMenuItem>(item));
        order->Station()->AddOrder(order);
        return order;
    }

    Ref<Popup> WaitForPopup() {
        Ref<Popup> popup;
        // Searches again on each check, since the popup may not exist yet when the wait begins.
        EXPECT_TRUE(
            game->app.RunUntil([&] { return (popup = ObjectRegistry::Find<Popup>()) && popup->_pIsShowing(); }));
        return popup;
    }

    /// Game seconds until it holds.
    double SecondsUntil(const std::function<bool()>& condition) {
        const double start = Clock::Time();
        // Gives up after 120 seconds. The test then fails but goes on, and the time returned is
        // just how long it waited.
        EXPECT_TRUE(game->app.RunUntil(condition, 120));
        return Clock::Time() - start;
    }

    // Declared before the game so that it is destroyed after it; the game is built on this device.
    TestDevice device;
    std::optional<GameRun> game;
};
