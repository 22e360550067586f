#pragma once

#include <functional>

#include "core/helpers/RectExtensions.h"
#include "platform/base/Maths.h"
#include "platform/render/Mesh.h"

class Camera;
class Component;
class ModelRenderer;
class SceneObject;

namespace Extensions {

// ---- vectors and rectangles

/// The local position is added before the rotation, so it is turned too: this is not the point in the parent's space.
Vec3 LocalTransformPoint(const SceneObject& t, Vec3 p);
Vec3 LocalTransformVector(const SceneObject& t, Vec3 v);
Vec3 LocalTransformDirection(const SceneObject& t, Vec3 d);

inline Vec2 Divide(Vec2 targ, Vec2 other) { return targ / other; }
inline Vec2 Multiply(Vec2 targ, Vec2 other) { return targ * other; }
inline float SqrMagnitudeXZ(Vec3 targ) { return targ.x * targ.x + targ.z * targ.z; }
inline float MagnitudeXZ(Vec3 targ) { return std::sqrt(SqrMagnitudeXZ(targ)); }
/// Each angle in [-180, 180).
Vec3 WrapAngles(Vec3 v);

inline Rect Translate(const Rect& target, float x, float y) {
    return {target.x + x, target.y + y, target.width, target.height};
}
inline Rect Translate(const Rect& target, Vec2 offset) { return Translate(target, offset.x, offset.y); }

// ---- upright boxes; their extents are half their size

inline Bounds BoundsAround(Vec3 centre, Vec3 extents) { return {centre - extents, centre + extents}; }
inline Vec3 Extents(const Bounds& bounds) { return bounds.Size() * 0.5f; }
void ForEachCorner(const Bounds& bounds, const std::function<void(Vec3)>& action);
Vec3 TransformExtents(const Mat4& m, Vec3 extents);
inline Bounds TransformBounds(const Mat4& m, const Bounds& bounds) { return bounds.Moved(m); }

// ---- what is seen

/// In the picture, and further than the border (a share of the picture) from its edges.
bool IsPointInFrustrum(const Camera& cam, Vec3 point, float normBorder = 0);
/// In the picture, or less than the padding outside it.
bool IsInView(const Camera& cam, Vec3 worldPoint, float normPadding = 0);
/// The edges count, and so does a point behind the camera that is projected into the window.
bool IsOnScreen(Vec3 worldPos, const Camera* camera);
bool AreBoundsInView(const Camera& cam, const Bounds& bounds);
/// In pixels; z is the depth.
Bounds WorldToScreenBounds(const Camera& cam, const Bounds& bounds);
bool IsInfrontOf(const Component& targ, const Component& other, float distanceOffset = 0);

}  // namespace Extensions

namespace RendererExtensions {

/// Of the model that it shows, in its object's own space; empty when it shows none.
Bounds ModelBounds(const ModelRenderer& renderer);
bool IsVisibleFrom(const ModelRenderer& renderer, const Camera& camera);

}  // namespace RendererExtensions
