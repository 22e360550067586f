#pragma once

#include <gtest/gtest.h>

#include "cafe/areas/AdGuy.h"
#include "cafe/areas/FrontOfHouse.h"
#include "cafe/people/Customer.h"
#include "cafe/tables/Tile.h"
#include "platform/object/ObjectRegistry.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/OpenCafeTest.h"

/// For tests that follow guests through the open café.
class GuestsInCafeTest : public OpenCafeTest {
protected:
    using EState = Character::EState;

    GuestsInCafeTest() { game->GoToCafe(); }

    static std::vector<Ref<Customer>> Guests(EState state) {
        std::vector<Ref<Customer>> guests = ObjectRegistry::FindAll<Customer>();
        std::erase_if(guests, [state](const Ref<Customer>& guest) { return guest->_pState() != state; });
        return guests;
    }

    /// A new table with a guest on the way to each of its seats. Nobody is seated after them.
    Ref<Tile> SeatTable(int seats) {
        EXPECT_TRUE(app.RunUntil([] { return !AdGuy::_pInstance()->_pIsAnySpaceInQueue(); }));
        const Ref<Tile> table = CafeSetUp::BuyTable(seats);
        EXPECT_TRUE(app.RunUntil([&] { return table->NumOfSeatedCustomers() == seats; }));
        FrontOfHouse::_pInstance()->SetEnabled(false);
        return table;
    }

    bool RunUntil(const Ref<Customer>& guest, EState state) {
        return app.RunUntil([&] { return guest->_pState() == state; }, 180);
    }

    /// Of the first run.
    App& app = game->app;
};
