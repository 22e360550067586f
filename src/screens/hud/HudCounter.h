#pragma once

#include <vector>

#include "platform/object/Component.h"

class Mask;

/// The life of the things on the HUD's counter. They drop behind it while a sheet is up, and an ornament fills the
/// place of a button that is hidden, so that the others need not move. Where one has gone for good, the place stays
/// empty: a thing without a name would look like a button.
class HudCounter final : public Component {
public:
    struct Ornament {
        Ref<SceneObject> _object, _inPlaceOf;
        RECORD(_object, _inPlaceOf)
    };

    void OnCreate() override;
    void OnLateUpdate() override;

private:
    static bool IsSheetUp();
    void PlaceOrnaments() const;
    void MoveThings();

    std::vector<Ornament> _ornaments;

    /// Each ends at the wood, and holds one thing.
    std::vector<Ref<Mask>> _stands;
    /// 0 on the counter, 1 out of sight.
    float _dropped = 0;

    FIELDS(Component, _ornaments)
};
