#pragma once

#include "actors/parts/ActorVisualBase.h"

namespace TovixActor {

class ActorDataProject;

/// The visual part of this game's actors: in view while its aim point is well inside the main camera's picture.
class ActorVisualProject : public ActorVisualBase {
public:
    static constexpr char DEBUG_LOG_PREFIX[] = "ActorVisualProject - ";
    /// The share of the picture, along each edge, that does not count.
    static constexpr float VIEWPORT_BUFFER = 0.15f;

protected:
    void OnCreate() override;
    void UpdateInCameraView() override;

    Ref<ActorDataProject> _actorDataProject;

    FIELDS(ActorVisualBase)
};

}  // namespace TovixActor
