#include <gtest/gtest.h>

#include "core/singletons/Facades.h"
#include "core/singletons/SceneObjectReference.h"
#include "core/singletons/Singleton.h"
#include "core/singletons/TovixMonoSingleton.h"
#include "core/singletons/TovixScriptableSingleton.h"
#include "core/singletons/WithInstance.h"
#include "platform/frame/App.h"
#include "platform/object/Registration.h"
#include "platform/scene/Scenes.h"

namespace {

class Jukebox : public TovixMonoSingleton<Jukebox> {
public:
    int initialised = 0;
    int volume = 0;

    void AllowBeingDestroyed() { _allowBeingDestroyed = true; }

protected:
    void OnInitialise() override {
        ++initialised;
        EXPECT_TRUE(_pInstance());  // asking for oneself while being initialised must not start it again
    }
    bool OnResolveSingletonConflict(Jukebox& newcomer) override {
        if (newcomer.volume == 0) return false;
        volume = newcomer.volume;
        SceneObject::Destroy(newcomer);
        return true;
    }

private:
    FIELDS(TovixMonoSingleton<Jukebox>, volume)
};
REGISTER(Jukebox)

/// Asks for the jukebox before that has been created.
class Barmaid final : public Component {
public:
    Ref<Jukebox> jukebox;
    void OnCreate() override { jukebox = Jukebox::_pInstance(); }

private:
    FIELDS(Component)
};
REGISTER(Barmaid)

class Recipe final : public TovixScriptableSingleton<Recipe> {
public:
    int eggs = 0;
    int initialised = 0;

protected:
    void Initialise() override { ++initialised; }

private:
    FIELDS(TovixScriptableSingleton<Recipe>, eggs)
};
REGISTER(Recipe)

class Licence final : public TovixScriptableSingleton<Licence> {
    FIELDS(TovixScriptableSingleton<Licence>)
};
REGISTER(Licence)

class Furniture : public Component {
public:
    bool isDusted = false;
    void OnCreate() override { isDusted = true; }

private:
    FIELDS(Component)
};
REGISTER(Furniture)

class Till final : public WithInstance<Till, Furniture> {
    FIELDS(Furniture)
};
REGISTER(Till)

class MenuBoard final : public WithInstance<MenuBoard, Component, KeepInstance::LAST> {
    FIELDS(Component)
};
REGISTER(MenuBoard)

/// Goes after the till on the same object, and looks whether there is one.
class Cashier final : public Component {
public:
    static inline PerRun<bool> hasLeftTill;
    void OnDestroy() override { hasLeftTill = !Till::_pExists(); }

private:
    FIELDS(Component)
};
REGISTER(Cashier)

class SingletonsTest : public testing::Test {
protected:
    SingletonsTest() { Resources::AddFolder("tests/core/data"); }
    App app;
    LogCapture log;
};

TEST_F(SingletonsTest, FindsTheSceneOneBeforeItsOwnHookAndInitialisesItOnce) {
    ASSERT_TRUE(Scenes::Load("singletons"));
    const Ref<Jukebox> jukebox = Jukebox::_pInstance();
    ASSERT_TRUE(jukebox);
    EXPECT_EQ(jukebox->Name(), "Corner");
    EXPECT_EQ(jukebox->initialised, 1);
    EXPECT_EQ(ObjectRegistry::Find<Barmaid>()->jukebox, jukebox);
    EXPECT_EQ(log.Problems(), "");
}

TEST_F(SingletonsTest, MakesOneThatOutlivesScenes) {
    EXPECT_FALSE(Jukebox::_pExists());
    ASSERT_TRUE(Scenes::Load("empty"));
    const Ref<Jukebox> jukebox = Jukebox::_pInstance();
    EXPECT_EQ(jukebox->Name(), FullTypeName<Jukebox>());
    EXPECT_EQ(jukebox->initialised, 1);
    ASSERT_TRUE(Scenes::Load("empty"));
    EXPECT_EQ(Jukebox::_pInstance(), jukebox);
    EXPECT_TRUE(Jukebox::_pIsInitialised());
}

TEST_F(SingletonsTest, KeepsTheFirstAndRejectsTheSecondWithItsObject) {
    Jukebox& first = SceneObject::Make("First").Add<Jukebox>();
    const Ref<SceneObject> second = SceneObject::Make("Second");
    second->Add<Jukebox>();
    const Ref<SceneObject> resolved = SceneObject::Copy(first.Object());
    app.Frame(0.1);
    EXPECT_FALSE(second);
    EXPECT_FALSE(resolved);
    EXPECT_EQ(Jukebox::_pInstance(), Ref(first));

    first.volume = 7;
    const Ref<SceneObject> dealtWith = SceneObject::Copy(first.Object());
    app.Frame(0.1);
    EXPECT_TRUE(dealtWith && !dealtWith->Get<Jukebox>());
    EXPECT_TRUE(Jukebox::_pIsInitialised());
}

TEST_F(SingletonsTest, IsGoneForGoodUnlessItMayBeDestroyed) {
    Jukebox& first = SceneObject::Make("First").Add<Jukebox>();
    first.AllowBeingDestroyed();
    SceneObject::Destroy(first.Object());
    app.Frame(0.1);
    EXPECT_FALSE(Jukebox::_pExists() || Jukebox::_pIsInitialised());
    const Ref<Jukebox> second = Jukebox::_pInstance();
    ASSERT_TRUE(second);
    EXPECT_EQ(second->initialised, 1);

    SceneObject::Destroy(second->Object());
    app.Frame(0.1);
    EXPECT_FALSE(Jukebox::_pInstance());
    SceneObject::Make("Late").Add<Jukebox>();
    EXPECT_FALSE(Jukebox::_pInstance() || Jukebox::_pExists());
}

TEST_F(SingletonsTest, KnowsTheFirstOrTheLastOneFromItsCreationToItsDestruction) {
    EXPECT_FALSE(Till::_pInstance() || Till::_pExists());  // asking makes none
    Till& first = SceneObject::Make("First").Add<Till>();
    first.Object().Add<Cashier>();
    Till& second = SceneObject::Make("Second").Add<Till>();
    EXPECT_EQ(Till::_pInstance(), Ref(first));
    EXPECT_TRUE(first.isDusted && second.isDusted);

    SceneObject::Destroy(second);
    app.Frame(0.1);
    EXPECT_EQ(Till::_pInstance(), Ref(first));
    SceneObject::Destroy(first.Object());
    app.Frame(0.1);
    EXPECT_TRUE(*Cashier::hasLeftTill);
    Till& third = SceneObject::Make("Third").Add<Till>();
    EXPECT_EQ(Till::_pInstance(), Ref(third));

    SceneObject::Make("Old").Add<MenuBoard>();
    MenuBoard& latest = SceneObject::Make("New").Add<MenuBoard>();
    EXPECT_EQ(MenuBoard::_pInstance(), Ref(latest));
}

TEST_F(SingletonsTest, FindsAssetsByClassThenByListAndMakesMissingOnes) {
    ASSERT_TRUE(Scenes::Load("singletons"));
    const Ref<Recipe> recipe = Recipe::_pInstance();
    EXPECT_EQ(recipe->eggs, 3);  // the first of the two that the scene lists
    EXPECT_EQ(Recipe::_pInstance(), recipe);
    EXPECT_EQ(recipe->initialised, 1);
    EXPECT_EQ(log.Problems(), "");
    EXPECT_TRUE(Licence::_pInstance());
    EXPECT_EQ(log.Count(Log::Level::WARNING, "couldn't be found"), 1);
}

TEST_F(SingletonsTest, FindsSceneObjectsByNameAndKeepsTheFirstHolder) {
    ASSERT_TRUE(Scenes::Load("singletons"));
    EXPECT_EQ(SceneObjectReference::FindSceneObject("Bar")->Name(), "Counter");
    EXPECT_TRUE(SceneObjectReference::FindComponent<Barmaid>("Bar"));
    EXPECT_TRUE(SceneObjectReference::FindComponent<SceneObjectReference>("Bar"));  // not the one that it stands for
    EXPECT_FALSE(SceneObjectReference::FindComponent<Jukebox>("Bar"));
    const SceneObjectReference& bar = *SceneObjectReference::FindComponent<SceneObjectReference>("Bar");
    EXPECT_TRUE(SceneObjectReference::DoesReferenceExactlyMatchType<Barmaid>(bar));
    EXPECT_FALSE(SceneObjectReference::DoesReferenceExactlyMatchType<Component>(bar));
    EXPECT_FALSE(SceneObjectReference::FindSceneObject("bar") || SceneObjectReference::FindSceneObject(""));

    SceneObject& namesake = SceneObject::Copy(*SceneObjectReference::FindSceneObject("Bar"));
    EXPECT_EQ(log.Count(Log::Level::ERROR, "[SceneObjectReference] Already registered reference named 'Bar'"), 1);
    SceneObject::Destroy(namesake);
    app.Frame(0.1);
    EXPECT_TRUE(SceneObjectReference::FindSceneObject("Bar"));
    SceneObject::Destroy(*SceneObjectReference::FindSceneObject("Bar"));
    app.Frame(0.1);
    EXPECT_FALSE(SceneObjectReference::FindSceneObject("Bar"));
}

TEST_F(SingletonsTest, HoldersTakeTheFirstAndFacadesTheLast) {
    Barmaid& anna = SceneObject::Make("Anna").Add<Barmaid>();
    Barmaid& berta = SceneObject::Make("Berta").Add<Barmaid>();
    TovixEngine::Singleton<Barmaid> holder;
    EXPECT_TRUE(!holder.Set(nullptr) && holder.Set(anna) && !holder.Set(berta) && !holder.Unset(berta));
    EXPECT_EQ(holder._pInstance(), Ref(anna));
    holder._pInstance(nullptr);
    EXPECT_FALSE(holder._pExists());

    Facades<Barmaid>::Register(anna);
    EXPECT_EQ(log.Problems(), "");
    Facades<Barmaid>::Register(berta);
    EXPECT_EQ(log.Count(Log::Level::WARNING, "Overwritten pre-existing singleton reference for Barmaid"), 1);
    EXPECT_EQ(Facades<Barmaid>::Instance(), Ref(berta));
    SceneObject::Destroy(berta);
    app.Frame(0.1);
    EXPECT_FALSE(Facades<Barmaid>::Instance());
}

}  // namespace
