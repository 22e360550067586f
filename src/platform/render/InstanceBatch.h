#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <functional>
#include <utility>
#include <vector>

#include "platform/render/CameraView.h"
#include "platform/render/MeshBuffers.h"
#include "platform/render/Model.h"
#include "platform/render/WorldRenderer.h"

namespace render {

/// One thing among many of the same mesh, as the graphics card gets it.
struct Instance {
    /// The matrix; for a figure, only the row of its joints.
    Vec4 rows[3];
    Vec4 tint{1};
    /// Glimmer, whiteness, and how many fields of the pattern there are in a metre.
    Vec4 effects{0};
    std::uint32_t dyes[2] = {~0u, ~0u};

    void Place(const Mat4& m) {
        for (int i = 0; i < 3; ++i) rows[i] = {m[0][i], m[1][i], m[2][i], m[3][i]};
    }
};

/// All things of one mesh that are drawn in the same way, in one call.
class InstanceBatch {
public:
    enum class Kind { BODY, PATTERN, FIGURE, SHADE };
    struct Key {
        const Mesh* mesh;
        BlendMode blendMode;
        bool throwsShadow, isMirrored;
        auto operator<=>(const Key&) const = default;
    };
    /// Whose instance it is: a thing, and the number of the instance among the thing's own.
    struct Owner {
        std::uint32_t thing, part;
    };

    /// Asked when a detail is first drawn, so that those which are never needed take no room.
    using FindBuffers = std::function<const MeshBuffers&(Detail)>;
    /// The part is none for figures and shades.
    InstanceBatch(const Key& key, Kind kind, const Model::Part* part, float shadowScale, FindBuffers findBuffers);
    ~InstanceBatch();
    InstanceBatch(const InstanceBatch&) = delete;
    InstanceBatch& operator=(const InstanceBatch&) = delete;

    const Key& GetKey() const { return _key; }
    Kind GetKind() const { return _kind; }
    float ShadowScale() const { return _shadowScale; }

    /// Answers the place in the list. It must be placed before the next picture.
    std::uint32_t Add(const Instance& instance, Owner owner);
    /// The last one takes its place; answers whose that is, when there is one.
    const Owner* Remove(std::uint32_t index);
    void Place(std::uint32_t index, const Mat4& at);
    /// For figures, whose matrices lie elsewhere.
    void PlaceBall(std::uint32_t index, Vec3 centre, float radius);
    Instance& Change(std::uint32_t index);

    bool HasChanged() const { return _hasChanged; }
    /// Finds out what is seen and sends what has changed: seen things first, and, where it matters, the farthest first.
    void Prepare(const Frustum& frustum, const Mat4& view);
    /// How far away the seen things are.
    Vec2 NearestAndFarthest(const Mat4& view) const;

    GLsizei Count() const { return static_cast<GLsizei>(_instances.size()); }
    GLsizei SeenCount() const { return _seenCount; }
    /// Answers how many triangles that were.
    std::size_t Draw(GLsizei count, Detail detail);

    /// A batch that has not changed from one review to the next rests: its shadows can be drawn with the still ones.
    bool IsResting() const { return _isResting; }
    void ReviewRest() { _isResting = !std::exchange(_hasChangedSinceReview, false); }
    /// Whether its shadows are so few triangles that a call of their own is not worth it.
    bool HasSmallShadow(Detail detail) const;
    /// Only places, of all instances.
    void AppendShadows(Detail detail, Mesh& merged) const;

private:
    void Describe(Detail detail);

    Key _key;
    Kind _kind;
    const Model::Part* _part;
    float _shadowScale;
    FindBuffers _findBuffers;
    std::array<const MeshBuffers*, DETAILS> _meshes{};
    GLuint _vertexArrays[DETAILS] = {}, _buffer = 0;

    std::vector<Instance> _instances;
    std::vector<Owner> _owners;
    /// Centre and radius of the ball round each.
    std::vector<Vec4> _balls;
    std::vector<std::uint8_t> _isSeen;
    std::vector<Instance> _sent;
    std::vector<std::uint32_t> _order;
    GLsizei _seenCount = 0;
    bool _hasChanged = false, _hasChangedSinceReview = false, _isResting = false;
};

}  // namespace render
