/*
 * Writes small scenes, templates and assets as JSON into a temporary folder, loads them through
 * Scenes and Resources, and checks the objects, the order of the hooks and the lines of problems
 * that come of it. The hooks of Lamp append to one shared list, which tests empty again just
 * before the step they watch. Problems land in a LogCapture, where an empty text means that
 * nothing was complained of. A test that needs another scene overwrites the fixture's file before
 * it loads it.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "platform/base/Log.h"
#include "platform/frame/App.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
// Outlives each fixture, because components made from JSON have no way to reach the running test.
// An entry is the hook, a blank and the object's name, so "enable Bulb" tells both.
std::vector<std::string> calls;

class Menu final : public DataAsset {
public:
    int _price = 0;
    // Carries a cycle on purpose: lunch lists dinner, and dinner lists lunch and itself.
    std::vector<Ref<Menu>> _others;
    Ref<SceneObject> _card;
    FIELDS(DataAsset, _price, _others, _card)
};
REGISTER(Menu)

class Lamp final : public Component {
public:
    // Scene files name this handler by its text, as in "Ceiling/Lamp.SwitchTo"; renaming it breaks
    // them without any compile error.
    void SwitchTo(bool isOn) { _isLit = isOn; }
    void OnCreate() override { calls.push_back("create " + Name()); }
    void OnEnable() override { calls.push_back("enable " + Name()); }
    void OnDestroy() override { calls.push_back("destroy " + Name()); }
    bool _isLit = false;
    // Three values tell which layer won: 40 from here, 25 from the lamp template, 60 from the
    // object in the room.
    float _watts = 40;
    FIELDS(Component, _isLit, _watts)
    HANDLERS(SwitchTo)
};
REGISTER(Lamp)

class Switch final : public Component {
public:
    SceneEvent<bool> _onPressed;
    Ref<Lamp> _lamp;
    // The room fills this with a path, a deeper path and ".", which stands for the object that
    // holds the component.
    std::vector<Ref<SceneObject>> _all;
    Ref<Menu> _menu;
    // Filled with "@lamp", which refers to the template itself and not to an object of the scene.
    Ref<SceneObject> _spare;
    FIELDS(Component, _onPressed, _lamp, _all, _menu, _spare)
};
REGISTER(Switch)

constexpr const char* ROOM = R"({ "objects": [
  { "name": "Switch", "at": [1, 2, 3], "turn": [0, 90, 0],
    "Switch": { "_lamp": "Ceiling/Lamp", "_all": ["Ceiling", "Ceiling/Lamp", "."], "_menu": "lunch", "_spare": "@lamp",
                "_onPressed": ["Ceiling/Lamp.SwitchTo"] } },
  { "name": "Ceiling", "scale": 2, "children": [
    { "template": "lamp", "name": "Lamp", "at": [0, 1, 0], "Lamp": { "_watts": 60 }, "change": { "Bulb": { "active": false } } },
    { "template": "lamp", "name": "Spare", "active": false } ] } ] })";

// The members are built before the constructor's body runs, so the app and the log capture exist
// when the folder is handed to Resources. The destructor's body in turn removes the folder while
// both still live.
class SceneTest : public testing::Test {
protected:
    SceneTest() {
        std::filesystem::remove_all(folder);
        Write("scenes/room.json", ROOM);
        Write("scenes/hall.json", R"({"objects": [{"name": "Hall", "Lamp": {}}]})");
        Write("templates/lamp.json", R"({"Lamp": {"_watts": 25}, "children": [{"name": "Bulb", "Lamp": {}}]})");
        Write("assets/lunch.json", R"({"class": "Menu", "_price": 7, "_others": ["dinner"]})");
        Write("assets/dinner.json", R"({"class": "Menu", "_price": 12, "_others": ["lunch", "dinner"]})");
        Resources::AddFolder(folder);
        // The list still holds what the previous test in this process left there.
        calls.clear();
    }
    ~SceneTest() override { std::filesystem::remove_all(folder); }
    // May be called again for the same name: existing folders are accepted, and opening the stream
    // truncates the old text. The stream is a temporary, closed at the end of its statement, so
    // the file is complete before anything loads it.
    void Write(const std::string& name, std::string_view text) const {
        std::filesystem::create_directories((folder / name).parent_path());
        std::ofstream(folder / name, std::ios::binary) << text;  // not Files: nothing here needs to survive a crash
    }

    // The process number keeps test programs that run side by side out of each other's files.
    // Tests within one process share the path, hence the removal before and after each.
    std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("cafe-scene-test-" + std::to_string(getpid()));
    App app;
    LogCapture log;
};

TEST_F(SceneTest, ReadsObjectsTemplatesReferencesHandlersAndAssets) {
    ASSERT_TRUE(Scenes::Load("room"));
    EXPECT_EQ(log.Problems(), "");
    EXPECT_THAT(calls, ElementsAre("create Lamp", "enable Lamp"));  // Bulb and Spare are switched off

    const Ref<Switch> wall = ObjectRegistry::Find<Switch>();
    // The object is turned by 90 about the vertical axis, which takes forward to the right.
    EXPECT_TRUE(IsSamePoint(wall->Object().Forward(), RIGHT));
    ASSERT_TRUE(wall->_lamp);
    EXPECT_EQ(wall->_lamp->_watts, 60);
    // The lamp lies at (0, 1, 0) below Ceiling, whose scale of 2 makes that (0, 2, 0) in the
    // world.
    EXPECT_TRUE(IsSamePoint(wall->_lamp->Position(), {0, 2, 0}));
    EXPECT_EQ(wall->_all.at(2).Get(), &wall->Object());
    // From lunch to dinner and back again has to end at the same object, not at a second reading
    // of the same file.
    EXPECT_EQ(wall->_menu->_others.at(0)->_others.at(0), wall->_menu);
    EXPECT_TRUE(wall->_spare->IsTemplate());

    wall->_onPressed.Raise(true);
    EXPECT_TRUE(wall->_lamp->_isLit);
    // The room switched Bulb off in its own lamp alone. A copy of the template still has it lit up
    // with its parent, and the child's enabling comes last.
    SceneObject::Copy(*wall->_spare).Get<Lamp>();
    EXPECT_EQ(calls.back(), "enable Bulb");
}

TEST_F(SceneTest, OldSceneIsGoneBeforeTheNewOneIsCreated) {
    Scenes::Load("hall");
    SceneObject& guest = SceneObject::Make("Guest");
    ObjectRegistry::KeepForever(guest);
    // Made by code and in no scene file, yet it belongs to the scene that was active and has to go
    // with it.
    SceneObject::Make("Crumb").Add<Lamp>();
    calls.clear();
    Scenes::Load("hall");
    // Both destructions come before the first creation, so hooks of the new scene cannot find
    // objects of the old one.
    EXPECT_THAT(calls, ElementsAre("destroy Hall", "destroy Crumb", "create Hall", "enable Hall"));
    EXPECT_TRUE(ObjectRegistry::FindObject("Guest"));
    // A load that finds no file must leave the present scene standing, which is why Hall is looked
    // up again afterwards.
    EXPECT_FALSE(Scenes::Load("nowhere"));
    EXPECT_TRUE(ObjectRegistry::FindObject("Hall"));
    EXPECT_EQ(log.Problems(), "There is no scene \"nowhere\"\n");

    // An added scene joins the present one without becoming the active one, and unloading it takes
    // its own Switch away.
    EXPECT_TRUE(Scenes::Load("room", Scenes::Mode::ADDED));
    EXPECT_EQ(Scenes::Active(), "hall");
    Scenes::Unload("room");
    EXPECT_FALSE(ObjectRegistry::Find<Switch>());
}

TEST_F(SceneTest, CopiesTakeTheirHandlersAlong) {
    // Desk names Far before Far has been read, so handlers can be resolved only once the whole
    // scene exists.
    Write("scenes/hall.json", R"({"objects": [
      {"name": "Desk", "Switch": {"_onPressed": ["Desk/Lamp.SwitchTo", "Far.SwitchTo"]}, "children": [{"name": "Lamp", "Lamp": {}}]},
      {"name": "Far", "Lamp": {}}]})");
    Scenes::Load("hall");
    SceneObject& copy = SceneObject::Copy(*ObjectRegistry::FindObject("Desk"));
    // A handler inside the copied tree must move to the copy's own Lamp, while one outside it
    // keeps its target. One press therefore lights the copy's lamp and Far, and leaves the lamp
    // below the first Desk dark.
    copy.Get<Switch>()->_onPressed.Raise(true);
    EXPECT_TRUE(copy.GetBelow<Lamp>()->_isLit);
    EXPECT_FALSE(ObjectRegistry::FindObject("Desk/Lamp")->Get<Lamp>()->_isLit);
    EXPECT_TRUE(ObjectRegistry::FindObject("Far")->Get<Lamp>()->_isLit);
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(SceneTest, OnlyWholeTreesOutliveTheirScene) {
    Scenes::Load("hall");
    SceneObject& root = SceneObject::Make("Root");
    SceneObject& child = SceneObject::Make("Child", &root);
    // A child cannot be kept without its root; the refusal names the full path and changes
    // nothing.
    ObjectRegistry::KeepForever(child);
    EXPECT_THAT(log.Problems(), HasSubstr("(Root/Child)"));
    ObjectRegistry::KeepForever(root);
    log.Clear();
    // Its root is kept by now. Whatever this call and the next refused one log is cleared below,
    // so the last check concerns the scene change alone.
    ObjectRegistry::KeepForever(child);
    SceneObject& other = SceneObject::Make("Other");
    // The refusal must not save the parent either: Other is gone after the load.
    ObjectRegistry::KeepForever(SceneObject::Make("Below", &other));
    log.Clear();
    Scenes::Load("hall");
    EXPECT_TRUE(ObjectRegistry::FindObject("Root/Child"));
    EXPECT_FALSE(ObjectRegistry::FindObject("Other"));
    EXPECT_EQ(log.Problems(), "");
}

/// Leaves for another scene from inside one of its hooks.
class Leaver final : public Component {
public:
    std::string _from;
    void OnUpdate() override { Leave("update"); }
    void OnDisable() override { Leave("disable"); }
    void OnDestroy() override { Leave("destroy"); }
    FIELDS(Component, _from)

private:
    void Leave(std::string_view hook) {
        if (_from != hook) return;
        // Emptied before the load, because loading tears this very object down and may run its
        // hooks again. With no name left to match, they return at once and the load is not entered
        // twice.
        _from.clear();
        Scenes::Load("room");
        // Runs after the load has returned, so the component and its name must still be usable
        // while one of its hooks is on the stack.
        calls.push_back("left " + Name());
    }
};
REGISTER(Leaver)

TEST_F(SceneTest, ScenesMayBeLeftFromInsideAHook) {
    for (const char* hook : {"update", "disable", "destroy"}) {
        SCOPED_TRACE(hook);
        Write("scenes/hall.json",
              std::string(R"({"objects": [{"name": "Exit", "Leaver": {"_from": ")") + hook +
                  R"("}, "children": [{"name": "Sign", "Lamp": {}}]}, {"name": "Hall", "Lamp": {}}]})");
        Scenes::Load("hall");
        SceneObject::Make("Crumb").Add<Lamp>();
        calls.clear();
        // The update hook fires by itself in the frame; the other two need their object to be
        // destroyed first.
        if (std::string_view(hook) != "update") SceneObject::Destroy(*ObjectRegistry::FindObject("Exit"));
        app.Frame(0.02);
        EXPECT_EQ(Scenes::Active(), "room");
        EXPECT_TRUE(ObjectRegistry::FindObject("Ceiling/Lamp"));
        for (const char* gone : {"Exit", "Sign", "Hall", "Crumb"})
            EXPECT_FALSE(ObjectRegistry::FindObject(gone)) << gone;
        EXPECT_EQ(std::ranges::count(calls, "left Exit"), 1);
        // Sign lies below Exit, Hall beside it, and Crumb was made by code. Each must be destroyed
        // exactly once, even though one teardown begins inside another.
        for (const char* lamp : {"destroy Sign", "destroy Hall", "destroy Crumb"})
            EXPECT_EQ(std::ranges::count(calls, lamp), 1) << lamp;
        app.Frame(0.02);
    }
}

TEST_F(SceneTest, LoadsInTheBackgroundOneAfterTheOther) {
    const auto broken = Scenes::LoadInBackground("nowhere");
    const auto room = Scenes::LoadInBackground("room");
    const auto hall = Scenes::LoadInBackground("hall", Scenes::Mode::ADDED);
    EXPECT_FALSE(room->IsDone());
    // When room is done, the failed request before it is over and the one after it is still
    // waiting. That shows both the order and that a failure does not block the queue.
    EXPECT_TRUE(app.RunUntil([&] { return room->IsDone(); }, 1));
    EXPECT_TRUE(broken->HasFailed());
    EXPECT_FALSE(hall->IsDone());
    EXPECT_TRUE(app.RunUntil([&] { return hall->IsDone(); }, 1));
    // Hall was added, so the Switch of the room must have survived its load.
    EXPECT_TRUE(ObjectRegistry::Find<Switch>());
    EXPECT_EQ(hall->Progress(), 1);
}

TEST_F(SceneTest, OneLineTellsAMistakeAndTheRestIsRead) {
    // The first text is pasted in after the name of First; the second is a part of the line
    // expected for it.
    const struct {
        const char* object;
        const char* line;
    } cases[] = {
        {R"("Sofa": {})", "There is no component class Sofa"},
        {R"("Lamp": {"_colour": 1})", "There is no such field"},
        {R"("Lamp": {"_watts": "many"})", "a number is wanted, not \"many\""},
        {R"("Lamp": 3)", "an object with its fields is wanted"},
        {R"("Switch": {"_lamp": "Ceiling"})", "There is no Lamp \"Ceiling\""},
        {R"("Switch": {"_menu": "supper"})", "There is no Menu \"supper\""},
        {R"("Switch": {"_onPressed": ["Last.Explode"]})", "There is no handler \"Last.Explode\""},
        {R"("template": "nothing")", "There is no template"},
        {R"("at": [1, 2])", "three numbers are wanted"},
        {R"("active": "no")", "active: true or false is wanted, not \"no\""},
        {R"("Lamp": {"enabled": 0})", "enabled: true or false is wanted, not 0"},
        {R"("children": {"name": "Bulb"})", "children: a list is wanted"},
        {R"("Switch": {"_all": ["Last", "Last"]}, "Switch#1": {"_all": ["First"]})", "Switch#1 is there already"},
        {R"("colour": 1)", "no setting colour"},
        {R"("change": {"Nobody": {}})", "There is no child to change: Nobody"},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(test.object);
        Write("scenes/hall.json",
              std::string(R"({"objects": [{"name": "First", )") + test.object + R"(}, {"name": "Last", "Lamp": {}}]})");
        // Drops the lines of the previous case, so that exactly one line break can be demanded
        // below.
        log.Clear();
        EXPECT_TRUE(Scenes::Load("hall"));
        const std::string problems = log.Problems();
        EXPECT_THAT(problems, HasSubstr(test.line));
        EXPECT_THAT(problems, HasSubstr("hall.json: First"));
        EXPECT_EQ(std::ranges::count(problems, '\n'), 1);
        EXPECT_TRUE(ObjectRegistry::FindObject("Last"));
    }
}

TEST_F(SceneTest, TemplateThatContainsItselfIsAnErrorLine) {
    Write("templates/box.json", R"({"children": [{"template": "box"}]})");
    Resources::AddFolder(folder);
    // The template is still handed out, with the inner box reported instead of being followed for
    // ever.
    EXPECT_TRUE(Resources::Template("box"));
    EXPECT_THAT(log.Problems(), HasSubstr("contains itself"));
}

TEST_F(SceneTest, DamagedFilesNeverCrash) {
    // A fixed seed lets the same build damage the text in the same way on each run. Nothing is
    // asserted: the test fails by crashing.
    std::mt19937 random(5);
    for (int round = 0; round < 1500; ++round) {
        std::string text = ROOM;
        // Counts down to zero inclusive, which makes one to six changes; a 3 gives four.
        for (int change = static_cast<int>(random() % 6); change >= 0; --change) {
            const std::size_t place = random() % text.size();
            switch (random() % 4) {
                case 0:
                    text[place] = static_cast<char>(random());
                    break;
                case 1:
                    text.erase(place, random() % 20);
                    break;
                case 2:
                    text.insert(place, text.substr(random() % text.size(), random() % 40));
                    break;
                default:
                    // The text has nine characters, so the remainder never picks the zero that
                    // ends it.
                    text[place] = "{}[]\",:0-"[random() % 9];
                    break;
            }
            // Erasing may have taken the last character, and the next change would then divide by
            // a size of zero. This leaves the loop over the changes, not the switch.
            if (text.empty()) break;
        }
        Write("scenes/room.json", text);
        Scenes::Load("room");
        app.Frame(0.02);
    }
}

// The three files form a ring: the card's Switch names the menu, the menu names the stand, and the
// stand contains the card. Each round uses names of its own, such as card-menu, so nothing read in
// an earlier round can help.
TEST_F(SceneTest, TemplatesAndAssetsMayNameEachOtherWhicheverIsAskedForFirst) {
    for (const std::string first : {"card", "menu", "stand"}) {
        // Doubled braces come out as single ones, which leaves {0} as the one place filled in.
        const auto named = [&](const char* text) { return fmt::format(fmt::runtime(text), first); };
        Write(named("templates/card-{0}.json"), named(R"({{"Switch": {{"_menu": "menu-{0}"}}}})"));
        Write(named("templates/stand-{0}.json"), named(R"({{"children": [{{"template": "card-{0}"}}]}})"));
        Write(named("assets/menu-{0}.json"), named(R"({{"class": "Menu", "_card": "stand-{0}"}})"));
        Resources::AddFolder(folder);
        if (first != "menu") Resources::Template(first + "-" + first);
        const Ref<Menu> menu = Resources::Asset<Menu>("menu-" + first);
        ASSERT_EQ(log.Problems(), "") << first;
        EXPECT_EQ(menu->_card->Child(0).Get<Switch>()->_menu, menu) << first;
    }
}

TEST_F(SceneTest, ATemplateStaysApartFromTheScene) {
    Write("templates/remote.json", R"({"Switch": {"_lamp": "Hall"}})");
    Scenes::Load("hall");
    const Ref<SceneObject> remote = Resources::Template("remote");
    // Hall does exist in the scene at this moment, but a template may not hold on to it, so the
    // field stays empty and a problem is logged.
    EXPECT_FALSE(remote->Get<Switch>()->_lamp);
    EXPECT_THAT(log.Problems(), HasSubstr("Hall"));

    // Both calls must be without effect: the template stays without a parent and is still there
    // after a frame, in which a delayed destruction would have happened.
    remote->SetParent(ObjectRegistry::FindObject("Hall").Get());
    SceneObject::Destroy(*remote);
    app.Frame(0.02);
    ASSERT_TRUE(remote);
    EXPECT_FALSE(remote->Parent());
    EXPECT_THAT(log.Problems(), HasSubstr("A template cannot be destroyed"));
}

// Leaves its scene while that scene is still being opened, so one load runs inside another.
class Trapdoor final : public Component {
    void OnEnable() override { Scenes::Load("hall"); }
};
REGISTER(Trapdoor)

TEST_F(SceneTest, ASceneThatIsLeftWhileItOpensIsNotAnnounced) {
    Write("scenes/trap.json", R"({"objects": [{"Trapdoor": {}}]})");
    std::vector<std::string> announced;
    Scenes::_OnActiveSceneChanged().Add(Owner(), [&](const std::string& name) { announced.push_back(name); });
    Scenes::Load("trap");
    // The outer load comes back last, yet it must not announce trap, which is no longer there.
    EXPECT_THAT(announced, ElementsAre("hall"));
}
}  // namespace
