/*
 * Plays the customise screen: which styles it lists, how they are bought, used or unlocked by an
 * advert, and how the café gets its name. The tests find a slot by the button it shows, press that
 * button and then compare the slot with the inventory, the purse and the tables. A slot found this
 * way belongs to the current opening of the screen, so it is looked up again after the screen has
 * been closed.
 */
#include "core/pools/ObjectPoolProject.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/ui/RichText.h"
#include "platform/ui/TextField.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/overlays/cafe/CustomiseSlot.h"
#include "screens/overlays/cafe/ScreenOverlayCustomise.h"
#include "tests/screens/overlays/OverlayTest.h"
#include "ui/widgets/AdButton.h"

namespace {

using GameDefines::ECafe;
using GameDefines::EInventoryItem;
using GameDefines::EInventoryType;

class CustomiseOverlayTest : public OverlayTest {
protected:
    CustomiseOverlayTest() : OverlayTest("ScreenOverlayCustomise/Rise/Safe/Page") {}

    void Open() {
        game->Tap("ScreenLayerMainHUD/Safe/Places/Customise");
        Wait(3);
    }
    static std::vector<Ref<CustomiseSlot>> Slots(EInventoryType row) {
        return ScreenOverlayCustomise::_pInstance()->GetRoot(row)->Object().GetAllBelow<CustomiseSlot>();
    }
    static bool Shows(const CustomiseSlot& slot, std::string_view part) {
        // The part has to exist in the slot even when it is switched off, as the result of Find is
        // used unchecked.
        return slot.Object().Find(part)->IsActiveInScene();
    }
    /// The first one with this button, scrolled into view.
    CustomiseSlot& SlotWith(std::string_view button, EInventoryType row) {
        for (const Ref<CustomiseSlot>& slot : Slots(row)) {
            if (!Shows(*slot, button)) continue;
            // Press does not scroll, so the slot is brought into view here.
            ScreenOverlayCustomise::_pInstance()->SnapToSlot(*slot, row);
            Wait(0.1);
            return *slot;
        }
        throw std::runtime_error("no slot has " + std::string(button));
    }
    void Press(const CustomiseSlot& slot, std::string_view button) {
        TapQuickly(UiRect::Of(*slot.Object().Find(button)));
    }
    static std::size_t Owned(EInventoryType type, ECafe cafe) {
        return InventoryController::GetAllInventoryItemsOfType(type, cafe)->size();
    }
};

TEST_F(CustomiseOverlayTest, ListsWhatIsOwnedAndWhatIsNotPromisedElsewhere) {
    Open();
    // The second opening shows whether the first one gave its slots back.
    game->PressBack();
    Open();
    std::size_t total = 0;
    for (const auto row :
         {EInventoryType::TABLE, EInventoryType::WALLPAPER, EInventoryType::FLOOR, EInventoryType::CARPET}) {
        auto locked = *InventoryController::GetAllAvailableLockedItemsOfType(row, ECafe::VARI_REREDAR);
        const std::size_t owned = Owned(row, ECafe::VARI_REREDAR);
        const auto slots = Slots(row);
        ASSERT_EQ(slots.size(), owned + locked.size());
        for (std::size_t i = 0; i < slots.size(); ++i) {
            // A style that is for sale is shown with its name.
            const bool isSecret = i >= owned && !Shows(*slots[i], "Buy") && !Shows(*slots[i], "Watch");
            EXPECT_EQ(Shows(*slots[i], "Unknown"), isSecret);
            EXPECT_EQ(slots[i]->Object().Find("Name")->Get<RichText>()->Text() == "???", isSecret);
        }
        total += slots.size();
    }
    // Slots kept from the first opening would push the pool's count above the sum of the four
    // rows.
    EXPECT_EQ(ObjectPoolProject::GetActiveObjectCount(ePooledObjects::CUSTOMISE_SLOT), static_cast<int>(total));
}

TEST_F(CustomiseOverlayTest, ATableStyleIsBoughtForAllCafesAndPutOnAllTables) {
    const Ref<Tile> first = CafeSetUp::BuyTable(), second = CafeSetUp::BuyTable();
    // Bought in one café, the style has to turn up in another one's inventory too.
    const std::size_t ownedElsewhere = Owned(EInventoryType::TABLE, ECafe::GOLDEN_DRAGON);
    Open();
    const CustomiseSlot& old = SlotWith("In use", EInventoryType::TABLE);
    const CustomiseSlot& slot = SlotWith("Buy", EInventoryType::TABLE);
    const double price = std::stod(slot.Object().Find("Buy/Content/Tag/Amount")->Get<RichText>()->Text());

    // One short of the price: the purchase must be refused and the purse left as it was.
    SetGold(price - 1);
    Press(slot, "Buy");
    EXPECT_EQ(Purse()._pGold(), price - 1);
    // Enough for two, so that paying twice would be noticed. At a price of 50 the purse goes from
    // 100 to 50 and must still hold 50 once the style is in use.
    SetGold(2 * price);
    Wait(0.5);
    Press(slot, "Buy");
    EXPECT_EQ(Owned(EInventoryType::TABLE, ECafe::GOLDEN_DRAGON), ownedElsewhere + 1);

    Wait(0.5);
    Press(slot, "Use");
    EXPECT_EQ(Purse()._pGold(), price);
    EXPECT_NE(first->_pCurrentTableItem(), EInventoryItem::TABLE_BASIC);
    EXPECT_EQ(first->_pCurrentTableItem(), second->_pCurrentTableItem());
    // The style used before has to become selectable again when the new one takes its place.
    EXPECT_TRUE(Shows(slot, "In use") && Shows(old, "Use"));

    game->PressBack();
    const Ref<Tile> third = CafeSetUp::BuyTable();
    EXPECT_EQ(third->_pCurrentTableItem(), EInventoryItem::TABLE_BASIC) << "a new table is plain";
    Open();
    // Owned styles come first, so the one bought above stands second, after the basic one. It has
    // to be usable again although two tables already have it, because the new table does not.
    const CustomiseSlot& chosen = *Slots(EInventoryType::TABLE).at(1);
    Press(chosen, "Use");
    EXPECT_EQ(third->_pCurrentTableItem(), first->_pCurrentTableItem());
    EXPECT_NE(third->_pCurrentTableItem(), EInventoryItem::TABLE_BASIC);
    EXPECT_TRUE(Shows(chosen, "In use"));
}

TEST_F(CustomiseOverlayTest, AnAdvertUnlocksEvenWhenItsRewardIsLate) {
    Open();
    const CustomiseSlot& slot = SlotWith("Watch", EInventoryType::WALLPAPER);
    // Both videos are started from the same slot: the one closed early must leave the style locked
    // and its button ready for another try.
    for (const auto outcome : {AdvertOutcome::CLOSED_EARLY, AdvertOutcome::REWARDED_LATE}) {
        PlayerScript::Next(outcome);
        Press(slot, "Watch");
        Wait(6);
        EXPECT_EQ(Shows(slot, "Use"), outcome == AdvertOutcome::REWARDED_LATE);
    }
    Press(slot, "Use");
    // Kept as a value, since the restart replaces the café it was read from.
    const EInventoryItem chosen = Cafe()._pWallPaperItem();
    EXPECT_NE(chosen, EInventoryItem::WALLPAPER_BASIC);
    Restart();
    EXPECT_EQ(Cafe()._pWallPaperItem(), chosen);
}

TEST_F(CustomiseOverlayTest, ASecondFingerAsksForNoSecondAdvert) {
    Open();
    const std::size_t before = Owned(EInventoryType::WALLPAPER, ECafe::VARI_REREDAR);
    const CustomiseSlot* slots[] = {&SlotWith("Watch", EInventoryType::WALLPAPER),
                                    &SlotWith("Watch", EInventoryType::FLOOR)};
    // Both buttons are pressed directly, with no frame in between, as two fingers would do at
    // once. The first press has to win: one wallpaper is gained, and the second press must not
    // cause an error.
    for (const CustomiseSlot* slot : slots) slot->Object().GetBelow<AdButton>()->BtnOnPressed();
    Wait(6);
    EXPECT_EQ(game->log.Count(Log::Level::ERROR), 0);
    EXPECT_EQ(Owned(EInventoryType::WALLPAPER, ECafe::VARI_REREDAR), before + 1);
}

TEST_F(CustomiseOverlayTest, RenamingHasToBeBought) {
    Open();
    // Nothing has granted the right to rename here, so the tap must lead to the shop instead of
    // into the field.
    Tap("Name");
    EXPECT_FALSE(IsSeen("Name"));
    EXPECT_TRUE(IsScreenShowing<ScreenOverlayPremiumShop>());
}

TEST_F(CustomiseOverlayTest, AnyNameIsPlainTextAndSurvivesARestartButABlankOneGivesTheOwnNameBack) {
    // Granted once for all rounds, so it also has to survive the restarts in the loop.
    BuffModifierController::AddBuffModifierByType(GameDefines::EBuffModifierType::MOD_RENAME_CAFE);
    // Read before the first renaming, as this is the name that a blank entry must bring back.
    const std::string own = GameController::_pCurrentCafeData()->_pName();
    // Tags and emoji are kept as typed, 300 letters are cut to 24, and a name that is empty or has
    // only spaces, the wide U+3000 among them, counts as blank.
    const std::pair<std::string, std::string> typedAndKept[] = {{"<sprite=0>~🍔|<#F00>", "<sprite=0>~🍔|<#F00>"},
                                                                {std::string(300, 'W'), std::string(24, 'W')},
                                                                {"", own},
                                                                {" \u3000", own}};
    for (const auto& [typed, kept] : typedAndKept) {
        game->Tap("ScreenLayerMainHUD/Safe/Places/Customise");
        // The field still holds the name from the round before, and the typed text has to stand
        // alone.
        GameRun::Find(Path("Name")).Get<TextField>()->SetText("");
        Tap("Name");
        // The text goes to the field that the tap has just selected. Closing the screen is all
        // that confirms it, so that must be enough to save the name before the restart.
        Input::Feed({.kind = DisplayEvent::Kind::TEXT, .text = typed});
        game->Tap("ScreenOverlayCustomise/Rise/Safe/Close");
        Restart();
        game->GoToCafe();
        EXPECT_EQ(GameController::_pCurrentCafeData()->_pName(), kept);

        game->Tap("ScreenLayerMainHUD/Safe/Places/Menu");
        // The menu has to show the name with its tags made harmless, so that it appears as text
        // and does not change the look of the title.
        EXPECT_EQ(GameRun::TextAt("ScreenOverlayCafeMenu/Rise/Safe/Page/Name"), TextField::WithoutTags(kept));
        game->PressBack();
    }
}

}  // namespace
