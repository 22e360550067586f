/*
 * Checks how scenes are loaded, replaced, added, cleared and read from bundles, with small JSON
 * scenes written anew for each test. The fixture writes the scenes and collects callers' notes; a
 * test asks for a load, drives frames until the answer comes and then looks in the registry for
 * the object named "In " plus the scene's name. Loads go through the static DefaultSceneLoader or
 * through a SceneLoader component whose fields are set before the load is asked for. A note proves
 * that a caller was answered, not that its scene was loaded.
 */
#include "online/SceneLoader.h"

#include "OnlineTest.h"
#include "core/startup/InitialisationFacade.h"
#include "core/startup/InitialisationObject.h"
#include "online/DefaultSceneLoader.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"
#include "platform/world/WorldView.h"

using testing::ElementsAre;
using testing::IsEmpty;

/// Takes five frames to start.
class SlowStarter final : public InitialisationObject {
protected:
    void startInitialising() override { _currentState = InitialisationState::INITIALISING; }
    InitialisationState updateInitialisation() override {
        // The count rises before the comparison, so updates one to four report INITIALISING and
        // the fifth FINISHED.
        return ++_frames < 5 ? InitialisationState::INITIALISING : InitialisationState::FINISHED;
    }

private:
    int _frames = 0;

    FIELDS(InitialisationObject)
};
REGISTER(SlowStarter)

namespace {

class SceneLoaderTest : public OnlineTest {
protected:
    SceneLoaderTest() {
        for (const char* name : {"A", "B", "C"}) WriteScene(name, "");
        // The added text starts with a comma because WriteScene puts it right after the "name"
        // member of the same object.
        WriteScene("Slow", R"(, "SlowStarter": {})");
        Resources::AddFolder(game);
    }
    void WriteScene(const std::string& name, std::string_view more) {
        Files::Write(game / "scenes" / (name + ".json"),
                     fmt::format(R"({{"objects": [{{"name": "In {}" {}}}]}})", name, more));
    }
    Callback<> Note(std::string what) {
        // The callback holds a bare pointer to the fixture and has no owner, so it must not run
        // after the test has ended.
        return Callback<>::Unowned([this, what] { notes.push_back(what); });
    }

    const Files::Path game = device / "game";
    std::vector<std::string> notes;
};

TEST_F(SceneLoaderTest, ReplacesTheSceneAndTellsOnce) {
    // Refused requests drop their callback: "never" must be missing from the notes at the end of
    // the test.
    EXPECT_FALSE(DefaultSceneLoader::LoadLevel("", true, false, true, Note("never")));
    EXPECT_FALSE(DefaultSceneLoader::ReloadLevel(Note("never")));
    EXPECT_TRUE(DefaultSceneLoader::LoadLevel("A", true, false, true, Note("A")));
    app->Frame(0.01);
    EXPECT_THAT(notes, IsEmpty());
    EXPECT_TRUE(RunUntil([&] { return !notes.empty(); }));
    EXPECT_TRUE(ObjectRegistry::FindObject("In A"));
    EXPECT_TRUE(SceneLoader::IsSceneLoadedLast("A"));

    // With false as the fourth argument a scene that is already there is not loaded again. The
    // call returns false, yet the caller is still told.
    EXPECT_FALSE(DefaultSceneLoader::LoadLevel("A", true, false, false, Note("A is there")));
    // These flags add B beside A and finish before the call returns, so the next line needs no
    // frame in between.
    EXPECT_TRUE(DefaultSceneLoader::LoadLevel("B", false, true, true, Note("B")));
    EXPECT_TRUE(SceneLoader::IsSceneLoaded("A") && SceneLoader::IsSceneLoadedLast("B"));
    EXPECT_TRUE(DefaultSceneLoader::LoadLevel("A", false, true, true));
    EXPECT_TRUE(SceneLoader::IsSceneLoadedLast("A"));
    EXPECT_TRUE(DefaultSceneLoader::ClearScene(false, Note("clear")));
    // Clearing takes away both copies of A as well as B, and it has told its caller by the time it
    // returns.
    EXPECT_FALSE(ObjectRegistry::FindObject("In A") || ObjectRegistry::FindObject("In B") ||
                 SceneLoader::IsSceneLoaded("B"));
    EXPECT_THAT(notes, ElementsAre("A", "A is there", "B", "clear"));
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(SceneLoaderTest, WaitsForTheJobsOfTheNewScene) {
    DefaultSceneLoader::LoadLevel("Slow", true, false, true, Note("loaded"));
    // The last argument makes the answer wait for the initialisation jobs, here the five updates
    // of SlowStarter. Asking twice for the same scene must still leave one SlowStarter, and both
    // callers are answered in order.
    DefaultSceneLoader::LoadLevel("Slow", true, false, true, Note("ready"), true);
    RunUntil([&] { return notes.size() == 2; });
    EXPECT_THAT(notes, ElementsAre("loaded", "ready"));
    EXPECT_EQ(ObjectRegistry::FindAll<SlowStarter>().size(), 1u);
    EXPECT_TRUE(InitialisationFacade::_pInstance()->_pHasFinished());
    EXPECT_EQ(ObjectRegistry::FindObject("In Slow")->Get<SlowStarter>()->_pInitialisationState(),
              InitialisationState::FINISHED);
}

TEST_F(SceneLoaderTest, DoesNotCallAMissingSceneLoaded) {
    SceneLoader& loader = SceneObject::Make("Loader").Add<SceneLoader>();
    for (const bool isAsync : {false, true}) {
        // Starts empty, so that "not answered yet" differs from "answered false"; an empty
        // optional does not equal false below.
        std::optional<bool> result;
        loader.levelName = "Missing";
        loader.loadAsync = isAsync;
        log.Clear();
        // True means only that the attempt was taken on. That the scene is missing comes later,
        // through the callback.
        EXPECT_TRUE(loader.AttemptLoadLevel(Callback<bool>(loader, [&](bool isLoaded) { result = isLoaded; })));
        RunUntil([&] { return result.has_value(); });
        EXPECT_EQ(result, false);
        EXPECT_FALSE(SceneLoader::IsSceneLoaded("Missing"));
        EXPECT_EQ(log.Count(Log::Level::ERROR), 1);
    }
    // This callback carries no result, so its caller is told even though nothing could be loaded.
    DefaultSceneLoader::LoadLevel("Missing", true, false, true, Note("told"));
    EXPECT_TRUE(RunUntil([&] { return !notes.empty(); }));
}

TEST_F(SceneLoaderTest, TellsEachCallerOfItsOwnScene) {
    SceneLoader& loader = SceneObject::Make("Loader").Add<SceneLoader>();
    const auto load = [&](const std::string& name) {
        loader.levelName = name;
        loader.AttemptLoadLevel(Callback<bool>(loader, [this, name](bool isLoaded) {
            // An answer of true is not enough: the scene's own object must exist at that moment,
            // or the note says "overtaken".
            notes.push_back(name + (isLoaded && ObjectRegistry::FindObject("In " + name) ? " loaded" : " overtaken"));
        }));
    };
    load("A");
    load("B");  // before the first has begun
    EXPECT_TRUE(RunUntil([&] { return loader.isLoading(); }));
    load("C");  // while the other is on its way
    EXPECT_TRUE(RunUntil([&] { return notes.size() == 3; }));
    EXPECT_THAT(notes, ElementsAre("A overtaken", "B overtaken", "C loaded"));
    // Runs on after the last answer, so that an overtaken load which still arrived late would show
    // up in the checks below.
    app->RunFor(0.1);
    EXPECT_TRUE(SceneLoader::IsSceneLoadedLast("C"));
    EXPECT_TRUE(ObjectRegistry::FindObject("In C"));
}

TEST_F(SceneLoaderTest, GivesTheLoadingScreenTwoFramesFirst) {
    SceneLoader& loader = SceneObject::Make("Loader").Add<SceneLoader>();
    loader.levelName = "A";
    loader.AttemptLoadLevel({});
    app->Frame(0.01);
    // The first frame after the request must not begin the load; the second does.
    EXPECT_FALSE(loader.isLoading());
    app->Frame(0.01);
    EXPECT_TRUE(loader.isLoading());
}

TEST_F(SceneLoaderTest, AnOvertakenCallerMayBeginAnotherLoad) {
    int arrivals = 0;
    Scenes::_OnActiveSceneChanged().Add(Owner(), [&](const std::string&) { ++arrivals; });
    // The request for B overtakes A, and A's answer then asks for C, so a new load begins while an
    // older one is being dropped.
    DefaultSceneLoader::LoadLevel("A", true, false, true, Callback<>::Unowned([this] {
                                      DefaultSceneLoader::LoadLevel("C", true, false, true, Note("C"));
                                  }));
    DefaultSceneLoader::LoadLevel("B", true, false, true, Note("B"));
    app->RunFor(0.5);
    EXPECT_THAT(notes, ElementsAre("B", "C"));
    EXPECT_EQ(Scenes::Active(), "C");
    // B was told too but never became the active scene: the one change counted here is the arrival
    // of C.
    EXPECT_EQ(arrivals, 1);
}

TEST_F(SceneLoaderTest, FreesTheModelsThatTheNewSceneDoesNotShow) {
    WriteScene("Park", R"(, "ModelRenderer": {"_model": "bin"})");
    // The constructor added the folder before Park was written, so it is added again.
    Resources::AddFolder(game);
    SceneLoader& loader = SceneObject::Make("Loader").Add<SceneLoader>();
    loader.levelName = "Park";
    // Without forcing, the second pass would find Park already loaded and have nothing to do.
    loader.forceLoadIfAlreadyLoaded = loader._isClearResourcesOnLoadComplete = true;
    for (const bool isAsync : {false, true}) {
        for (const char* model : {"bin", "bush"}) WorldView::Models().Get(model);
        loader.loadAsync = isAsync;
        loader.AttemptLoadLevel({});
        app->RunFor(0.5);
        // Of the two models fetched above, "bin" is used by Park's renderer and stays, while
        // "bush" is freed.
        EXPECT_EQ(WorldView::Models().LoadedCount(), 1);
    }
}

TEST_F(SceneLoaderTest, ReadsScenesFromBundles) {
    SceneLoader& loader = SceneObject::Make("Loader").Add<SceneLoader>();
    loader.levelName = "Extra";
    loader.assetbundle = true;
    loader.OnStartInitialising();
    // With no bundle file in place the first update already reports FINISHED, so a missing bundle
    // does not hold up the start.
    EXPECT_EQ(loader.OnUpdateInitialising(), InitialisationState::FINISHED);

    Files::Write(loader.persistantFilePath(), R"({"objects": [{"name": "In Extra"}]})");
    loader.OnStartInitialising();
    EXPECT_TRUE(RunUntil([&] { return loader.OnUpdateInitialising() == InitialisationState::FINISHED; }));
    EXPECT_TRUE(ObjectRegistry::FindObject("In Extra")) << log.Problems();
    EXPECT_TRUE(SceneLoader::IsSceneLoadedLast("Extra"));
    // A bundle's scene can be loaded and current without joining the scenes that can be loaded by
    // name.
    EXPECT_FALSE(Scenes::CanLoad("Extra"));
}

}  // namespace
