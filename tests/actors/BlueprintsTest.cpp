/*
 * Tests how blueprints hand out their values: through inheritance, by type, as arrays, into the
 * members of a behaviour, and from a file with mistakes in it. The fixture looks up two related
 * blueprints from the test data, and the expected numbers are those of that data. Filled is the
 * receiving end, a registered behaviour whose listed fields are set from the properties with
 * matching names.
 */
#include "actors/blueprints/BlueprintExtensions.h"
#include "core/helpers/InvalidValues.h"
#include "platform/object/Registration.h"
#include "tests/actors/ActorsTest.h"

namespace {
using DataBlueprints::BlueprintValue;
using DataBlueprints::DataBlueprint;

// Its defaults differ from what Child holds, so a member that was filled can be told from one left
// alone. Names match without the underscore and with a capital: _flag takes the value of Flag.
class Filled final : public DataBlueprints::DataBlueprintBehaviour {
public:
    int _count = 0;
    float _weight = 0;
    bool _flag = false;
    std::string _friend;
    // One entry longer than the Steps of the blueprint, so a fill that appended or only overwrote
    // the front would show.
    std::vector<int> _steps{1, 2, 3};
    Ref<SceneObject> _remains;

    FIELDS(DataBlueprintBehaviour, _count, _weight, _flag, _friend, _steps, _remains)
};
REGISTER(Filled)

std::vector<std::string> NamesOf(const DataBlueprint::Properties& properties) {
    std::vector<std::string> names;
    for (const auto* property : properties) names.push_back(property->_pName());
    return names;
}

class BlueprintsTest : public ActorsTest {
protected:
    const Ref<DataBlueprint> child = BlueprintManager::GetBlueprint("Child");
    const Ref<DataBlueprint> grandparent = BlueprintManager::GetBlueprint("Grandparent");
};
}  // namespace

TEST_F(BlueprintsTest, InheritsWhatItDoesNotDeclare) {
    EXPECT_EQ(child->GetInt("Count"), 3);
    EXPECT_EQ(child->GetFloat("Weight"), 2.5f);
    EXPECT_FALSE(child->GetProperty("Weight", false));
    EXPECT_EQ(child->GetPropertyByObjectMemberName("_flag", true)->_pName(), "Flag");
    EXPECT_FALSE(child->GetPropertyByObjectMemberName("", true));

    // With true, a name declared at several levels is listed once for each, ancestors first, so
    // Count appears twice. With false, only the later Count is left, which moves it from first to
    // fourth place.
    const auto once = NamesOf(child->GetAllProperties(false)), all = NamesOf(child->GetAllProperties(true));
    EXPECT_THAT(std::span(once).first(5), ElementsAre("Weight", "Empty", "Flag", "Count", "Friend"));
    EXPECT_THAT(std::span(all).first(5), ElementsAre("Count", "Weight", "Empty", "Flag", "Count"));

    // The owner is the topmost ancestor that declares the name; for an unknown name it is the
    // blueprint that was asked.
    EXPECT_EQ(child->GetRootPropertyOwner("Count"), grandparent);
    EXPECT_EQ(child->GetRootPropertyOwner("Nothing"), child);
    EXPECT_TRUE(child->HasBlueprintAsAncestor(child) && child->HasBlueprintAsAncestor(grandparent));
    EXPECT_FALSE(grandparent->HasBlueprintAsAncestor(child));
    EXPECT_FALSE(BlueprintManager::GetBlueprint("Orphan")->GetParent());
    // Names are case-sensitive, and a failed lookup here gives null without logging a problem.
    EXPECT_FALSE(BlueprintManager::GetBlueprint("child"));
}

TEST_F(BlueprintsTest, WhatIsMissingOrOfAnotherTypeReadsAsInvalid) {
    // Numbers are not converted: a float read as an int gives the same kind of marker as a missing
    // property.
    EXPECT_EQ(child->GetInt("Weight"), 9898989);
    // Floats of this size lie 8 apart; this one is a multiple of 8 and so can be compared exactly.
    EXPECT_EQ(child->GetFloat("Count"), 98989896.0f);
    EXPECT_EQ(child->GetString("Nothing"), "INVALID");
    EXPECT_EQ(child->GetString("Friend"), "INVALID");
    // A failed read gives false here, which the caller cannot tell from a stored false.
    EXPECT_FALSE(child->GetBool("Count"));
    EXPECT_TRUE(child->GetBool("Flag"));
    std::string text = "old";
    EXPECT_TRUE(child->TryGetString("Empty", text));
    EXPECT_EQ(text, "");
    EXPECT_EQ(child->GetBlueprint("Friend"), child->GetParent());
    EXPECT_FALSE(child->GetBlueprint("Stranger"));
    // The property exists but holds a null reference, so std::get succeeds and only the reference
    // is empty.
    EXPECT_FALSE(std::get<Ref<SceneObject>>(child->GetProperty("Pathless", false)->_pValue()));
}

TEST_F(BlueprintsTest, ArraysAndSingleValuesAreNotTakenForEachOther) {
    // Compared to the letter, so the spelling and the double space must match the logged text.
    const std::string isArray = "[DataBlueprintPropery] Using _pValue when property is array.  Use _pValues instead";
    int number = 0;
    EXPECT_FALSE(child->TryGetInt("Steps", number));
    // A failed try overwrites the caller's variable with the marker instead of leaving the 0.
    EXPECT_EQ(number, InvalidValues::INVALID_INT);
    EXPECT_EQ(child->GetString("Words"), "");
    EXPECT_FALSE(child->GetProperty("Count", false)->_pValues());
    TakeLog(
        Log::Level::ERROR,
        {isArray, isArray, "[DataBlueprintPropery] Using _pValues when property is not array.  Use _pValue instead"});

    // One vector starts too short and one too long; both must end up with exactly the two steps
    // and none of the nines.
    for (const std::size_t length : {0, 5}) {
        std::vector<BlueprintValue> values(length, 9);
        child->GetProperty("Steps", false)->GetValues(values, true);
        EXPECT_TRUE(values == std::vector<BlueprintValue>({4, 5}));
    }
}

TEST_F(BlueprintsTest, FillsTheMembersThatMatch) {
    Filled& filled = SceneObject::Make("Filled").Add<Filled>();
    // Assigning the blueprint fills the members at once, without a frame in between.
    filled._pBlueprint(child);
    EXPECT_TRUE(filled._pHasBlueprintBehaviourInitialised());
    EXPECT_EQ(filled._count, 3);
    EXPECT_EQ(filled._weight, 2.5f) << "a whole number does not fit it";
    EXPECT_TRUE(filled._flag);
    // Friend links to a blueprint, which GetString refuses, but a string member receives the name
    // of that blueprint.
    EXPECT_EQ(filled._friend, "Parent");
    EXPECT_THAT(filled._steps, ElementsAre(4, 5));
    EXPECT_EQ(filled._remains, Resources::Template("remains"));
    EXPECT_TRUE(DataBlueprints::BlueprintExtensions::HasAllPropertiesOfBlueprint(filled, grandparent));
    EXPECT_FALSE(DataBlueprints::BlueprintExtensions::HasAllPropertiesOfBlueprint(filled, child));

    // An unknown name logs an error and keeps the blueprint that was set before.
    filled._pBlueprintName("Nobody");
    EXPECT_EQ(filled._pBlueprint(), child);
    filled._pBlueprintName("");
    DataBlueprints::BlueprintExtensions::SetValuesFromBlueprint(filled, filled._pBlueprint());
    EXPECT_EQ(filled._count, 3);
    TakeLog(Log::Level::ERROR, {"Blueprint \"Nobody\" not found!", "Blueprint is null!"});
}

TEST_F(BlueprintsTest, AComponentIsFilledAtTheMomentThatItsSceneNames) {
    using enum TovixEngine::EInitializeType;
    // Each row gives the moment, the count right after activation, and the count one frame later.
    // START, for example, still shows 0 at first and 3 after the frame, while MANUAL stays at 0.
    for (const auto& [moment, atOnce, later] : {std::tuple(AWAKE, 3, 3), {START, 0, 3}, {MANUAL, 0, 0}}) {
        SceneObject& object = SceneObject::Make("Filled");
        // Inactive while the component is added, so that the name and the moment are in place
        // before activation can act on them.
        object.SetActive(false);
        Filled& filled = object.Add<Filled>();
        // The addresses are untyped, so each cast must name the field's real type.
        const ClassInfo& info = *ClassInfo::Of(filled);
        *static_cast<std::string*>(info.Field("_blueprintName")->address(&filled)) = "Child";
        *static_cast<TovixEngine::EInitializeType*>(info.Field("_initialisationType")->address(&filled)) = moment;
        object.SetActive(true);
        EXPECT_EQ(filled._count, atOnce);
        Frames();
        EXPECT_EQ(filled._count, later);
    }
}

TEST_F(BlueprintsTest, CirclesAndMistakesInTheFileAreToldAndTheRestWorks) {
    const auto manager = Resources::Asset<BlueprintManager>("faulty-blueprints");
    for (const char* text : {"Egg.Size", "Egg.Shell"}) EXPECT_EQ(log.Count(Log::Level::ERROR, text), 1) << text;
    EXPECT_EQ(log.Count(Log::Level::ERROR, "inherits from itself"), 2);
    // The provoked errors have been counted; left in the log, they would fail the test in the
    // fixture's destructor.
    log.Clear();

    const auto& list = *static_cast<DataBlueprints::DataBlueprintList*>(
        ClassInfo::Of(*manager)->Field("_blueprintList")->address(manager.Get()));
    const Ref<DataBlueprint> chick = list.GetBlueprint("Chick");
    EXPECT_EQ(chick->GetInt("Legs"), 2);
    // A stored 0 differs from a missing property: Yolks exists, while Wings gives the marker and
    // is absent from the list below.
    EXPECT_EQ(chick->GetInt("Yolks"), 0);
    EXPECT_EQ(chick->GetInt("Wings"), InvalidValues::INVALID_INT);
    EXPECT_THAT(NamesOf(chick->GetAllProperties(true)), ElementsAre("Legs", "Yolks"));
}
