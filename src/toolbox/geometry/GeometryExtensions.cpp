#include "toolbox/geometry/GeometryExtensions.h"

#include "core/maths/MathHelper.h"
#include "platform/input/Screen.h"
#include "platform/object/SceneObject.h"
#include "platform/world/Camera.h"
#include "platform/world/ModelRenderer.h"
#include "platform/world/ModelTheme.h"
#include "platform/world/WorldView.h"

Vec3 Extensions::LocalTransformPoint(const SceneObject& t, Vec3 p) {
    return t.LocalRotation() * (t.LocalPosition() + t.LocalScale() * p);
}

Vec3 Extensions::LocalTransformVector(const SceneObject& t, Vec3 v) { return t.LocalRotation() * (t.LocalScale() * v); }

Vec3 Extensions::LocalTransformDirection(const SceneObject& t, Vec3 d) { return t.LocalRotation() * d; }

Vec3 Extensions::WrapAngles(Vec3 v) { return MathHelper::WrapAngles(v); }

void Extensions::ForEachCorner(const Bounds& bounds, const std::function<void(Vec3)>& action) {
    constexpr Vec3 SIGNS[] = {{1, 1, 1},   {-1, 1, 1}, {-1, -1, 1}, {1, -1, 1},
                              {1, -1, -1}, {1, 1, -1}, {-1, 1, -1}, {-1, -1, -1}};
    for (const Vec3 signs : SIGNS) action(bounds.Centre() + signs * Extents(bounds));
}

Vec3 Extensions::TransformExtents(const Mat4& m, Vec3 extents) {
    return glm::abs(Vec3(m[0]) * extents.x) + glm::abs(Vec3(m[1]) * extents.y) + glm::abs(Vec3(m[2]) * extents.z);
}

bool Extensions::IsPointInFrustrum(const Camera& cam, Vec3 point, float normBorder) {
    return IsInView(cam, point, -normBorder);
}

bool Extensions::IsInView(const Camera& cam, Vec3 worldPoint, float normPadding) {
    const Vec3 v = cam.ToViewport(worldPoint);
    return v.z > 0 && MathHelper::IsInOpenRange(v.x, -normPadding, 1 + normPadding) &&
           MathHelper::IsInOpenRange(v.y, -normPadding, 1 + normPadding);
}

bool Extensions::IsOnScreen(Vec3 worldPos, const Camera* camera) {
    if (!camera) return false;
    const Vec3 s = camera->ToScreen(worldPos);
    return MathHelper::IsInClosedRange(s.x, 0, Screen::Size().x) &&
           MathHelper::IsInClosedRange(s.y, 0, Screen::Size().y);
}

bool Extensions::AreBoundsInView(const Camera& cam, const Bounds& bounds) {
    return !bounds.IsEmpty() && cam.Sees(bounds.Centre(), bounds.Size());
}

Bounds Extensions::WorldToScreenBounds(const Camera& cam, const Bounds& bounds) {
    Bounds onScreen;
    onScreen.Add(cam.ToScreen(bounds.Centre()));
    ForEachCorner(bounds, [&](Vec3 corner) { onScreen.Add(cam.ToScreen(corner)); });
    return onScreen;
}

bool Extensions::IsInfrontOf(const Component& targ, const Component& other, float distanceOffset) {
    return glm::dot(other.Object().Forward(), targ.Position() - other.Position()) > distanceOffset;
}

Bounds RendererExtensions::ModelBounds(const ModelRenderer& renderer) {
    if (renderer.ModelName().empty()) return {};
    return WorldView::Models().Get(ModelTheme::Resolve(renderer.ModelName())).bounds;
}

bool RendererExtensions::IsVisibleFrom(const ModelRenderer& renderer, const Camera& camera) {
    return Extensions::AreBoundsInView(camera, ModelBounds(renderer).Moved(renderer.Object().WorldMatrix()));
}
