#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

#include "platform/object/Ref.h"
#include "platform/render/Mesh.h"

class Camera;
class ModelRenderer;
class SceneObject;

namespace Extensions {

inline constexpr int OWN_LAYER = -1;

/// One model for one picture.
struct MeshDraw {
    /// Gives the model and its look.
    Ref<ModelRenderer> renderer;
    Mat4 matrix;
    int layer;
    /// None for every camera.
    Ref<Camera> camera;
};

/// What Draw draws: the models on and below the active object, where they would be if it had this matrix. Figures come
/// last, at rest, on their own layers and for every camera.
std::vector<MeshDraw> ListDraws(const SceneObject& targ, const Mat4& matrix, Camera* camera = nullptr,
                                int layer = OWN_LAYER);
/// Another copy of the object in the next picture, without making any objects. With a camera, only while that is the
/// one in use. Every camera sees every layer so far.
void Draw(const SceneObject& targ, const Mat4& matrix, Camera* camera = nullptr, int layer = OWN_LAYER);
void Draw(const SceneObject& targ, const SceneObject& transform, Camera* camera = nullptr, int layer = OWN_LAYER);
void Draw(const SceneObject& targ, Vec3 position, Quat rotation, Vec3 scale, Camera* camera = nullptr,
          int layer = OWN_LAYER);

/// Round its models, without figures, and round its own origin; in its own space.
Bounds GetLocalMeshBounds(const SceneObject& targ);

// Three indices make a triangle; what is left over at the end does not count.

template <class Result>
using OnTriangle =
    std::function<Result(int triangle, std::uint32_t vertex0, std::uint32_t vertex1, std::uint32_t vertex2)>;

void ForEachTriangle(std::span<const std::uint32_t> triangles, const OnTriangle<void>& action);
/// The first that matches, or -1.
int FindTriangle(std::span<const std::uint32_t> triangles, const OnTriangle<bool>& match);

}  // namespace Extensions
