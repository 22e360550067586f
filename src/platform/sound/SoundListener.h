#pragma once

#include "platform/object/Component.h"

/// The ears of the player. Of several that are on, the one switched on last hears.
class SoundListener final : public Component {
public:
    void OnEnable() override;
    void OnLateUpdate() override;
    void OnDisable() override;

    /// After whatever moves the object.
    static constexpr int LATE_ORDER = 1000;

private:
    void Refresh() const;

    FIELDS(Component)
};
