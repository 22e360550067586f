#pragma once

#include "actors/brain/BrainActorBase.h"

namespace TovixActor {

class ActorLogicProject;

/// The brain of this game's actors. It leaves the turning to them, and stays inert in an actor of any other class.
class BrainProject : public BrainActorBase {
public:
    BrainProject(Ref<ActorLogicBase> owner, Ref<DataBlueprints::DataBlueprint> blueprint);

    Ref<ActorLogicProject> _pOwnerProject() const;

protected:
    void UpdateDefaultLookDirection() override {}
};

}  // namespace TovixActor
