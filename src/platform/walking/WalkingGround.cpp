#include "platform/walking/WalkingGround.h"

#include "platform/base/PerRun.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/walking/WalkingArea.h"
#include "platform/walking/WalkingObstacle.h"

REGISTER(WalkingGround)

namespace {
PerRun<std::vector<Ref<WalkingGround>>> grounds;

std::vector<NavigationShape> ShapesOfTheScene() {
    std::vector<NavigationShape> shapes;
    for (const Ref<WalkingArea>& area : ObjectRegistry::FindAll<WalkingArea>())
        if (area->IsEnabled()) shapes.push_back(area->Shape());
    for (const Ref<WalkingObstacle>& obstacle : ObjectRegistry::FindAll<WalkingObstacle>())
        if (obstacle->IsEnabled()) shapes.push_back(obstacle->Shape());
    return shapes;
}
}  // namespace

Ref<WalkingGround> WalkingGround::Active() { return grounds->empty() ? Ref<WalkingGround>() : grounds->back(); }

void WalkingGround::OnEnable() { grounds->push_back(this); }

void WalkingGround::OnStart() {
    if (_mesh.IsEmpty()) Rescan();
}

void WalkingGround::OnDisable() { std::erase(*grounds, Ref<WalkingGround>(this)); }

void WalkingGround::Rescan() {
    _mesh = NavigationMesh({.personRadius = _personRadius, .stepHeight = _stepHeight});
    _mesh.Rescan(ShapesOfTheScene());
}

void WalkingGround::Update(const NavigationBox& box) {
    if (_mesh.IsEmpty()) return Rescan();
    _mesh.Update(box, ShapesOfTheScene());
}
