/*
 * Sends real drags and taps through the UI test fixture and checks which widget reacts: the strip
 * or the list around it, a link within a text, or an advert button that may be locked. Widgets are
 * laid out first and a frame is run, then the gesture follows and scroll positions or callbacks
 * are compared.
 */
#include "platform/scene/Resources.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "services/ads/InterstitialAdController.h"
#include "tests/platform/ui/UiTest.h"
#include "ui/widgets/AdButton.h"
#include "ui/widgets/ButtonCanvasFader.h"
#include "ui/widgets/HyperlinkHandler.h"
#include "ui/widgets/NestedScrollRect.h"

namespace {
using InputWidgetsTest = UiTest;

TEST_F(InputWidgetsTest, AStripHandsOnlyMostlyVerticalDragsToItsList) {
    auto& list = Make<ScrollView>("List", {0, 0, 1000, 1000});
    list.SetContent(Box("Rows", {0, 0, 1000, 5000}, list.Object()));
    auto& strip = Make<NestedScrollRect>("Strip", {0, 0, 1000, 900}, list.Content()->Object());
    strip.SetContent(Box("Slots", {0, 0, 5000, 900}, strip.Object()));
    strip.SetHorizontal(true);
    strip.SetVertical(false);

    // A diagonal drag still belongs to the strip; the list gets the drag only when it is clearly
    // steeper, as with 50 across and 300 along.
    const std::pair<Vec2, bool> cases[] = {{{-300, -50}, false}, {{-300, -300}, false}, {{-50, -300}, true}};
    for (const auto& [way, movesList] : cases) {
        // Back to the left end and the top, so a vertical position below 1 or a horizontal one
        // above 0 can only come from this drag.
        list.SetNormalisedPosition({0, 1});
        strip.SetNormalisedPosition({0, 1});
        app.Frame(0.02);
        Drag({600, 600}, Vec2(600, 600) + way);
        EXPECT_EQ(list.VerticalPosition() < 1, movesList) << way.x << " " << way.y;
        EXPECT_EQ(strip.HorizontalPosition() > 0, !movesList) << way.x << " " << way.y;
    }
}

TEST_F(InputWidgetsTest, OnlyAPressOnALinkIsHandedOn) {
    auto& text = Make<RichText>("Text", {0, 0, 1000, 100});
    text.SetText("plain words before <link=terms>the words of a link</link>");
    text.SetTakesPresses(true);
    std::string pressed;
    text.Object().Add<TovixEngine::HyperlinkHandler>()._OnHandleLink.Add(text,
                                                                         [&](const std::string& id) { pressed += id; });
    app.Frame(0.02);
    Tap({400, 50});
    EXPECT_EQ(pressed, "");
    Tap({650, 50});
    EXPECT_EQ(pressed, "terms");
}

TEST_F(InputWidgetsTest, AnAdvertButtonNeedsAVideoUnlessAdvertsWereRemoved) {
    SceneObject& object = SceneObject::Copy(*Resources::Template("watch-button"), &canvas->Object());
    log.Clear();  // the text table complains of a device without a language
    object.Add<ButtonCanvasFader>();
    AdButton& button = *object.Get<AdButton>();
    int presses = 0;
    button._OnPressed.Add(button, [&] { ++presses; });
    const auto press = [&] {
        app.Frame(0.02);
        const Rect place = object.Get<UiRect>()->ScreenRect();
        // Aims near a corner instead of the middle, so the outer parts of the button must take the
        // press too. The y is turned over because the rect and the tap count it from opposite
        // edges of the 1920 high screen.
        Tap({place.x + place.width * 0.9f, 1920 - place.y - place.height * 0.1f});
    };
    const auto saysFree = [&] { return object.Find("Content/Free word")->IsActive(); };

    press();
    EXPECT_FALSE(saysFree());
    button._pForceFreeForFtue(true);
    // Forcing the free wording changes the label alone: the button stays faded at 0.5 and takes no
    // press.
    press();
    EXPECT_TRUE(saysFree());
    EXPECT_EQ(presses, 0);
    EXPECT_EQ(object.Get<CanvasGroup>()->Alpha(), 0.5f);

    // Undone first, so that the free wording below can only come from the removed adverts.
    button._pForceFreeForFtue(false);
    InterstitialAdController::RemoveAds();
    press();
    EXPECT_TRUE(saysFree());
    EXPECT_FALSE(object.Find("Content/Tag/Icon")->IsActive());
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(object.Get<CanvasGroup>()->Alpha(), 1);
}
}  // namespace
