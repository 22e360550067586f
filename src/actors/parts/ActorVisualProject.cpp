#include "actors/parts/ActorVisualProject.h"

#include "actors/parts/ActorDataProject.h"
#include "platform/object/Registration.h"
#include "platform/world/Camera.h"

namespace TovixActor {

REGISTER(ActorVisualProject)

void ActorVisualProject::OnCreate() {
    ActorVisualBase::OnCreate();
    _actorDataProject = Get<ActorDataProject>();
}

void ActorVisualProject::UpdateInCameraView() {
    bool isInView = false;
    if (const Ref<Camera> camera = Camera::Main()) {
        const auto isInside = [](float share) { return share >= VIEWPORT_BUFFER && share <= 1 - VIEWPORT_BUFFER; };
        const Vec3 place = camera->ToViewport(_pTargetPos());
        isInView = isInside(place.x) && isInside(place.y) && place.z >= 0;
    }
    _isInCameraViewPart = _isInCameraViewFull = isInView;
}

}  // namespace TovixActor
