/*
 * Works the blueprint rig's scene as a person would, by clicks and typed text, and checks what
 * reaches the samples. The fixture sets the screen, loads the scene and runs a frame before each
 * test; after that, Feed and Click pass events through Input. Two tests call the rig directly
 * instead, to read its log lines and its timing.
 */
#include <gmock/gmock.h>

#include "debug/blueprints/DataBlueprintsTestRig.h"
#include "debug/blueprints/TestDataBlueprintBehaviour.h"
#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/io/DateTime.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"

namespace {
class BlueprintRigTest : public testing::Test {
protected:
    BlueprintRigTest() {
        // The click positions in the tests count on this size.
        Screen::Set({1080, 1920});
        Resources::AddFolder("tests/scenes/debug");
        Scenes::Load("blueprint-rig");
        app.Frame(0.02);
    }
    static auto Samples() { return ObjectRegistry::FindAll<TestDataBlueprintBehaviour>(); }
    // The frame after each event lets it take effect before the next, so a click's press and
    // release fall into different frames.
    void Feed(DisplayEvent event) {
        Input::Feed(event);
        app.Frame(0.02);
    }
    void Click(Vec2 position) {
        Feed({.kind = DisplayEvent::Kind::POINTER_DOWN, .position = position});
        Feed({.kind = DisplayEvent::Kind::POINTER_UP, .position = position});
    }

    LogCapture log;
    App app;
};
}  // namespace

TEST_F(BlueprintRigTest, ANewSampleLogsItsLookUps) {
    const Ref<DataBlueprintsTestRig> rig = ObjectRegistry::Find<DataBlueprintsTestRig>();
    // Drops what loading the scene has logged, since the list below must match line for line.
    log.Clear();
    rig->CreateObjects(1);
    rig->Object().Add<TestDataBlueprintBehaviour>();
    std::vector<std::string> texts;
    for (const Log::Line& line : log.Lines()) texts.push_back(line.text);
    EXPECT_THAT(texts, testing::ElementsAre("9898989", "9.89899E+07", "7", "2.5", "INVALID", "bun", "True", "bun",
                                            "Blueprint is null!"));
}

TEST_F(BlueprintRigTest, TheButtonFillsMembersOfEveryType) {
    using testing::ElementsAre;
    const TestDataBlueprintBehaviour& sample = *Samples().back();
    // Shows that the 7 found after the click comes from the button.
    EXPECT_EQ(sample._int1, 0);
    log.Clear();
    Click({100, 220});

    EXPECT_EQ(std::tie(sample._float1, sample._float2, sample._int1, sample._string1, sample._bool1),
              std::tuple(1.5f, 2.5f, 7, "bun", true));
    EXPECT_EQ(sample._texture1.Name(), "coin");
    EXPECT_EQ(sample._audio1.name, "POP");
    EXPECT_THAT(sample._floatList1, ElementsAre(3, 4.5f));
    EXPECT_THAT(sample._stringList1, ElementsAre("salt", "pepper"));
    EXPECT_THAT(sample._boolArray1, ElementsAre(true, false));
    // An empty entry keeps its place in the list instead of being skipped.
    EXPECT_THAT(sample._prefabList1, ElementsAre(Resources::Template("debug-lawn"), Ref<SceneObject>()));
    EXPECT_THAT(sample._textureArray1, ElementsAre(sample._texture1, Sprite()));
    EXPECT_EQ(sample._audioList1.at(1).name, "");
    EXPECT_TRUE(!sample._blueprint1 && sample._blueprintArray1.empty());
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(BlueprintRigTest, OnlyAnotherNumberMakesNewSamples) {
    const auto before = Samples();
    EXPECT_EQ(before.size(), 10u);
    Click({300, 40});
    EXPECT_TRUE(Input::IsTextWanted());
    for (const char* text : {"x", " "}) Feed({.kind = DisplayEvent::Kind::TEXT, .text = text});
    // Compares the samples themselves, so ten new ones in place of the old would fail as well.
    EXPECT_EQ(Samples(), before);
    Feed({.kind = DisplayEvent::Kind::TEXT, .text = "2"});
    // Fits a field that read 10 and now has a 2 behind it: 102 in total, not 2 more.
    EXPECT_EQ(Samples().size(), 102u);
    Feed({.kind = DisplayEvent::Kind::KEY_DOWN, .key = "Return"});
    EXPECT_FALSE(Input::IsTextWanted());

    Click({300, 40});
    // The rig goes while its field has the focus; the wish for text must go with it.
    SceneObject::Destroy(ObjectRegistry::Find<DataBlueprintsTestRig>()->Object());
    for (int i = 0; i < 3; ++i) app.Frame(0.02);
    EXPECT_FALSE(Input::IsTextWanted()) << "the field has gone";
}

TEST_F(BlueprintRigTest, TheTimeIsInWholeMilliseconds) {
    // Each look at the clock moves it on by 27000 ticks of 100 ns, or 2.7 ms. The result of 2
    // shows that the fraction is cut off, not rounded.
    DateTime::UseClock([now = DateTime::Of(2024, 5, 1)]() mutable { return now += TimeSpan(27000); });
    EXPECT_EQ(ObjectRegistry::Find<DataBlueprintsTestRig>()->RunTest(1), 2);
}
