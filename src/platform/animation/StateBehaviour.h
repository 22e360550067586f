#pragma once

#include "platform/object/DataAsset.h"

class Animator;

/// What happens when a state machine leaves a state: an asset that states name. It is shared, so it keeps nothing.
class StateBehaviour : public DataAsset {
public:
    /// Once for each time that the state is left by a transition. Not when the animator's object is switched off.
    virtual void OnStateExit(Animator& /*animator*/) {}

    FIELDS(DataAsset)
};
