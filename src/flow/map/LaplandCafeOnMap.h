#pragma once

#include "platform/object/Component.h"

/// Takes the seasonal café's marker off the globe while its event does not run.
class LaplandCafeOnMap final : public Component {
public:
    void OnCreate() override;

private:
    FIELDS(Component)
};
