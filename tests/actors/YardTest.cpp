#include <set>

#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Scenes.h"
#include "tests/actors/ActorsTest.h"
#include "tests/scenes/actors/cast/Fighter.h"

namespace {
class YardTest : public testing::Test {
protected:
    YardTest() {
        Resources::AddFolder("tests/scenes/actors");
        Scenes::Load("yard");
    }
    ~YardTest() override {
        app.Shutdown();
        EXPECT_EQ(log.Problems(), "");
    }

    static Ref<Fighter> Find(std::string_view path) { return ObjectRegistry::FindObject(path)->Get<Fighter>(); }
    bool Reaches(Ref<Fighter> fighter, Vec3 place) {
        return app.RunUntil([&] { return glm::distance(fighter->_pPosition(), place) < 0.15f; }, 10);
    }

    LogCapture log;
    App app;
};
}  // namespace

TEST_F(YardTest, TheGuardLeavesItsRoundForABurglarAndComesBack) {
    const Ref<Fighter> guard = Find("Guard"), burglar = Find("Burglar/Body");
    const auto corner = [&](int index) { return guard->Path()->GetNode(index)->_pWorldPos(); };
    for (const int index : {0, 1, 2}) ASSERT_TRUE(Reaches(guard, corner(index))) << index;
    EXPECT_FALSE(guard->_pHasTarget());

    ASSERT_TRUE(app.RunUntil([&] { return guard->_pIsAttacking(); }, 10));
    EXPECT_LE(glm::distance(guard->_pPosition(), burglar->_pPosition()), 1.7f);
    ASSERT_TRUE(app.RunUntil([&] { return !burglar; }, 10));

    app.RunFor(0.5);
    EXPECT_EQ(guard->_pBrain()->GetCurrentBehaviourIdFromType(eBType::MOVE), eBehaviourCore::RETURN_HOME);
    for (const int index : {0, 1, 2, 3, 0}) ASSERT_TRUE(Reaches(guard, corner(index))) << index;
}

TEST_F(YardTest, EachCookDealsWithAnotherThief) {
    std::vector<std::pair<Ref<Fighter>, Vec3>> cooks;
    for (const Ref<Fighter>& cook : ObjectRegistry::FindObject("Kitchen")->GetAllBelow<Fighter>())
        cooks.emplace_back(cook, cook->_pPosition());
    const Ref<Fighter> thieves[] = {Find("Thief 1/Body"), Find("Thief 2/Body"), Find("Thief 3/Body")};

    EXPECT_TRUE(app.RunUntil(
        [&] {
            std::set<int> attacked;
            for (const auto& [cook, post] : cooks) {
                if (cook->_pIsAttacking()) attacked.insert(cook->_pBrain()->_pIdActorBestTarget());
            }
            return attacked.size() == 3;
        },
        20));
    app.RunFor(10);
    for (const Ref<Fighter>& thief : thieves) EXPECT_FALSE(thief);
    for (const auto& [cook, post] : cooks) EXPECT_THAT(cook->_pPosition(), IsAt(post));
}
