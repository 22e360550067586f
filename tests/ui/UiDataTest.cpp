/*
 * Tests the shared interface data and the helpers around it. UIData answers through static methods
 * from the one copy of the "ui-data" template in the scene, so the tests differ in whether that
 * copy exists, is alone or is doubled. The others check how a scroll view is centred on an
 * element, and where a texture gets its picture from.
 */
#include <gmock/gmock.h>

#include "online/InternetTime.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/object/SceneObject.h"
#include "platform/scene/Resources.h"
#include "platform/services/Device.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/ScrollView.h"
#include "ui/ResourceLoadedTexture.h"
#include "ui/UIData.h"
#include "ui/UIExtensions.h"

namespace {
// Nothing has been copied into the scene, so the answers must be empty ones, a fully clear colour
// among them, and not a crash.
TEST(UiDataTest, AnswersNothingWithoutData) {
    App app;
    EXPECT_EQ(UIData::_pMoneyPrefix(), (Colour{0, 0, 0, 0}));
    EXPECT_FALSE(UIData::GetMoneySprite(true));
    EXPECT_FALSE(UIData::GetUpgradeIcon(GameDefines::EAreaUpgradeType::SEAT));
}

TEST(UiDataTest, ShippedOneHasAPictureForEverything) {
    App app;
    LogCapture log;
    SceneObject::Copy(*Resources::Template("ui-data"));
    for (const auto& member : TableOf<GameDefines::EAreaUpgradeType>().Members()) {
        const auto type = static_cast<GameDefines::EAreaUpgradeType>(member.value);
        // Checked both ways: members with a negative value must have no picture, all others must
        // have one.
        EXPECT_EQ(static_cast<bool>(UIData::GetUpgradeIcon(type)), member.value >= 0) << member.text;
    }
    for (const auto& member : TableOf<GameDefines::EBuffModifierType>().Members()) {
        const auto type = static_cast<GameDefines::EBuffModifierType>(member.value);
        EXPECT_EQ(static_cast<bool>(UIData::GetModIcon(type)), member.value >= 0) << member.text;
    }
    EXPECT_TRUE(UIData::GetButtonSpriteInactiveSolid());
    Device::Current().region = "GB";
    EXPECT_EQ(UIData::GetLogoSprite(), UIData::_pLogoCafe());
    // In small letters, unlike "GB" above: the case of the region must not matter here.
    Device::Current().region = "us";
    EXPECT_EQ(UIData::GetLogoSprite(), UIData::_pLogoDiner());
    EXPECT_EQ(log.Problems(), "");

    // The second copy has to remove itself with a message, while the first goes on answering.
    SceneObject::Copy(*Resources::Template("ui-data"));
    app.Frame(0.1);
    EXPECT_EQ(log.Problems(), "UIData - Already exists, deleting this duplicate: ui-data\n");
    EXPECT_TRUE(UIData::GetMoneySprite(true));
}

TEST(UiExtensionsTest, ScrollsElementsToTheMiddle) {
    App app;
    Canvas& canvas = SceneObject::Make("Canvas").Add<Canvas>();
    UiRect& view = SceneObject::Make("View", &canvas.Object()).Add<UiRect>();
    view.SetSize({400, 400});
    ScrollView& scroll = view.Object().Add<ScrollView>();
    UiRect& content = SceneObject::Make("Content", &view.Object()).Add<UiRect>();
    content.SetSize({400, 2000});
    scroll.SetContent(content);
    UiRect& item = SceneObject::Make("Item", &content.Object()).Add<UiRect>();
    item.SetSize({100, 100});
    item.SetAnchoredPosition({200, -1000});  // from the upper left corner
    app.Frame(0.1);

    // The content is 1600 taller than the view. The item's middle lies 1000 down and should be 200
    // down in the view, so 800 of 1600 are scrolled, which is 0.5.
    UIExtensions::ScrollToCenterVertical(scroll, item);
    app.Frame(0.1);
    EXPECT_NEAR(scroll.VerticalPosition(), 0.5f, 1e-3f);
    // The item is 100 high, so its edge lies 50 from its middle, and the middle must be at the
    // view's centre.
    EXPECT_NEAR(item.BoundsIn(view.Object()).y + 50, 0, 0.5f);
    // Centring this one would take 1980 - 200 = 1780, more than the 1600 there are, so the view
    // stops at the lower end, position 0.
    item.SetAnchoredPosition({200, -1980});
    UIExtensions::ScrollToCenterVertical(scroll, item);
    EXPECT_EQ(scroll.VerticalPosition(), 0);

    // Content as high as the view leaves no distance to divide by; the answer must be 0.
    content.SetSize({400, 400});
    EXPECT_EQ(UIExtensions::NormalizeScrollDistance(scroll, 1, 50), 0);
}

TEST(ResourceLoadedTextureTest, PrefersThePictureThatItWasGiven) {
    App app;
    LogCapture log;
    using TovixEngine::ResourceLoadedTexture;
    const Sprite coin = Sprite::Named("coin");
    // "money" is only a name here: the given sprite wins, and the name is looked up when there is
    // none.
    EXPECT_EQ((ResourceLoadedTexture{"money", coin}._pTexture()), coin);
    EXPECT_EQ((ResourceLoadedTexture{"coin", {}}._pTexture()), coin);
    const ResourceLoadedTexture missing{"no such picture", {}};
    // Having a name is enough to be valid, even if no picture is found for it, and the failed
    // search must not be logged as a problem.
    EXPECT_TRUE(missing._pIsValid() && !missing._pTexture());
    EXPECT_FALSE(ResourceLoadedTexture()._pIsValid());
    EXPECT_EQ(log.Problems(), "");
}
}  // namespace
