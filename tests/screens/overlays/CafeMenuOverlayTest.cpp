#include <algorithm>

#include "economy/inventory/InventoryController.h"
#include "economy/inventory/ResearchController.h"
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
            const Sprite& face = card->Object().Find("Card/Field")->Get<Image>()->GetSprite();
            letters += face == Sprite::Named("field drink") ? 'd' : face == Sprite::Named("field food") ? 'f' : '?';
            EXPECT_EQ(card->Object().Find("Card/Name")->IsActiveInScene(), letters.back() != '?');
        }
        return letters;
    }
    int Stars() const {
        const auto images = GameRun::Find(Path("Rating/Stars")).Object().GetAllBelow<Image>();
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
    for (const double seconds : {0.25, 1.0}) {
        ScreenBaseProject::CloseAllOverlayScreens();
        TryShowOverlay<ScreenOverlayCafeMenu>();
        EXPECT_NEAR(heightInHolder(), -24, 0.01);
        Wait(seconds);
    }
    EXPECT_NEAR(heightInHolder(), 0, 0.01);
}

TEST_F(CafeMenuOverlayTest, FollowsWhatIsDiscovered) {
    const struct {
        int dishes, stars;
        const char *missing, *bonus, *nextBonus;
    } cases[] = {{2, 1, "3 more dishes until the next star", "+0% earnings", "+25% earnings"},
                 {9, 2, "1 more dish until the next star", "+25% earnings", "+50% earnings"},
                 {20, 5, "Every dish discovered!", "+100% earnings", "+100% earnings"}};
    for (const auto& menu : cases) {
        SCOPED_TRACE(menu.dishes);
        while (InventoryController::GetNumInventoryMenuItems(GameDefines::ECafe::VARI_REREDAR) < menu.dishes) {
            ASSERT_TRUE(ResearchController::_pInstance()->ResearchFoodItemImmediately());
        }
        game->Tap("ScreenLayerMainHUD/Safe/Places/Menu");
        EXPECT_EQ(Stars(), 0);
        Wait(1.5);
        EXPECT_EQ(Stars(), menu.stars);
        EXPECT_EQ(Text("Count"), "Discovered " + std::to_string(menu.dishes) + "/20");
        EXPECT_EQ(Text("Rating/Missing"), menu.missing);
        EXPECT_EQ(Text("Rating/Bonus/Text"), menu.bonus);
        EXPECT_EQ(Text("Rating/Next bonus"), menu.nextBonus);
        const std::string cards = Cards();
        EXPECT_EQ(cards.substr(menu.dishes), std::string(20 - menu.dishes, '?'));
        EXPECT_TRUE(std::ranges::is_sorted(cards.substr(0, menu.dishes)) && cards[0] == 'd') << cards;

        game->PressBack();
        EXPECT_FALSE(IsSeen("List"));
        EXPECT_TRUE(CameraController::_pCanPanAndZoom());
    }
}

}  // namespace
