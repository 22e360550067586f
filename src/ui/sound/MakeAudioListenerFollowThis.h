#pragma once

#include "platform/object/Component.h"

/// The player hears from where this object is. The one made last wins.
class MakeAudioListenerFollowThis final : public Component {
public:
    void OnCreate() override;

private:
    FIELDS(Component)
};
