/*
 * Plays the café game by touches and checks that buying a product pays exactly what its screen
 * promises, through refusals, crashes, restarts and a new installation. An Offer says where a
 * product is sold and what it should yield; the fixture's helpers open that place, press its "Buy"
 * and compare gold, modifiers and items. The device outlives each run of the game, so a test can
 * end a run, change the disk, clock or version, and launch again on what was saved. Launch has to
 * come before the other helpers, because they reach into the running game's controllers.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <optional>
#include <regex>
#include <set>
#include <string>
#include <vector>

#include "cafe/CafeController.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InventoryController.h"
#include "economy/offers/IAPBundleController.h"
#include "flow/TimedEventController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/IAPBundle.h"
#include "online/TruskBuildInfo.h"
#include "persistence/SaveManager.h"
#include "platform/io/Json.h"
#include "platform/scene/Resources.h"
#include "platform/services/PlayerScript.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/hud/shop/ScreenOverlayXmasBundle.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "services/purchasing/ProjectPurchaseFacade.h"
#include "services/purchasing/PurchaseFacade.h"
#include "tests/support/CafeSetUp.h"
#include "tests/support/DeviceZone.h"
#include "tests/support/GameRun.h"

using testing::Contains;
using testing::IsSupersetOf;
using testing::Not;
using TovixEngine::Purchasing::PurchaseFacade;
using Item = PurchaseFacadeBridge::EPurchaseItemId;
using Buff = GameDefines::EBuffModifierType;

namespace {
// What Location() gives when nothing lies over the café. An open overlay is appended after a dot,
// so comparing with the bare name also proves that popups are closed.
const std::string CAFE = "ScreenCafeRoot";
const std::string SHOP_BUTTON = "ScreenLayerMainHUD/Safe/Places/Shop";
// Ends in a slash, so that a product's enum name completes the path. The crash test also looks for
// this prefix, to know which buttons must leave the HUD after a purchase.
const std::string TIMED = "ScreenLayerMainHUD/Safe/Left edge/Offers/";
const std::string TRAY_BUTTON = "ScreenLayerMainHUD/Safe/Column/Offers/Standing/Open";
// TapOpener recognises the entries of the tray by this prefix and unfolds the tray before it taps
// one.
const std::string STANDING = "ScreenLayerMainHUD/Safe/Column/Offers/Standing/Tray/";
const std::string TOP_BAR = "ScreenLayerTopMain/Safe/Column/";
const std::string LIST = "ScreenOverlayPremiumShop/Safe/Slide/View/List/";
const std::string EXPANSION = "ScreenOverlayExpansionBundle";

/// One way to buy a product, and what it gives after all that stands before it in its table.
struct Offer {
    Item item;
    /// The HUD's button that leads to it.
    std::string opener;
    /// What holds its contents and its button "Buy".
    std::string place;
    // Expected from this purchase alone, not as a balance. It includes the gold paid in place of
    // contents the player owns already, so it depends on the purchases before it.
    double gold = 0;
    /// Texts that must be seen there.
    std::vector<std::string> shows = {};
};

// The section is either empty or ends in a slash: "Gold/" with COIN_BUNDLE_1 becomes the entry
// Gold/COIN_BUNDLE_1 of the shop's list.
Offer InShop(Item item, const std::string& section, double gold, std::vector<std::string> shows) {
    return {item, SHOP_BUTTON, LIST + section + EnumText(item), gold, std::move(shows)};
}
// Several products share one button and one popup here, so the place is the product's own part of
// the board. The text is read only by ExpectToGetWhatIsShown; tests that merely press "Buy" may
// pass an empty one.
Offer InList(Item item, const std::string& button, const std::string& popup, const std::string& text) {
    return {item, STANDING + button, popup + "/Window/Board/" + EnumText(item), 0, {text}};
}
// The popup sells a single product, so its whole board is the place, and the HUD's button bears
// the product's enum name.
Offer Timed(Item item, const std::string& popup, double gold, std::vector<std::string> shows) {
    return {item, TIMED + EnumText(item), popup + "/Window/Board", gold, std::move(shows)};
}
const Offer NO_ADVERTS{Item::REMOVE_ADS, STANDING + "REMOVE_ADS", "ScreenOverlayRemoveAds/Window/Board"};
}  // namespace

/// The whole game, played by touches, with the platform's trial store.
class ShopTest : public testing::Test {
protected:
    // The balance the tests take a fresh game to have; a restored installation must come back to
    // it as well.
    static constexpr double START_GOLD = 10;
    enum class Season { OVER, RUNNING };

    void Launch(Season season = Season::OVER) {
        game.reset();
        // One end of season lies behind the device's clock and the other ahead of it. The version
        // is read from the member when the callback runs, so a test changes it before launching.
        game.emplace(device, Vec2(540, 960), [season, this] {
            TruskBuildInfo::Initialize("BUNDLE_VERSION=" + version + "\nSEASON_END=" +
                                       (season == Season::RUNNING ? "2030-03-20 23:59" : "2020-01-01 23:59"));
        });
        EnterCafe();
    }
    // Kept apart from Launch so that a test can script the store between the start of the game and
    // the café. A failed assertion leaves only this function, and the calling test goes on.
    void EnterCafe() {
        ASSERT_TRUE(game->app.RunUntil(
            [] { return CafeController::_pExists() && CafeController::_pInstance()->_pIsInitialised(); }));
        CafeSetUp::SkipLessons();
        CafeSetUp::SilenceGoals();
        game->GoToCafe();
        game->app.RunFor(0.5);
    }
    void LaunchOn(const TestDevice::Disk& disk, Season season = Season::OVER) {
        // The old run ends before the disk is replaced, so that a save made on its way out cannot
        // land on the new contents. An empty disk stands for a device without progress.
        game.reset();
        device.WriteDisk(disk);
        Launch(season);
    }

    static IAPBundleController& Bundles() { return *IAPBundleController::_pInstance(); }
    static double Gold() { return CurrencyController::_pInstance()->_pGold(); }
    static bool IsSeen(const std::string& path) { return GameRun::Find(path).Object().IsActiveInScene(); }
    // Asks for the entry's own flag, unlike IsSeen: the entries of a folded tray are not active in
    // the scene even while they are on offer.
    static bool IsInTray(const std::string& offer) { return GameRun::Find(STANDING + offer).Object().IsActive(); }
    static std::vector<std::string> TextsIn(const std::string& path) {
        std::vector<std::string> texts;
        for (const Ref<RichText>& text : GameRun::Find(path).Object().GetAllBelow<RichText>())
            texts.push_back(std::regex_replace(text->Text(), TAG, ""));
        return texts;
    }
    // One zone is open in a new café, and the expansion bundle is expected to make it two.
    static long OpenZones() {
        return std::ranges::count_if(CafeController::_pInstance()->_pTableZones(),
                                     [](const Ref<TableZone>& zone) { return zone->_pIsUnlocked(); });
    }
    /// Its modifiers and items.
    static bool HasContentsOf(Item item) {
        const Ref<IAPBundle> bundle = Bundles().GetBundleByPurchaseId(item);
        // A bundle with neither modifiers nor items passes, since all_of holds for an empty list;
        // its gold has to be checked apart, as the callers do.
        return std::ranges::all_of(bundle->GetModifiers(), &BuffModifierController::IsBuffModifierActive) &&
               std::ranges::all_of(bundle->_pInventoryItems(), &InventoryController::IsItemInAnyInventoryByType);
    }

    // The count is a total and not an increase: after a call with 3, a call with 4 buys one more
    // table. It is read again before each tile, and the loop ends short without complaint if there
    // are too few tiles.
    void BuyTablesUpTo(int count) {
        for (const Ref<Tile>& place : CafeController::_pInstance()->_pTiles()) {
            if (CafeController::NumOfTablesPurchased() < count && !place->IsBought()) place->LevelUp();
        }
        game->app.RunFor(1);
    }
    void StartExpansionOffer() {
        BuyTablesUpTo(4);
        // The fourth table brings up the expansion popup. Closing it leaves the café free and the
        // offer's button on the HUD.
        game->PressBack();
    }
    /// As its remote section would.
    void StartAutumnSale() {
        Bundles().GetBundleByPurchaseId(Item::BUNDLE_BLACK_FRIDAY_OFFER)->SetExpiry("2030-03-06 23:59");
        // Lets the running game notice the new expiry before a test looks for the offer.
        game->app.RunFor(0.1);
    }

    void TapOpener(const std::string& button) {
        if (button.starts_with(STANDING)) game->Tap(TRAY_BUTTON);
        game->Tap(button);
    }
    // Leaves a place that is already seen as it is, so a row of coin bundles is bought in one
    // visit to the shop. Otherwise it first goes back to the café, because the HUD's buttons are
    // pressed from there.
    void Open(const Offer& offer) {
        if (!IsSeen(offer.place)) {
            if (game->Location() != CAFE) game->PressBack();
            TapOpener(offer.opener);
        }
        ASSERT_TRUE(IsSeen(offer.place)) << game->Location();
        if (offer.opener != SHOP_BUTTON) return;
        // The shop's list is longer than its view, and a touch needs the button on the screen.
        // Popups need no scrolling and have returned by now.
        ScreenOverlayPremiumShop::_pInstance()->SnapTo(GameRun::Find(offer.place + "/Buy"));
        game->app.RunFor(0.1);
    }
    void PressBuy(const Offer& offer) {
        Open(offer);
        game->Tap(offer.place + "/Buy");
        // Ends at once when the press started no purchase, which lets tests press "Buy" on
        // something already owned. The time after it is for the screens to follow.
        game->app.RunUntil([] { return !PurchaseFacade::_pInstance()->_pIsMakingPurchase(); });
        game->app.RunFor(0.3);
    }
    // Buys the offers one after another in the same game, so their order is part of the
    // expectation: what an earlier one gave changes the gold of a later one.
    void ExpectToGetWhatIsShown(const std::vector<Offer>& offers) {
        for (const Offer& offer : offers) {
            SCOPED_TRACE(EnumText(offer.item));
            Open(offer);
            std::string price;
            // Taken from the store's facade, so the label is checked against the price the store
            // itself states.
            ProjectPurchaseFacade::TryGetCostString(offer.item, price);
            EXPECT_THAT(TextsIn(offer.place), Contains(price));
            EXPECT_THAT(TextsIn(offer.place), IsSupersetOf(offer.shows));

            // Only the difference counts, as the balance carries over from one offer to the next.
            const double goldBefore = Gold();
            PressBuy(offer);
            EXPECT_EQ(Gold() - goldBefore, offer.gold);
            EXPECT_TRUE(HasContentsOf(offer.item));
            // Exactly one of the two must be true: coins can be bought again and so never count as
            // purchased, while other products do.
            EXPECT_NE(ProjectPurchaseFacade::HasPurchased(offer.item), EnumText(offer.item).starts_with("COIN"));
            bought.insert(offer.item);
        }
    }

    // Stops at the nearest closing bracket, so the words between two tags are kept.
    static inline const std::regex TAG{"<[^>]*>"};
    /// Offers end by the device's own clock.
    const DeviceZone zone{"UTC0"};
    // Declared before the game and therefore destroyed after it, as the run works on this device
    // to its end.
    TestDevice device;
    std::string version = "1";
    std::optional<GameRun> game;
    // Survives a relaunch within a test. A product bought twice counts once.
    std::set<Item> bought;
};

TEST_F(ShopTest, EveryProductIsOfferedSomewhereAndGivesWhatItShows) {
    using enum Item;
    const std::string earnings = "ScreenOverlayEarnings", staff = "ScreenOverlayHireStaff";
    Launch();
    // Without this the HUD would have no button for the last offer of the table.
    StartExpansionOffer();
    ExpectToGetWhatIsShown({
        InShop(COIN_BUNDLE_1, "Gold/", 100, {"100"}),
        InShop(COIN_BUNDLE_1, "Gold/", 100, {"100"}),
        InShop(COIN_BUNDLE_2, "Gold/", 280, {"280"}),
        InShop(COIN_BUNDLE_3, "Gold/", 600, {"600"}),
        InShop(COIN_BUNDLE_4, "Gold/", 1300, {"1,300"}),
        InShop(COIN_BUNDLE_5, "Gold/", 3500, {"3,500"}),
        InShop(COIN_BUNDLE_6, "Gold/", 7500, {"7,500"}),
        InShop(BUNDLE_DOUBLE_INGAME_EARNINGS_FOREVER, "", 0, {"x2 café earnings"}),
        InShop(BUNDLE_DOUBLE_OFFLINE_EARNINGS_FOREVER, "", 0, {"x2 offline earnings"}),
        InShop(RENAME_CAFE, "", 0, {"Rename your cafés"}),
        InShop(BUNDLE_CUSTOMISATION, "Decor/", 250, {"250 gold coins"}),
        InList(EARNINGS_50, "EARNINGS", earnings, "+50% café earnings"),
        InList(EARNINGS_100, "EARNINGS", earnings, "+100% café earnings"),
        InList(EARNINGS_200, "EARNINGS", earnings, "+200% café earnings"),
        InList(OFFLINE_CAP_1, "HIRE_STAFF", staff, "+1h offline earnings"),
        InList(OFFLINE_CAP_3, "HIRE_STAFF", staff, "+3h offline earnings"),
        InList(OFFLINE_CAP_8, "HIRE_STAFF", staff, "+8h offline earnings"),
        NO_ADVERTS,
        Timed(BUNDLE_CAFE_EXPANSION, EXPANSION, 200, {"200 gold coins", "20,000 cash"}),
    });
    // The master pack was not bought in this run, yet its entry must go too once the single
    // purchases have been made.
    for (const char* button : {"EARNINGS", "HIRE_STAFF", "REMOVE_ADS", "MASTER_PACK"}) EXPECT_FALSE(IsInTray(button));

    // The packs overlap, and give gold for what an earlier one gave.
    LaunchOn({}, Season::RUNNING);
    StartAutumnSale();
    // The basic pack comes after one with +50%, so it pays 250 + 150 and shows x400. The sale's
    // "2d 11h" before 23:59 on 6 March puts the device's clock at about midday on 4 March.
    ExpectToGetWhatIsShown({
        InShop(BUNDLE_WELCOME_OFFER, "Packs/", 120, {"+1h", "x120"}),
        InShop(BUNDLE_STARTER_PACK, "Packs/", 150, {"+50%", "x150"}),
        InShop(BUNDLE_BASIC_PACK, "Packs/", 250 + 150, {"+3h", "x400"}),
        InShop(EARNINGS_150, "Packs/", 150, {"+100%", "x150"}),
        InShop(BUNDLE_ADVANCED_PACK, "Packs/", 500 + 250, {"x2", "x750"}),
        InShop(BUNDLE_MASTER_PACK, "", 1200, {"x2", "+8h", "x1,200"}),
        InShop(BUNDLE_BLACK_FRIDAY_OFFER, "Decor/", 400, {"400 gold coins", "Ends in 2d 11h"}),
        Timed(BUNDLE_XMAS, "ScreenOverlayXmasBundle", 150 + 350 + 250, {"750 gold coins", "Oak Table"}),
    });

    game->Tap(TOP_BAR + "Happiness");
    game->Tap("ScreenOverlayHappinessRewardRoad/Rise/Counter/Front/Header/Offer");
    EXPECT_TRUE(game->app.RunUntil([] { return ProjectPurchaseFacade::HasPurchased(HAPPINESS_VIP); }));
    bought.insert(HAPPINESS_VIP);
    // The first table has 18 different products, the second 8, and the VIP offer makes 27. A new
    // bundle that no screen sells would break the equality.
    EXPECT_EQ(bought.size(), Bundles()._pBundles().size());
}

// Takes each kind of offer through every failure, then through a success that is followed by two
// restarts, one from a disk saved after delivery and one from a disk saved at payment. Both must
// end with the same gold. At last only the store's own record is kept, and the purchases are
// restored from it.
TEST_F(ShopTest, NothingPaidIsLostAndNothingIsPaidTwice) {
    using enum Item;
    // The player owns +100% and one of the winter pack's items, so there is gold that only the screens know of.
    const Offer kinds[] = {InShop(COIN_BUNDLE_2, "Gold/", 280, {}),
                           InShop(BUNDLE_ADVANCED_PACK, "Packs/", 500 + 250, {}),
                           InList(OFFLINE_CAP_3, "HIRE_STAFF", "ScreenOverlayHireStaff", ""),
                           NO_ADVERTS,
                           Timed(BUNDLE_XMAS, "ScreenOverlayXmasBundle", 150 + 250 + 350 + 40, {}),
                           Timed(BUNDLE_CAFE_EXPANSION, EXPANSION, 200, {})};
    Launch(Season::RUNNING);
    BuffModifierController::AddBuffModifierByType(Buff::MOD_PLUS_100_EARNINGS);
    InventoryController::AddToInventoryFromBundle({GameDefines::EInventoryItem::FLOOR_CANDY});
    StartExpansionOffer();
    // The modifier and the item were given without a purchase, so they are saved here; the later
    // runs start from copies of the disk and need them there.
    OnApplicationPauseManager::SaveNow();

    // The balance expected throughout: 10, then 290 after the coins and 1,040 after the pack. The
    // next two offers add nothing, the winter pack's 790 makes 1,830 and the expansion 2,030.
    double gold = START_GOLD;
    for (const Offer& offer : kinds) {
        SCOPED_TRACE(EnumText(offer.item));
        // Repeated for each offer, because the restarts at the end of the previous pass have
        // replaced the run.
        game->AllowErrors();
        // Leaves out the first outcome; each of the others must be logged once as a failure and
        // change nothing.
        for (const auto& [failure, value] : TableOf<PurchaseOutcome>().Members().subspan(1)) {
            SCOPED_TRACE(failure);
            const int failuresBefore = game->log.Count(Log::Level::ERROR, "OnPurchaseFailed");
            // Scripts the outcome of the coming purchase, so it has to stand before the press.
            PlayerScript::Next(failure);
            PressBuy(offer);
            EXPECT_EQ(game->log.Count(Log::Level::ERROR, "OnPurchaseFailed"), failuresBefore + 1);
            EXPECT_EQ(Gold(), gold);
            EXPECT_FALSE(ProjectPurchaseFacade::HasPurchased(offer.item));
            EXPECT_EQ(OpenZones(), 1);
        }

        // The store has the money by then, and the player nothing yet.
        TestDevice::Disk atPayment;
        // Copies the disk while the success is being announced, which is the state a crash at that
        // moment would leave behind.
        PurchaseFacade::_pOnPurchaseSuccess->Add(Owner(), [&](const std::string&) { atPayment = device.ReadDisk(); });
        PressBuy(offer);
        gold += offer.gold;
        const TestDevice::Disk afterDelivery = device.ReadDisk();
        const auto expectDelivered = [&] {
            EXPECT_EQ(Gold(), gold);
            EXPECT_TRUE(HasContentsOf(offer.item));
            // The expansion is the last offer of the list. Placed earlier, it would leave two
            // zones open and break the count of one expected for those after it.
            EXPECT_EQ(OpenZones(), offer.item == BUNDLE_CAFE_EXPANSION ? 2 : 1);
            if (offer.opener.starts_with(TIMED)) {
                EXPECT_FALSE(IsSeen(offer.opener));
            }
        };
        expectDelivered();
        // The first disk must not deliver again, and the second must deliver what was paid for.
        // The next offer goes on from the run started on the second.
        for (const TestDevice::Disk& crash : {afterDelivery, atPayment}) {
            LaunchOn(crash, Season::RUNNING);
            expectDelivered();
        }
    }

    // A new installation: only the store remembers.
    TestDevice::Disk disk = device.ReadDisk();
    // Drops the game's own save and keeps the file of the platform's services, as if the same
    // customer had installed the game anew.
    std::erase_if(disk, [](const auto& file) { return file.first.filename() != "services.json"; });
    LaunchOn(disk, Season::RUNNING);
    game->Tap(SHOP_BUTTON);
    ScreenOverlayPremiumShop::_pInstance()->SnapTo(GameRun::Find(LIST + "Restore"));
    game->app.RunFor(0.1);
    game->Tap(LIST + "Restore");
    for (const Offer& offer : kinds) EXPECT_TRUE(HasContentsOf(offer.item));
    // Restoring brings back modifiers and items but no gold, neither that of the bundles nor that
    // paid for things owned before.
    EXPECT_EQ(Gold(), START_GOLD);
    EXPECT_FALSE(IsSeen(LIST + "Packs/BUNDLE_ADVANCED_PACK"));
    EXPECT_FALSE(IsInTray("REMOVE_ADS"));
    EXPECT_FALSE(IsSeen(TIMED + "BUNDLE_XMAS"));
}

// Buying the master pack marks other entries as bought while the shop stays open; they disappear
// only when it is opened again.
TEST_F(ShopTest, WhatIsOwnedIsMarkedAtOnceAndGoneTheNextTime) {
    const Offer master = InShop(Item::BUNDLE_MASTER_PACK, "", 1200, {});
    const Offer noAdverts = InShop(Item::REMOVE_ADS, "", 0, {});
    Launch();
    PressBuy(master);
    const double gold = Gold();
    for (const Offer& owned : {master, noAdverts}) {
        EXPECT_TRUE(IsSeen(owned.place + "/Buy/Bought"));
        // Pressing an owned product must start no purchase, so the gold stays, and REMOVE_ADS is
        // never recorded as purchased although its entry says it is owned.
        PressBuy(owned);
    }
    EXPECT_EQ(Gold(), gold);
    EXPECT_FALSE(ProjectPurchaseFacade::HasPurchased(Item::REMOVE_ADS));

    game->PressBack();
    // Given while the shop is closed, so the next opening has to leave out the starter pack and
    // take +50% out of the basic pack, which stays on sale for its other contents.
    BuffModifierController::AddBuffModifierByType(Buff::MOD_PLUS_50_EARNINGS);
    game->Tap(SHOP_BUTTON);
    EXPECT_FALSE(IsSeen(master.place));
    EXPECT_FALSE(IsSeen(LIST + "Packs/BUNDLE_STARTER_PACK")) << "nothing but gold is left in it";
    EXPECT_THAT(TextsIn(LIST + "Packs/BUNDLE_BASIC_PACK"), Not(Contains("+50%")));
    game->PressBack();

    const Offer hours = InList(Item::OFFLINE_CAP_3, "HIRE_STAFF", "ScreenOverlayHireStaff", "");
    Open(hours);
    EXPECT_THAT(TextsIn("ScreenOverlayHireStaff"),
                Contains("At the moment you earn for up to 10h while you are away."));
    // The popup is still open and must correct its own text: 10 hours and the 3 bought make 13.
    PressBuy(hours);
    EXPECT_THAT(TextsIn("ScreenOverlayHireStaff"),
                Contains("At the moment you earn for up to 13h while you are away."));
}

// The store fails to start at first, so the open screen shows dots for a price. Once the store
// starts after all, the price must appear without the screen being opened again.
TEST_F(ShopTest, AnOpenScreenLearnsOfAStoreThatConnectsLate) {
    const Offer pack = InShop(Item::BUNDLE_STARTER_PACK, "Packs/", 150, {});
    for (const auto& [offer, price] : {std::pair(pack, "€2.99"), {NO_ADVERTS, "€4.99"}}) {
        game.emplace(device);
        game->AllowErrors();
        // Has to be set before the café is entered, which is why the game is built here directly
        // and not by Launch.
        PlayerScript::Next(PurchaseOutcome::PURCHASING_UNAVAILABLE);
        EnterCafe();
        Open(offer);
        EXPECT_THAT(TextsIn(offer.place), Contains("..."));

        PurchaseFacade::_pInstance()->OnStartInitialising();
        game->app.RunFor(1);
        EXPECT_THAT(TextsIn(offer.place), Contains(price));
    }
}

// Touches the picture of the coins and not "Buy". The purchase must still go through, taking the
// gold from 10 to 610.
TEST_F(ShopTest, AHeapOfCoinsIsPartOfItsButton) {
    Launch();
    game->Tap(TOP_BAR + "Gold");
    game->Tap(LIST + "Gold/COIN_BUNDLE_3/Heap");
    EXPECT_TRUE(game->app.RunUntil([] { return Gold() == START_GOLD + 600; }));
}

TEST_F(ShopTest, TheOfferwallIsReachedFromTheShop) {
    Launch();
    game->Tap(SHOP_BUTTON);
    ScreenOverlayPremiumShop::_pInstance()->SnapTo(GameRun::Find(LIST + "Offerwall"));
    game->app.RunFor(1);
    game->Tap(LIST + "Offerwall/Get");
    // Waits for a rise and not for a sum, as the amount is up to the offerwall.
    EXPECT_TRUE(game->app.RunUntil([] { return Gold() > START_GOLD; }));
}

TEST_F(ShopTest, EveryWayOutGivesTheCafeBack) {
    Launch();
    const auto closeTwice = [] {
        // Two presses with no frame between them; the second meets a screen that is already
        // closing.
        for (int i = 0; i < 2; ++i) ScreenOverlayPremiumShop::_pInstance()->BtnOnClose();
    };
    const std::function<void()> waysOut[] = {[&] { game->Tap(TOP_BAR + "Map"); }, [&] { game->PressBack(); },
                                             closeTwice, [] { ScreenBaseProject::CloseAllOverlayScreens(); }};
    for (const auto& leave : waysOut) {
        game->Tap(SHOP_BUTTON);
        EXPECT_FALSE(CameraController::_pCanPanAndZoom());
        EXPECT_THAT(TextsIn(TOP_BAR + "Map"), Contains("Back"));
        leave();
        // Lets the shop slide out; only then must the camera move again and the button read "Map".
        game->app.RunFor(0.6);
        EXPECT_EQ(game->Location(), CAFE);
        EXPECT_TRUE(CameraController::_pCanPanAndZoom());
        EXPECT_THAT(TextsIn(TOP_BAR + "Map"), Contains("Map"));
    }

    // Opened again while it slid out, it stays.
    game->Tap(SHOP_BUTTON);
    // The place at rest, to compare with after the shop is closed and shown again without a frame
    // in between. A slide left half done would show as a difference.
    const float restingY = GameRun::Find(LIST + "Gold").ScreenRect().y;
    closeTwice();
    ScreenBaseProject::CloseAllOverlayScreens();
    TryShowOverlay<ScreenOverlayPremiumShop>();
    game->app.RunFor(1);
    ASSERT_TRUE(IsScreenShowing<ScreenOverlayPremiumShop>());
    EXPECT_NEAR(GameRun::Find(LIST + "Gold").ScreenRect().y, restingY, 1);

    // Leaving the café must close the shop at once, so no time passes before the check.
    CafeController::_OnExitCafe->Raise(GameDefines::ECafe::VARI_REREDAR);
    EXPECT_FALSE(IsScreenShowing<ScreenOverlayPremiumShop>());
}

TEST_F(ShopTest, ButtonsLeadToTheirSection) {
    Launch(Season::RUNNING);
    // The entry must lie within the view from top to bottom, without help from SnapTo. Going back
    // afterwards returns to the café, where the next button is.
    const auto expectInView = [&](const std::string& entry) {
        const Rect place = GameRun::Find(LIST + entry).ScreenRect();
        const Rect view = GameRun::Find("ScreenOverlayPremiumShop/Safe/Slide/View").ScreenRect();
        EXPECT_TRUE(IsSeen(LIST + entry) && place.y >= view.y && place.y + place.height <= view.y + view.height)
            << entry;
        game->PressBack();
    };
    game->Tap(TOP_BAR + "Cafe Name");
    expectInView("RENAME_CAFE");
    game->Tap(TOP_BAR + "Gold");
    expectInView("Gold");

    TapOpener(STANDING + "CUSTOMISE");
    // While the season runs, the winter bundle is what this button leads to, and the usual
    // decoration bundle is not on sale.
    EXPECT_FALSE(IsSeen(LIST + "Decor/BUNDLE_CUSTOMISATION"));
    EXPECT_THAT(TextsIn(LIST + "Decor"), IsSupersetOf({"x2 offline earnings", "+100% café earnings"}));
    expectInView("Decor/BUNDLE_XMAS");
    TapOpener(STANDING + "MASTER_PACK");
    expectInView("BUNDLE_MASTER_PACK");
    TapOpener(STANDING + "VIP");
    EXPECT_EQ(game->Location(), CAFE + ".ScreenOverlayHappinessRewardRoad");
}

TEST_F(ShopTest, TheTrayFoldsAtAPressElsewhereAndItsButtonGoesWithTheLastOffer) {
    Launch();
    EXPECT_FALSE(IsSeen(STANDING + "VIP"));
    game->Tap(TRAY_BUTTON);
    EXPECT_TRUE(IsSeen(STANDING + "VIP"));
    game->TapAt({20, 500});
    EXPECT_FALSE(IsSeen(STANDING + "VIP"));

    // Switches off the whole tray through the parent of one entry; the tray's button must follow
    // within a few frames.
    for (SceneObject* offer : GameRun::Find(STANDING + "VIP").Object().Parent()->Children()) offer->SetActive(false);
    game->app.RunFor(0.1);
    EXPECT_FALSE(IsSeen(TRAY_BUTTON));
}

TEST_F(ShopTest, TheExpansionOfferComesWithTheFourthTableAndEndsForGood) {
    const std::string id = "BUNDLE_CAFE_EXPANSION";
    Launch();
    BuyTablesUpTo(3);
    EXPECT_FALSE(IsSeen(TIMED + id));
    // With the shop open, the fourth table must not bring the popup yet, nor start its timer.
    game->Tap(SHOP_BUTTON);
    BuyTablesUpTo(4);
    EXPECT_FALSE(TimedEventController::HasEventId(id)) << "it waits until the café is free";
    game->PressBack();
    game->app.RunFor(1);
    EXPECT_EQ(game->Location(), CAFE + "." + EXPANSION);
    game->PressBack();

    // Takes 86,395 seconds off the timer, so that the rest runs out during the five seconds below,
    // while the popup is open. It must then close by itself.
    TimedEventController::ReduceEventTime(id, 86400 - 5, 0);
    game->Tap(TIMED + id);
    EXPECT_EQ(game->Location(), CAFE + "." + EXPANSION);
    game->app.RunFor(5);
    EXPECT_EQ(game->Location(), CAFE);
    EXPECT_FALSE(IsSeen(TIMED + id));
    EXPECT_FALSE(TimedEventController::HasEventId(id));
    EXPECT_EQ(SaveManager::LoadField<std::string>("EXPIRED_BUNDLES"), id);

    // A saved list with an unknown name, an empty entry and a repetition. Expiring the winter
    // bundle, which is listed already, must leave just the two known names, once each.
    SaveManager::SaveField("EXPIRED_BUNDLES", id + "|MOON||BUNDLE_XMAS|" + id);
    Launch(Season::RUNNING);
    EXPECT_FALSE(Bundles().TryShowBundleOffer(Item::BUNDLE_CAFE_EXPANSION));
    EXPECT_FALSE(IsSeen(TIMED + "BUNDLE_XMAS"));
    Bundles().ExpireBundleOffer(Item::BUNDLE_XMAS);
    EXPECT_EQ(SaveManager::LoadField<std::string>("EXPIRED_BUNDLES"), id + "|BUNDLE_XMAS");
}

TEST_F(ShopTest, TheExpansionOfferComesAtALaterStartWhenThePlayerQuitsTooEarly) {
    Launch();
    game->Tap(SHOP_BUTTON);
    BuyTablesUpTo(4);
    // Quits while the offer still waits behind the shop. The next start must bring it, but only
    // after the announcement and the offline earnings have been dealt with.
    game.reset();
    device.now = device.now + TimeSpan::FromSeconds(3600);
    version = "2";
    Launch();
    game->app.RunFor(1);
    EXPECT_EQ(game->Location(), CAFE + ".ScreenOverlayAnnouncement");
    game->Tap("ScreenOverlayAnnouncement/Panel/Window/Board/Confirm");
    game->app.RunFor(1);
    EXPECT_EQ(game->Location(), CAFE + ".ScreenOverlayOfflineEarnings");
    game->Tap("ScreenOverlayOfflineEarnings/Window/Board/Main/Collect");
    game->app.RunFor(1);
    EXPECT_EQ(game->Location(), CAFE + "." + EXPANSION);
    Launch();
    game->app.RunFor(1);
    EXPECT_EQ(game->Location(), CAFE) << "it was shown";
}

TEST_F(ShopTest, ASeasonalPopupFollowsTheRemoteConfigurationAndPaysForOwnedItems) {
    using enum GameDefines::EInventoryItem;
    Launch();
    StartAutumnSale();
    IAPBundle& sale = *Bundles().GetBundleByPurchaseId(Item::BUNDLE_BLACK_FRIDAY_OFFER);
    sale.ProcessRemoteConfigData("BFO_GV", 90);
    sale.ProcessRemoteConfigData("BFO_INV1", static_cast<int>(TABLE_WOODEN));
    sale.ProcessRemoteConfigData("BFO_INV2", static_cast<int>(FLOOR_CANDY));
    // The remote values change the running bundle only; the asset it came from keeps its 400.
    EXPECT_EQ(Resources::Asset<IAPBundle>("BUNDLE_BLACK_FRIDAY_OFFER")->_pGold(), 400);
    InventoryController::AddToInventoryFromBundle({FLOOR_CANDY});

    // The remote 90 and 40 for the floor that is already owned make 130. For the same reason the
    // popup lists only the table.
    const Offer offer =
        Timed(Item::BUNDLE_BLACK_FRIDAY_OFFER, "ScreenOverlayBundleBlackFriday", 90 + 40, {"130 gold coins"});
    Open(offer);
    EXPECT_THAT(TextsIn(offer.place + "/Lines"), testing::ElementsAre("Oak Table"));
    ExpectToGetWhatIsShown({offer});
    EXPECT_EQ(game->Location(), CAFE);
    EXPECT_FALSE(IsSeen(offer.opener));

    // Opened for an offer that is over, it is gone at once, and can come again.
    game->app.RunFor(1);
    // The season is over, so the popup may refuse to open or close at once. Neither may keep the
    // offer from returning when a new expiry is set below.
    EXPECT_FALSE(TryShowOverlay<ScreenOverlayXmasBundle>() && IsScreenShowing<ScreenOverlayXmasBundle>());
    Bundles().GetBundleByPurchaseId(Item::BUNDLE_XMAS)->SetExpiry("2030-03-06 23:59");
    game->app.RunFor(0.1);
    game->Tap(TIMED + "BUNDLE_XMAS");
    EXPECT_EQ(game->Location(), CAFE + ".ScreenOverlayXmasBundle");
}
