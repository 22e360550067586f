/*
 * Measures how long it takes to fill a number of template copies from their blueprints, and shows
 * the controls for it. A change to the object count rebuilds the copies at once, whereas the
 * iteration count is only used when the button starts RunTest.
 */
#include "debug/blueprints/DataBlueprintsTestRig.h"

#include <ranges>
#include <utility>

#include "actors/blueprints/BlueprintExtensions.h"
#include "debug/blueprints/TestDataBlueprintBehaviour.h"
#include "platform/io/DateTime.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Gui.h"

REGISTER(DataBlueprintsTestRig)

namespace {
constexpr long long TICKS_IN_A_MILLISECOND = 10000;

/// A row with a label and a field. Answers whether another number was typed.
bool EditNumber(float y, std::string_view label, int& number) {
    using Rig = DataBlueprintsTestRig;
    Gui::Label({0, y, Rig::COLUMN_WIDTH_1, Rig::LINE_HEIGHT}, label);
    const std::string text =
        Gui::TextField({Rig::COLUMN_WIDTH_1, y, Rig::COLUMN_WIDTH_2, Rig::LINE_HEIGHT}, NumberText::Of(number));
    // Text that is not a number keeps the old value. With 10 in the field, "12" stores 12 and
    // answers true, while "abc" leaves 10 and answers false.
    const int typed = NumberText::ToInt(text).value_or(number);
    return std::exchange(number, typed) != typed;
}
}  // namespace

void DataBlueprintsTestRig::OnCreate() {
    Component::OnCreate();
    CreateObjects(_numObjects);
}

void DataBlueprintsTestRig::CreateObjects(int numToCreate) {
    // The old copies go first, so a count of zero or less just empties the rig.
    for (const auto& old : Object().GetAllBelow<TestDataBlueprintBehaviour>()) SceneObject::Destroy(old->Object());
    for (int i = 0; i < numToCreate; ++i) SceneObject::Copy(*_dbb, &Object());
}

int DataBlueprintsTestRig::RunTest(int numIterations) {
    const DateTime start = DateTime::UtcNow();
    const auto components = Object().GetAllBelow<TestDataBlueprintBehaviour>();
    for (int i = 0; i < numIterations; ++i) {
        for (const auto& component : std::views::reverse(components)) {
            const Ref<DataBlueprints::DataBlueprint> blueprint = component->_pBlueprint();
            // Both ways of filling, by name and by hand, are timed together, as is the search for
            // the components above.
            DataBlueprints::BlueprintExtensions::SetValuesFromBlueprint(*component, blueprint);
            component->SetValues(blueprint);
        }
    }
    // The division drops fractions: 25000 ticks give 2 ms, and a run shorter than 1 ms shows 0, so
    // quick fills need more iterations.
    return SaturatingCast<int>((DateTime::UtcNow().Ticks() - start.Ticks()) / TICKS_IN_A_MILLISECOND);
}

void DataBlueprintsTestRig::OnGui() {
    Component::OnGui();
    if (EditNumber(0, "Objects:", _numObjects)) CreateObjects(_numObjects);
    EditNumber(LINE_HEIGHT, "Iterations:", _numTestIterations);
    if (Gui::Button({0, 2 * LINE_HEIGHT, COLUMN_WIDTH_1 + COLUMN_WIDTH_2, LINE_HEIGHT}, "Test"))
        _lastTestTime = RunTest(_numTestIterations);
    Gui::Label({0, 3 * LINE_HEIGHT, COLUMN_WIDTH_1, LINE_HEIGHT}, NumberText::Of(_lastTestTime) + "ms");
}
