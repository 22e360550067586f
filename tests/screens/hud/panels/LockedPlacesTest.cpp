/*
 * Plays the places of the café that are not open yet: table zones, which are sold from a card in
 * the café view, and buildings, which show a window about what they will become. The zone cases
 * tap the ground, wait for the card, tap its buttons and then look at the lock or the balances.
 * Several of them change the state while the card is open, to show that nothing is paid twice or
 * for nothing.
 */
#include <utility>

#include "PanelTest.h"
#include "cafe/tables/TableZone.h"
#include "tests/screens/hud/HudFixture.h"
#include "ui/localisation/LocalisationFacade.h"

namespace {

class LockedPlacesTest : public PanelTest {
protected:
    static inline const std::string OFFER = "ScreenCafeRoot/Zone offer/Card/";

    static bool IsZoneOpen(std::string_view side) { return Find("Zones").Find(side)->Get<TableZone>()->_pIsUnlocked(); }
    void TapZone(std::string_view side) {
        TapInCafe(Find("Zones").Find(side)->Find("Tap area")->Position());
        game->app.RunFor(0.5);
    }
};

TEST_F(LockedPlacesTest, AZoneIsSoldOnceForMoneyOrForGold) {
    // One less than the price of 3400, so the first tap on Money must leave the zone closed.
    SetMoney(3399);
    AddGold(500);
    const double gold = Gold();
    TapZone("Left");
    game->Tap(OFFER + "Money");
    EXPECT_FALSE(IsZoneOpen("Left"));
    SetMoney(3400);
    RunFrames(1);
    // Both buttons are touched in the same frame, and only the money may be taken. The later tap
    // on Gold comes when the zone is already sold and must cost nothing.
    TapTogether({OFFER + "Money", OFFER + "Gold"});
    TapTogether({OFFER + "Gold"});
    EXPECT_TRUE(IsZoneOpen("Left"));
    EXPECT_EQ(Money(), 0);
    EXPECT_EQ(Gold(), gold);

    TapZone("Right");
    // Going back closes the card without a sale, and the zone can be offered again afterwards.
    game->PressBack();
    EXPECT_FALSE(IsSeen(OFFER + "Gold"));
    TapZone("Right");
    game->Tap(OFFER + "Gold");
    EXPECT_TRUE(IsZoneOpen("Right"));
    EXPECT_EQ(Gold(), gold - 120);
}

TEST_F(LockedPlacesTest, AZoneThatCameWithABundleIsNoLongerOnOffer) {
    SetMoney(5000);
    TapZone("Left");
    // The zone is opened while its card is still up, so the tap on Money comes too late and the
    // 5000 must stay.
    Cafe().UnlockTableZoneFromBundle();
    TapTogether({OFFER + "Money"});
    EXPECT_EQ(Money(), 5000);
}

TEST_F(LockedPlacesTest, TheOfferOfAZoneFollowsTheLanguageAndMakesRoomForTheTrayOfOffers) {
    const std::string standing = "ScreenLayerMainHUD/Safe/Column/Offers/Standing/";
    TapZone("Left");
    LocalisationFacade::Instance()->ForceLanguage("DE");
    EXPECT_EQ(GameRun::TextAt(OFFER + "Money/Content/Tag/Amount"), "3.400");

    game->Tap(standing + "Open");
    EXPECT_TRUE(IsSeen(standing + "Tray"));
    EXPECT_FALSE(IsSeen(OFFER + "Gold"));
}

TEST_F(LockedPlacesTest, EachBuildingTellsWhatItWillBe) {
    const std::string board = "ScreenOverlayLockedArea/Window/Board/";
    const std::pair<std::string, std::string> buildings[] = {
        {"Party room", "Party"}, {"Take-away", "Take-away"}, {"Drive-through", "Drive-through"}};
    for (const auto& [name, picture] : buildings) {
        Area(name).OnPressed();
        game->app.RunFor(1.2);
        EXPECT_EQ(GameRun::TextAt(board + "Title"), name);
        // Compares each picture with the expected one, so exactly one may be seen: for "Party
        // room" that is "Party", and the other two are hidden.
        for (const auto& other : buildings) EXPECT_EQ(IsSeen(board + "Disc/" + other.second), other.second == picture);
        game->Tap(board + "OK");
        EXPECT_EQ(game->Location(), "ScreenCafeRoot");
        EXPECT_TRUE(CameraController::_pCanPanAndZoom());
    }

    Area("Party room").OnPressed();
    // The lesson is added before any time has passed since the press, so the window must give way
    // to it.
    const auto lesson = std::make_shared<HeldLesson>(FtueModuleBase::EModuleType::RESEARCH, false);
    lesson->_mayStart = true;
    FtueController::_pInstance()->TryInitializeAndAddModule(lesson);
    game->app.RunFor(1.2);
    EXPECT_TRUE(FtueController::_pIsFtueModuleActive());
    EXPECT_EQ(game->Location(), "ScreenCafeRoot") << "a lesson is not covered";
}

}  // namespace
