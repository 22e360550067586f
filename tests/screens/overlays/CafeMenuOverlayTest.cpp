/*
 * Checks the café's menu overlay against what the inventory says is discovered. Dishes are
 * researched until a chosen count is reached, then the menu is opened from the HUD and its cards,
 * stars and texts are compared with values worked out from the size of the menu. Another test
 * watches the cards move into place when an opening follows one that was cut short.
 */
#include <algorithm>

#include "economy/inventory/InventoryController.h"
#include "economy/inventory/ResearchController.h"
#include "gamedata/CafeData.h"
#include "gamedata/CafeMenuItem.h"
#include "platform/ui/Image.h"
#include "screens/overlays/cafe/CafeItemCard.h"
#include "screens/overlays/cafe/ScreenOverlayCafeMenu.h"
#include "tests/screens/overlays/OverlayTest.h"

namespace {

class CafeMenuOverlayTest : public OverlayTest {
protected:
    CafeMenuOverlayTest() : OverlayTest("ScreenOverlayCafeMenu/Rise/Safe/Page") {}

    /// A letter for each card: d for a drink, f for food, ? for a hidden one.
    std::string Cards() const {
        std::string letters;
        for (const Ref<CafeItemCard>& card : GameRun::Find(Path("List/Cards")).Object().GetAllBelow<CafeItemCard>()) {
            // The background tells the kind of dish, and any other sprite counts as hidden. The
            // name has to be visible for exactly those cards that are not hidden.
            const Sprite& face = card->Object().Find("Card/Field")->Get<Image>()->GetSprite();
            letters += face == Sprite::Named("field drink") ? 'd' : face == Sprite::Named("field food") ? 'f' : '?';
            EXPECT_EQ(card->Object().Find("Card/Name")->IsActiveInScene(), letters.back() != '?');
        }
        return letters;
    }
    int Stars() const {
        const auto images = GameRun::Find(Path("Rating/Stars")).Object().GetAllBelow<Image>();
        // The sprite is compared as well as the name, so an image called "Earned" that shows
        // something else is not counted.
        return static_cast<int>(std::ranges::count_if(images, [](const Ref<Image>& image) {
            return image->Name() == "Earned" && image->GetSprite() == Sprite::Named("star");
        }));
    }
};

TEST_F(CafeMenuOverlayTest, CardsRiseIntoTheirPlacesAlsoAfterAnOpeningThatWasCutShort) {
    const auto heightInHolder = [&] {
        return UiRect::Of(*GameRun::Find(Path("List/Cards")).Object().Children().front()->Find("Card"))
            .AnchoredPosition()
            .y;
    };
    // The first opening is left after 0.25 seconds. The second must start again from -24, not from
    // where the first one stopped, and has a full second to reach 0.
    for (const double seconds : {0.25, 1.0}) {
        ScreenBaseProject::CloseAllOverlayScreens();
        TryShowOverlay<ScreenOverlayCafeMenu>();
        EXPECT_NEAR(heightInHolder(), -24, 0.01);
        Wait(seconds);
    }
    EXPECT_NEAR(heightInHolder(), 0, 0.01);
}

TEST_F(CafeMenuOverlayTest, FollowsWhatIsDiscovered) {
    const auto cafe = GameDefines::ECafe::VARI_REREDAR;
    const int all = static_cast<int>(CafeData::LoadCafeData(cafe)->_pMenuData().size());
    const int first = InventoryController::GetNumInventoryMenuItems(cafe);
    // A quarter and a half of the menu, rounded up. With 30 dishes the second star needs 33 / 4 =
    // 8 and the third 31 / 2 = 15, so the middle case stands at 14, one dish short.
    const int forSecondStar = (all + 3) / 4, forThirdStar = (all + 1) / 2;
    const struct {
        int dishes, stars;
        std::string missing, bonus, nextBonus;
    } cases[] = {{first, 1, std::to_string(forSecondStar - first) + " more dishes until the next star", "+0% earnings",
                  "+25% earnings"},
                 {forThirdStar - 1, 2, "1 more dish until the next star", "+25% earnings", "+50% earnings"},
                 {all, 5, "Every dish discovered!", "+100% earnings", "+100% earnings"}};
    for (const auto& menu : cases) {
        SCOPED_TRACE(menu.dishes);
        // Dishes are only ever added, so the cases have to be in rising order. The ASSERT ends the
        // test when research is refused, where the loop would otherwise never finish.
        while (InventoryController::GetNumInventoryMenuItems(cafe) < menu.dishes) {
            ASSERT_TRUE(ResearchController::_pInstance()->ResearchFoodItemImmediately());
        }
        game->Tap("ScreenLayerMainHUD/Safe/Places/Menu");
        // The stars are not there at once; they are awarded during the 1.5 seconds that follow.
        EXPECT_EQ(Stars(), 0);
        Wait(1.5);
        EXPECT_EQ(Stars(), menu.stars);
        EXPECT_EQ(Text("Count"), "Discovered " + std::to_string(menu.dishes) + "/" + std::to_string(all));
        EXPECT_EQ(Text("Rating/Missing"), menu.missing);
        EXPECT_EQ(Text("Rating/Bonus/Text"), menu.bonus);
        EXPECT_EQ(Text("Rating/Next bonus"), menu.nextBonus);
        const std::string cards = Cards();
        EXPECT_EQ(cards.substr(menu.dishes), std::string(all - menu.dishes, '?'));
        // Since 'd' sorts before 'f', sorted letters mean drinks before food: "ddff" passes, "dfd"
        // does not. A '?' sorts before both, so a hidden card among the discovered ones fails as
        // well.
        EXPECT_TRUE(std::ranges::is_sorted(cards.substr(0, menu.dishes)) && cards[0] == 'd') << cards;

        game->PressBack();
        EXPECT_FALSE(IsSeen("List"));
        EXPECT_TRUE(CameraController::_pCanPanAndZoom());
    }
}

}  // namespace
