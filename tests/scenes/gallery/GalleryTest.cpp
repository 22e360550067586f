/*
 * Drives the gallery scenes with fed input and hand-run frames, and checks what the controls then
 * show. The fixture loads a scene, runs one frame and has helpers that find objects by path and
 * touch them; a second fixture loads the list scene and presses keys instead. Time passes in the
 * frames that a test asks for, so movements and clips can be checked at known moments. A test also
 * fails if the log has gathered problems by its end.
 */
#include <gmock/gmock.h>

#include "platform/animation/ClipPlayer.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/ui/Button.h"
#include "platform/ui/ButtonLook.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/ScrollView.h"
#include "platform/ui/Slider.h"
#include "platform/ui/TextField.h"
#include "platform/ui/Toggle.h"
#include "tests/scenes/gallery/viewer/FocusPage.h"

class GalleryTest : public testing::Test {
protected:
    explicit GalleryTest(const char* scene = "gallery") {
        Screen::Set({1080, 1920});
        Resources::AddFolder("tests/scenes/gallery");
        Scenes::Load(scene);
        app.Frame(0.02);
    }
    // Runs while the app and the log are both still alive, so it covers the loading of the scene
    // and the whole test, but not the app's own destruction.
    ~GalleryTest() override { EXPECT_EQ(log.Problems(), ""); }

    static SceneObject& Find(std::string_view path) {
        for (const Ref<SceneObject>& root : ObjectRegistry::Current().Roots()) {
            if (const Ref<SceneObject> found = root->Find(path)) return *found;
        }
        throw std::runtime_error("There is no " + std::string(path));
    }
    static SceneObject& OnPage(const std::string& path) { return Find("Scroll/Pages/" + path); }
    // Objects further down the page lie outside the screen, where a touch would miss them. The
    // frame afterwards lets the scrolled layout settle before anybody asks for a position.
    void GoToPage(const char* name) {
        const Ref<ScrollView> view = ObjectRegistry::Find<ScrollView>();
        view->SetNormalisedPosition(view->PositionOf(*OnPage(name).Get<UiRect>()));
        app.Frame(0.02);
    }
    static Vec2 MiddleOf(const SceneObject& object) {
        const Rect rect = object.Get<UiRect>()->ScreenRect();
        // Rectangles count y from the bottom of the screen, input from the top: a rectangle at y
        // 100 with height 50 on a screen of 1920 has its middle at 1920 - 100 - 25 = 1795.
        return {rect.x + rect.width / 2, Screen::Size().y - rect.y - rect.height / 2};
    }
    void Touch(Vec2 from, Vec2 to) {
        // Down, move and up get a frame each, so that the controls see them as separate steps.
        // Equal points leave out the move, which makes it a tap.
        Input::Feed({.kind = DisplayEvent::Kind::POINTER_DOWN, .position = from});
        app.Frame(0.02);
        if (from != to) {
            Input::Feed({.kind = DisplayEvent::Kind::POINTER_MOVE, .position = to});
            app.Frame(0.02);
        }
        Input::Feed({.kind = DisplayEvent::Kind::POINTER_UP, .position = to});
        app.Frame(0.02);
    }
    void Tap(const SceneObject& object) { Touch(MiddleOf(object), MiddleOf(object)); }

    // Declared before the app, so that it is there when the app is created and outlives it.
    LogCapture log;
    App app;
};

TEST_F(GalleryTest, WindowsOpenAndClose) {
    GoToPage("Windows");
    for (const auto& [button, window, close] :
         {std::tuple{"Open popup", "Popup", "Window/Rail/Close"}, {"Open sheet", "Sheet", "Rise/Counter/Close"}}) {
        SceneObject& object = Find(window);
        EXPECT_FALSE(object.IsActive());
        Tap(OnPage(std::string("Windows/") + button));
        EXPECT_TRUE(object.IsActive()) << window;
        // The opening clip must be over after a second, before the close button is tapped.
        app.RunFor(1);
        EXPECT_FALSE(object.Get<ClipPlayer>()->IsPlaying());
        Tap(*object.Find(close));
        EXPECT_FALSE(object.IsActive()) << window;
    }
}

TEST_F(GalleryTest, ControlsDoWhatAFingerSays) {
    GoToPage("Windows");
    SceneObject& tabs = OnPage("Windows/Tabs");
    const auto isOn = [&](int tab) { return tabs.Children()[static_cast<std::size_t>(tab)]->Get<Toggle>()->IsOn(); };
    EXPECT_TRUE(isOn(0));
    Tap(*tabs.Children()[3]);
    EXPECT_TRUE(isOn(3) && !isOn(0));

    const Ref<Slider> volume = ObjectRegistry::Find<Slider>();
    const Vec2 knob = MiddleOf(*volume->Object().Find("Knob"));
    Touch(knob, knob - Vec2(volume->Rectangle().Width() / 2, 0));
    EXPECT_NEAR(volume->Value(), 0.2f, 0.01f);

    const Ref<TextField> name = ObjectRegistry::Find<TextField>();
    Tap(name->Object());
    Input::Feed({.kind = DisplayEvent::Kind::TEXT, .text = " é"});
    app.Frame(0.02);
    EXPECT_EQ(name->Text(), "Sunny Bun é");

    // A drag upwards by 500 pixels brings the page to its end, which is position 0.
    Touch({540, 1300}, {540, 800});
    EXPECT_LT(ObjectRegistry::Find<ScrollView>()->VerticalPosition(), 0.01f);
}

TEST_F(GalleryTest, AButtonLooksLikeWhatItCanDo) {
    SceneObject& button = OnPage("Controls/Too dear");
    const Ref<RichText> word = button.Find("Content/Word")->Get<RichText>();
    const Ref<Image> tag = button.Find("Content/Tag")->Get<Image>();
    EXPECT_EQ(tag->GetSprite().Name(), "tag oat");
    const Colour before = word->GetColour();

    // It shakes, and comes back to its place.
    const float place = button.Position().x;
    Tap(button);
    float most = 0;
    // Looks at ten frames, 0.2 seconds in all, and keeps the greatest distance, because a shaking
    // button may cross its own place in any single frame.
    for (int i = 0; i < 10; ++i) {
        app.Frame(0.02);
        most = std::max(most, std::abs(button.Position().x - place));
    }
    EXPECT_GT(most, 0);
    app.RunFor(0.5);
    EXPECT_NEAR(button.Position().x, place, 1e-4f);

    // The tag and the word follow the face of the button, and they do so in the next frame, not at
    // once.
    button.Get<Image>()->SetSprite(Sprite::Named("button honey"));
    app.Frame(0.02);
    EXPECT_EQ(tag->GetSprite().Name(), "tag honey");
    EXPECT_NE(word->GetColour(), before);

    // While it is locked the button keeps the oat tag and the first colour of the word, whatever
    // face it is given. Unlocking brings out the pistachio face without another frame.
    ButtonLook::SetLocked(*button.Get<Button>(), true);
    button.Get<Image>()->SetSprite(Sprite::Named("button pistachio"));
    app.Frame(0.02);
    EXPECT_EQ(tag->GetSprite().Name(), "tag oat");
    EXPECT_EQ(word->GetColour(), before);
    ButtonLook::SetLocked(*button.Get<Button>(), false);
    EXPECT_EQ(tag->GetSprite().Name(), "tag pistachio") << "the face that it was given while it was locked";
}

/// Translations are longer than the English words.
TEST_F(GalleryTest, TextsHalfAsLongAgainStayOnTheirPictures) {
    const std::vector<Ref<RichText>> texts = OnPage("Controls").GetAllBelow<RichText>();
    for (const Ref<RichText>& text : texts)
        text->SetText(text->Text() + text->Text().substr(0, text->Text().size() / 2));
    app.Frame(0.02);
    for (const Ref<RichText>& text : texts) {
        const Ref<Image> picture = text->Object().GetAbove<Image>();
        // Texts without a picture above them, or on the page's background, have no edge that they
        // must keep to.
        if (!picture || picture->Object().Name() == "Background") continue;
        const Rect inner = text->Rectangle().ScreenRect(), outer = picture->Rectangle().ScreenRect();
        EXPECT_GE(inner.x, outer.x) << text->Object().Path() << ": " << text->Text();
        EXPECT_LE(inner.x + inner.width, outer.x + outer.width) << text->Object().Path() << ": " << text->Text();
    }
    // A price tag is a picture, too: it stays on its button.
    for (const Ref<Button>& button : OnPage("Controls").GetAllBelow<Button>()) {
        const Ref<SceneObject> tag = button->Object().Find("Content/Tag");
        if (!tag) continue;
        EXPECT_LE(tag->Get<UiRect>()->Width(), button->Rectangle().Width()) << button->Object().Name();
    }
}

// Copies and plays whatever the kit holds without looking at the result: a part that cannot load
// shows up as a problem in the log, which the fixture checks at the end.
TEST_F(GalleryTest, EveryPartOfTheKitLoads) {
    int count = 0;
    for (const std::string& name : Resources::Names(Resources::Kind::TEMPLATE)) {
        if (name.find("kit/") == std::string::npos) continue;
        ++count;
        const Ref<SceneObject> made = SceneObject::Copy(*Resources::Template(name), &Find("Scroll"));
        for (const Ref<ClipPlayer>& player : made->GetAllBelow<ClipPlayer>()) player->Play();
    }
    // Without this the test would pass even if no name matched the filter and nothing had been
    // loaded.
    EXPECT_GT(count, 30);
    for (const auto& [clip, object] : {std::pair{"GenericPopup_Out", "Popup"}, {"sheet-out", "Sheet"}}) {
        Find(object).SetActive(true);
        Find(object).Get<ClipPlayer>()->Play(clip);
    }
    app.RunFor(0.5);
}

class GalleryListTest : public GalleryTest {
protected:
    GalleryListTest() : GalleryTest("gallery-list") {}

    /// Answers what has the focus then.
    std::string Press(const char* key, int times = 1) {
        // The 0.2 seconds after a press outlast the page's glide of 0.15 seconds, so the list has
        // come to rest before the next key.
        for (int i = 0; i < times; ++i) {
            Input::Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = key});
            Input::Feed({.kind = DisplayEvent::Kind::KEY_UP, .key = key});
            app.RunFor(0.2);
        }
        // Needs a focus on something with a text below it, which holds as soon as an arrow key has
        // found a target.
        return ObjectRegistry::Find<FocusPage>()->Focus()->Object().GetBelow<RichText>()->Text();
    }
};

TEST_F(GalleryListTest, ArrowKeysReachTheLastOfTenThousandRows) {
    EXPECT_EQ(Press("Down", 30), "Order 31");
    EXPECT_EQ(Press("Up"), "Order 30");
    EXPECT_EQ(Press("Right"), "5,000");
    EXPECT_EQ(Press("Down", 2), "Last");
    Press("Return");
    // Either of the last two rows may be the nearest to the button. Two presses down suit both:
    // from 9,999 the first one arrives, and the second must not lead away.
    EXPECT_THAT(Press("Left"), testing::AnyOf("Order 9,999", "Order 10,000"));
    EXPECT_EQ(Press("Down", 2), "Order 10,000");
    // Rows are used again while scrolling, so a handful of targets serves ten thousand orders.
    EXPECT_LE(Find("List").GetAllBelow<FocusTarget>(SceneObject::Which::ALL).size(), 20u);
}
