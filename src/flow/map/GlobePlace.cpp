#include "flow/map/GlobePlace.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(GlobePlace)

void GlobePlace::OnCreate() {
    Component::OnCreate();
    const Quat ground = FromEuler({_on.x, -_on.y, 0});
    const Vec3 outward = ground * -FORWARD;
    const Vec3 up = Normalised(outward + UP * _lean);
    Object().SetLocalPosition(outward * _radius);
    Object().SetLocalRotation(LookRotation(glm::cross(ground * RIGHT, up), up) * FromEuler({0, _on.z, 0}));
}
