#pragma once

#include "platform/object/Component.h"

/// Times the filling of components from their blueprints. It keeps copies of a template below itself, and shows a panel
/// for their number, the number of rounds and the result.
class DataBlueprintsTestRig final : public Component {
public:
    // Pixels.
    static constexpr float LINE_HEIGHT = 90;
    static constexpr float COLUMN_WIDTH_1 = 240;
    static constexpr float COLUMN_WIDTH_2 = 300;
    static constexpr float UI_SCALE = 3;

    /// Instead of those that it has.
    void CreateObjects(int numToCreate);
    /// Answers the whole milliseconds that it took.
    int RunTest(int numIterations);

protected:
    void OnCreate() override;
    void OnGui() override;

private:
    /// A template with a TestDataBlueprintBehaviour.
    Ref<SceneObject> _dbb;
    int _numObjects = 10;
    int _numTestIterations = 1;
    int _lastTestTime = 0;

    FIELDS(Component, _dbb, _numObjects, _numTestIterations, _lastTestTime)
};
