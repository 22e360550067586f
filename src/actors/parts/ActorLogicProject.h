#pragma once

#include "actors/parts/ActorLogicBase.h"

namespace TovixActor {

class ActorDataProject;
class ActorVisualProject;

/// The logic part of this game's actors, and the only kind that a BrainProject works for.
class ActorLogicProject : public ActorLogicBase {
public:
    static constexpr char DEBUG_LOG_PREFIX[] = "ActorLogicProject - ";

    Ref<ActorDataProject> _pActorDataProject() const { return _actorDataProject; }

protected:
    void OnCreate() override;

    float _distanceOutOfView = 0;
    Ref<ActorDataProject> _actorDataProject;
    Ref<ActorVisualProject> _actorVisProject;

    FIELDS(ActorLogicBase, _distanceOutOfView)
};

}  // namespace TovixActor
