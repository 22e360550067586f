#pragma once

#include <optional>

#include "ShowPerson.h"

/// Carries something from its place to where it is wanted, with both hands: food to the tables that wait for it, or
/// always to the same place.
class ShowWaiter final : public ShowPerson {
protected:
    void OnStart() override;

private:
    Routine Work();
    void PlaceHands();

    /// Where the things come from; he looks along z there.
    Vec3 _from{0};
    std::optional<Vec3> _to;
    /// What he carries, and how far from its middle he holds it.
    Ref<SceneObject> _load;
    float _grip = 0.24f;

    FIELDS(ShowPerson, _from, _to, _load, _grip)
};
