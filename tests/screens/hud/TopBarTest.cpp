/*
 * Drives the bar at the top of the screen through its own calls and through taps, then reads back
 * texts, balances, sorting places and the number of pooled objects in flight. Icons need simulated
 * time to arrive, so the cases advance the clock with app.RunFor and look both before and after a
 * landing. Starting balances are read, not assumed, and a case adds the difference to the amount
 * it wants. Where game flow is needed, such as leaving the café, the case raises the static event
 * itself.
 */
#include <gmock/gmock.h>

#include "cafe/CafeController.h"
#include "cafe/tables/Tile.h"
#include "core/pools/ObjectPoolProject.h"
#include "economy/currency/CurrencyController.h"
#include "economy/happiness/HappinessController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "gamedata/GlobalDefines.h"
#include "persistence/SaveManager.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/SortingLayers.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/HappinessBar.h"
#include "screens/hud/PaymentUI.h"
#include "screens/overlays/settings/ScreenOverlayLocalNotifications.h"
#include "screens/overlays/settings/ScreenOverlaySettings.h"
#include "tests/screens/hud/HudFixture.h"
#include "ui/localisation/LocalisationFacade.h"

namespace {
using TopBarTest = HudFixture;
using testing::HasSubstr;

CurrencyController& Currency() { return *CurrencyController::_pInstance(); }
// Counts the objects of a pool that are in use, so zero means that each one has been given back.
int Flying(ePooledObjects pool) { return ObjectPoolProject::GetActiveObjectCount(pool); }

TEST_F(TopBarTest, RewardsFlyToTheirCountersAndAreCreditedAsTheyLand) {
    // Both balances are taken before anything is added, so that adding 18'400 - money ends on
    // exactly 18,400 whatever the café started with.
    const double money = Currency()._pMoney(), gold = Currency()._pGold();
    Currency().AddMoneyFromUiPositionWithExplosionPfx(18'400 - money, TopBar().Position(), {});
    Currency().AddGoldFromUiPositionWithExplosionPfx(126 - gold, TopBar().Position(), {});
    app.RunFor(1.2);
    // After 1.2 seconds coins are still on their way and the balance is unchanged. Crediting at
    // the start of the flight would fail here.
    EXPECT_EQ(Currency()._pMoney(), money);
    EXPECT_GT(Flying(ePooledObjects::COIN), 0);

    // One more second, 2.2 in all, is enough for both rewards to land. The counters then show the
    // full sums, and neither pool has an object left in use.
    app.RunFor(1);
    EXPECT_EQ(GameRun::TextAt(TOP + "Money/Amount"), "18,400");
    EXPECT_EQ(GameRun::TextAt(TOP + "Gold/Amount"), "126");
    EXPECT_EQ(Flying(ePooledObjects::PAYMENT) + Flying(ePooledObjects::COIN), 0);
}

TEST_F(TopBarTest, AmountsFollowTheLanguageAtOnce) {
    Currency().AddMoney(18'400 - Currency()._pMoney(), {});
    // No frame runs between the change of language and the reading, so the change itself has to
    // rewrite the text. German groups thousands with a dot.
    LocalisationFacade::Instance()->ForceLanguage("DE");
    EXPECT_EQ(GameRun::TextAt(TOP + "Money/Amount"), "18.400");
}

TEST_F(TopBarTest, AnIconArrivesOnItsCounterUnlessTheCafeIsLeft) {
    int arrivals = 0;
    // Runs at the moment of arrival, while the icon is still active, which is why exactly one can
    // be found and measured against the counter. The ASSERT leaves only this lambda, so the count
    // is raised before it.
    const Callback<> onReached(TopBar(), [&] {
        ++arrivals;
        const auto icons = ObjectRegistry::FindAll<PaymentUI>();
        ASSERT_EQ(icons.size(), 1u);
        EXPECT_LT(glm::distance(icons[0]->Position(), GameRun::Find(TOP + "Gold/Icon").Position()), 0.01f);
    });
    ASSERT_TRUE(TopBar().DoCoinExplosionFx(TopBar().Position(), onReached));
    app.RunFor(2);
    EXPECT_EQ(arrivals, 1);

    // Two flights are under way for half a second when the café is left. Their objects must be
    // back in the pools as soon as the event has been raised, and the callback they share must
    // stay silent for the three seconds after it, so arrivals remains 1.
    TopBar().DoCoinExplosionFx(TopBar().Position(), onReached);
    TopBar().MovePaymentUIFromUIPosition(480, TopBar().Position(), onReached);
    app.RunFor(0.5);
    CafeController::_OnExitCafe->Raise(GameController::_pCurrentCafe());
    EXPECT_EQ(Flying(ePooledObjects::PAYMENT) + Flying(ePooledObjects::COIN), 0);
    app.RunFor(3);
    EXPECT_EQ(arrivals, 1);
}

TEST_F(TopBarTest, AmountsAndFacesFromTheCafePassUnderTheHudAndPages) {
    // A pair compares its first member first, so the sorting layer decides and the order within
    // the layer only breaks a tie.
    const auto place = [](const Canvas& canvas) {
        return std::pair(SortingLayers::PlaceOf(canvas.SortingLayer()), canvas.SortingOrder());
    };
    const auto placeOf = [&](std::string_view path) { return place(*GameRun::Find(path).Get<Canvas>()); };
    const Vec3 guest = GameRun::Find(HUD + "Places/Goals").Position();
    bool hasLanded = false;
    ASSERT_TRUE(TopBar().DoHappyExplosionFx(guest, Callback<>(TopBar(), [&] { hasLanded = true; })));
    // The face has to be fetched before the money is sent off below, while it is the only
    // PaymentUI in flight.
    const Ref<Canvas> face = ObjectRegistry::Find<PaymentUI>()->Get<Canvas>();
    TopBar().MovePaymentUIFromUIPosition(480, guest);
    Ref<Canvas> amount;
    for (const Ref<PaymentUI>& flying : ObjectRegistry::FindAll<PaymentUI>()) {
        // Money is told from the face by its flag, and it is the canvas of its label that is
        // compared.
        if (flying->_pIsMoney()) amount = flying->Object().Find("Label")->Get<Canvas>();
    }
    // These four checks form one chain from back to front: face, amount, main HUD, the card of a
    // zone offer, top bar.
    EXPECT_LT(place(*face), place(*amount));
    EXPECT_LT(place(*amount), placeOf("ScreenLayerMainHUD"));
    EXPECT_LT(placeOf("ScreenLayerMainHUD"), placeOf("ScreenCafeRoot/Zone offer/Card"));
    EXPECT_LT(placeOf("ScreenCafeRoot/Zone offer/Card"), placeOf("ScreenLayerTopMain"));

    // On landing the face moves from the back of that chain to a place in front of the top bar,
    // yet it stays behind the settings overlay.
    ASSERT_TRUE(app.RunUntil([&] { return hasLanded; }, 3));
    EXPECT_GT(place(*face), placeOf("ScreenLayerTopMain")) << "it is seen on its counter";
    EXPECT_LT(place(*face), placeOf("ScreenOverlaySettings"));

    ASSERT_TRUE(TopBar().DoCoinExplosionFx(guest, {}));
    for (const Ref<PaymentUI>& flying : ObjectRegistry::FindAll<PaymentUI>()) {
        // The first face and the money may still be active, so they are skipped and only the newly
        // started coin is checked.
        if (flying->Get<Canvas>() == face || flying->_pIsMoney()) continue;
        EXPECT_GT(place(*flying->Get<Canvas>()), placeOf("ScreenOverlaySettings")) << "collected on a page";
    }
}

TEST_F(TopBarTest, TheMapButtonPulsesWhileACafeCanBeBoughtAndItLeadsToTheMap) {
    // A pulse shows only in motion, so the scale is read after 0.3 seconds. At rest it is exactly
    // 1.
    const auto scaleSoon = [&] {
        app.RunFor(0.3);
        return GameRun::Find(TOP + "Map").Object().LocalScale().x;
    };
    constexpr double FORTUNE = 1e60;
    Currency().AddMoney(FORTUNE, {});
    EXPECT_GT(scaleSoon(), 1.05f);
    Currency().DeductMoney(FORTUNE, {}, true);
    EXPECT_EQ(scaleSoon(), 1);

    int backs = 0;
    ScreenLayerTopMain::_OnMapBackButtonPressed->Add(TopBar(), [&] { ++backs; });
    // The fortune is back, so a café could be bought again, but as a back button it must not
    // pulse. A tap now raises the back event, and the top bar keeps showing.
    TopBar().ChangeMapButtonToBack();
    Currency().AddMoney(FORTUNE, {});
    EXPECT_EQ(scaleSoon(), 1);
    game.Tap(TOP + "Map");
    EXPECT_EQ(backs, 1);
    EXPECT_EQ(GameRun::TextAt(TOP + "Map/Word"), "Back");
    EXPECT_TRUE(TopBar()._pIsShowing());
}

TEST_F(TopBarTest, ACafesNameIsPlainTextAndStaysOnItsSign) {
    // The name goes into the save under a key that starts with the current café's enum text, and
    // SetCafeNameAndFlag has to be called afterwards to bring it onto the sign.
    const auto signWidthFor = [&](const std::string& name) {
        SaveManager::SaveField(EnumText(GameController::_pCurrentCafe()) + GlobalDefines::SK_CAFE_NAME, name);
        TopBar().SetCafeNameAndFlag();
        return GameRun::Find(TOP + "Cafe Name/Sign").Width();
    };
    const float shortName = signWidthFor("Al");
    // Read as markup, the colour tag would vanish and both names would be equally wide. As plain
    // text its nine characters widen the sign by more than 100.
    EXPECT_GT(signWidthFor("<#FF0000>Al"), shortName + 100);
    EXPECT_LE(signWidthFor(std::string(200, 'W')), 412);
}

TEST_F(TopBarTest, ItsButtonsCloseEveryOverlayAndGiveTheCameraAndTheHudBack) {
    // The camera is held by a table and two overlays are stacked before the button is pressed, so
    // closing has to release more than one hold.
    CameraController::_pInstance()->FocusCameraOnArea(CafeSetUp::BuyTable());
    TryShowOverlay<ScreenOverlaySettings>();
    TryShowOverlay<ScreenOverlayLocalNotifications>();
    app.RunFor(1);

    TopBar().BtnOnCafeNamePressed();
    ScreenBaseProject::CloseAllOverlayScreens();
    app.RunFor(1.2);
    EXPECT_EQ(game.Location(), "ScreenCafeRoot");
    EXPECT_TRUE(CameraController::_pCanPanAndZoom());
    EXPECT_EQ(Hud().Get<CanvasGroup>()->Alpha(), 1);
}

TEST_F(TopBarTest, ItStaysAboveTheOverlaysUntilTheLastOneThatAskedHasGone) {
    TryShowOverlay<ScreenOverlaySettings>();
    TryShowOverlay<ScreenOverlayLocalNotifications>();
    TopBar().RequestOnTop(*ScreenOverlaySettings::_pInstance(), true);
    TopBar().RequestOnTop(*ScreenOverlayLocalNotifications::_pInstance(), true);
    // The screen passed here is the one that stays open. One of the two requests is therefore
    // still standing, and the bar keeps the overlay layer. Neither request is withdrawn by hand,
    // so closing its screen has to end it.
    ScreenBaseProject::CloseAllOverlayScreens(ScreenOverlaySettings::_pInstance());
    EXPECT_EQ(TopBar().Get<Canvas>()->SortingLayer(), "MenuOverlay");
    ScreenBaseProject::CloseAllOverlayScreens();
    EXPECT_EQ(TopBar().Get<Canvas>()->SortingLayer(), "TopMain");
}

TEST_F(TopBarTest, TheHappinessBarFillsAndOffersItsReward) {
    const std::string bar = TOP + "Happiness/Visuals/";
    const auto fill = [&] { return GameRun::Find(bar + "Track/Fill").Get<Image>()->FillAmount(); };
    HappinessController& happiness = *HappinessController::_pInstance();
    happiness._pDeltaHappiness(1);
    // The fill is given half a second to reach the level progress before the two are compared.
    app.RunFor(0.5);
    EXPECT_GT(fill(), 0);
    EXPECT_FLOAT_EQ(fill(), happiness._pLevelProgressNormalised());
    EXPECT_FALSE(IsSeen(bar + "Claim"));

    // Enough happiness to complete a level, which brings up the claim button. Tapping it leads to
    // the reward road, where the button is hidden again.
    happiness._pDeltaHappiness(100'000);
    app.RunFor(0.5);
    ASSERT_TRUE(IsSeen(bar + "Claim"));
    game.Tap(bar + "Claim");
    EXPECT_THAT(game.Location(), HasSubstr("HappinessRewardRoad"));
    EXPECT_FALSE(IsSeen(bar + "Claim"));
}
}  // namespace
