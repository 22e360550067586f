/*
 * Draws the models of an object tree at a matrix of the caller's choice, measures them, and walks
 * through triangle indices. The Draw overloads end in the one that takes a matrix, which gets its
 * models from ListDraws and hands them to WorldView one by one. Drawing and measuring share
 * MatrixBelow, so both place a model relative to the top object.
 */
#include "toolbox/scene/MeshExtensions.h"

#include <algorithm>

#include "platform/object/SceneObject.h"
#include "platform/world/Camera.h"
#include "platform/world/FigureRenderer.h"
#include "platform/world/ModelTheme.h"
#include "platform/world/WorldView.h"
#include "toolbox/geometry/GeometryExtensions.h"

namespace {
Mat4 MatrixOf(Vec3 position, Quat rotation, Vec3 scale) {
    // A point is scaled first, then turned, then moved, as the product works from right to left.
    return glm::scale(glm::translate(Mat4(1), position) * glm::mat4_cast(rotation), scale);
}

/// Step by step, and not by the inverse of the top's matrix, which has none at scale 0.
Mat4 MatrixBelow(const SceneObject& top, const SceneObject& object) {
    // The top itself counts as the origin, so its own place, turn and scale drop out.
    if (&object == &top) return Mat4(1);
    // The object must lie below the top, for the way up through the parents ends only there.
    return MatrixBelow(top, *object.Parent()) *
           MatrixOf(object.LocalPosition(), object.LocalRotation(), object.LocalScale());
}

bool IsFigure(const Ref<ModelRenderer>& renderer) { return static_cast<bool>(renderer.As<FigureRenderer>()); }
}  // namespace

namespace Extensions {

std::vector<MeshDraw> ListDraws(const SceneObject& targ, const Mat4& matrix, Camera* camera, int layer) {
    std::vector<Ref<ModelRenderer>> renderers = targ.GetAllBelow<ModelRenderer>();
    std::ranges::reverse(renderers);
    // The stable split keeps the reversed order within each group: model A, figure F, model B
    // become B, A, F.
    std::ranges::stable_partition(renderers, std::not_fn(IsFigure));

    std::vector<MeshDraw> draws;
    for (const Ref<ModelRenderer>& renderer : renderers) {
        if (renderer->ModelName().empty()) continue;
        MeshDraw draw{renderer, matrix * MatrixBelow(targ, renderer->Object()), renderer->Object().Layer()};
        if (!IsFigure(renderer)) {
            draw.camera = camera;
            if (layer != OWN_LAYER) draw.layer = layer;
        }
        draws.push_back(draw);
    }
    return draws;
}

void Draw(const SceneObject& targ, const Mat4& matrix, Camera* camera, int layer) {
    for (const MeshDraw& draw : ListDraws(targ, matrix, camera, layer)) {
        if (draw.camera && draw.camera != Camera::Main()) continue;
        WorldView::DrawOnce(ModelTheme::Resolve(draw.renderer->ModelName()), draw.matrix, draw.renderer->Look());
    }
}

void Draw(const SceneObject& targ, const SceneObject& transform, Camera* camera, int layer) {
    Draw(targ, transform.WorldMatrix(), camera, layer);
}

void Draw(const SceneObject& targ, Vec3 position, Quat rotation, Vec3 scale, Camera* camera, int layer) {
    Draw(targ, MatrixOf(position, rotation, scale), camera, layer);
}

Bounds GetLocalMeshBounds(const SceneObject& targ) {
    // Without models the result stays this single point.
    Bounds bounds{Vec3(0), Vec3(0)};
    for (const Ref<ModelRenderer>& renderer : targ.GetAllBelow<ModelRenderer>()) {
        if (IsFigure(renderer)) continue;
        bounds.Add(TransformBounds(MatrixBelow(targ, renderer->Object()), RendererExtensions::ModelBounds(*renderer)));
    }
    return bounds;
}

void ForEachTriangle(std::span<const std::uint32_t> triangles, const OnTriangle<void>& action) {
    if (!action) return;
    // Answering false keeps the search going to the last triangle.
    FindTriangle(triangles, [&](auto... triangle) {
        action(triangle...);
        return false;
    });
}

int FindTriangle(std::span<const std::uint32_t> triangles, const OnTriangle<bool>& match) {
    // With 7 indices, at takes 0 and 3 and stops at 6, as 8 is not below 7. Adding to at, rather
    // than subtracting from the size, keeps an empty span from wrapping round.
    for (std::size_t at = 0; match && at + 2 < triangles.size(); at += 3) {
        const int triangle = static_cast<int>(at / 3);
        if (match(triangle, triangles[at], triangles[at + 1], triangles[at + 2])) return triangle;
    }
    return -1;
}

}  // namespace Extensions
