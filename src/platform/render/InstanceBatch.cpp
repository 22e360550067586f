/*
 * Keeps the instances of one mesh in parallel lists, where one index means the same thing in each.
 * Adding, placing and changing only touch these lists and set a flag. Prepare then tests the balls
 * against the frustum and, if needed, sends a reordered copy to the buffer, from which Draw takes
 * the first few or all. Vertex arrays are made per detail at its first drawing.
 */
#include "platform/render/InstanceBatch.h"

#include <algorithm>
#include <cstddef>
#include <utility>

namespace render {

namespace {
// Attributes 3 to 9 move on once per instance, not per vertex. Those of the mesh itself are 0 to
// 2, and 10 for joints.
void DescribeInstances() {
    constexpr GLsizei STEP = sizeof(Instance);
    const auto place = [](std::size_t offset) { return reinterpret_cast<void*>(offset); };
    for (GLuint i = 3; i < 10; ++i) {
        glEnableVertexAttribArray(i);
        glVertexAttribDivisor(i, 1);
    }
    // Rows, tint and effects are read as five Vec4 in a row from the start of Instance, so their
    // order there must stay: tint, for one, is attribute 6 at byte 48.
    for (GLuint i = 0; i < 5; ++i) glVertexAttribPointer(3 + i, 4, GL_FLOAT, GL_FALSE, STEP, place(i * sizeof(Vec4)));
    for (GLuint i = 0; i < 2; ++i) {
        // Normalised, so the default of all bits set arrives as four ones.
        glVertexAttribPointer(8 + i, 4, GL_UNSIGNED_INT_2_10_10_10_REV, GL_TRUE, STEP,
                              place(offsetof(Instance, dyes) + i * 4));
    }
}
// Greater means farther away; the sorting and the reach below both count on that.
float DepthOf(Vec4 ball, const Mat4& view) { return (view * Vec4(Vec3(ball), 1)).z; }
}  // namespace

InstanceBatch::InstanceBatch(const Key& key, Kind kind, const Model::Part* part, float shadowScale,
                             FindBuffers findBuffers)
    : _key(key), _kind(kind), _part(part), _shadowScale(shadowScale), _findBuffers(std::move(findBuffers)) {
    glGenBuffers(1, &_buffer);
}

InstanceBatch::~InstanceBatch() {
    glDeleteVertexArrays(DETAILS, _vertexArrays);
    glDeleteBuffers(1, &_buffer);
}

std::uint32_t InstanceBatch::Add(const Instance& instance, Owner owner) {
    _instances.push_back(instance);
    _owners.push_back(owner);
    _balls.emplace_back(0);
    _isSeen.push_back(0);
    _hasChanged = true;
    return static_cast<std::uint32_t>(_instances.size() - 1);
}

// Filling the gap from the end keeps the lists dense but changes one index. Removing 1 of 4 moves
// entry 3 to place 1, and its owner is answered so that the caller can correct the index it holds.
// The pointer goes into the list and is good only until that changes.
const InstanceBatch::Owner* InstanceBatch::Remove(std::uint32_t index) {
    const bool isLast = index + 1 == _instances.size();
    const auto remove = [&](auto& list) {
        list[index] = list.back();
        list.pop_back();
    };
    remove(_instances);
    remove(_owners);
    remove(_balls);
    remove(_isSeen);
    _hasChanged = true;
    return isLast ? nullptr : &_owners[index];
}

void InstanceBatch::Place(std::uint32_t index, const Mat4& at) {
    _instances[index].Place(at);
    const auto squared = [](Vec4 axis) { return glm::dot(Vec3(axis), Vec3(axis)); };
    const Bounds& bounds = _key.mesh->bounds;
    // The longest axis of the matrix sets the radius, so the ball still covers an unevenly scaled
    // mesh: scales of 1, 2 and 3 triple it.
    PlaceBall(index, Vec3(at * Vec4(bounds.Centre(), 1)),
              bounds.Radius() * std::sqrt(std::max({squared(at[0]), squared(at[1]), squared(at[2])})));
}

void InstanceBatch::PlaceBall(std::uint32_t index, Vec3 centre, float radius) {
    _balls[index] = Vec4(centre, radius);
    _hasChanged = true;
}

Instance& InstanceBatch::Change(std::uint32_t index) {
    _hasChanged = true;
    return _instances[index];
}

void InstanceBatch::Prepare(const Frustum& frustum, const Mat4& view) {
    _hasChangedSinceReview |= _hasChanged;
    // A change ends the rest at once, but only ReviewRest can begin it.
    _isResting &= !_hasChanged;
    bool isDifferent = _hasChanged;
    _seenCount = 0;
    for (std::size_t i = 0; i < _balls.size(); ++i) {
        const std::uint8_t isSeen = frustum.SeesBall(Vec3(_balls[i]), _balls[i].w);
        isDifferent |= isSeen != _isSeen[i];
        _isSeen[i] = isSeen;
        _seenCount += isSeen;
    }
    // The order of blended things depends on the view, which can move while no instance changes,
    // so two or more seen ones are sorted and sent every time.
    const bool hasOrder = _key.blendMode == BlendMode::BLENDED && _kind != Kind::SHADE && _seenCount > 1;
    _hasChanged = false;
    if ((!isDifferent && !hasOrder) || _instances.empty()) return;

    _order.resize(_instances.size());
    // Unseen things start where the seen ones end: with seen, unseen, seen the order becomes 0, 2,
    // 1. Drawing SeenCount() instances leaves out the rest, drawing Count() takes them all.
    std::uint32_t seen = 0, unseen = static_cast<std::uint32_t>(_seenCount);
    for (std::uint32_t i = 0; i < _instances.size(); ++i) _order[_isSeen[i] ? seen++ : unseen++] = i;
    if (hasOrder) {
        std::sort(_order.begin(), _order.begin() + _seenCount, [&](std::uint32_t a, std::uint32_t b) {
            return DepthOf(_balls[a], view) > DepthOf(_balls[b], view);
        });
    }
    _sent.resize(_instances.size());
    for (std::size_t i = 0; i < _order.size(); ++i) _sent[i] = _instances[_order[i]];
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_sent.size() * sizeof(Instance)), _sent.data(),
                 GL_STREAM_DRAW);
}

Vec2 InstanceBatch::NearestAndFarthest(const Mat4& view) const {
    // With nothing seen this comes back as it is, the nearest beyond the farthest.
    Vec2 reach(std::numeric_limits<float>::max(), 0);
    for (std::size_t i = 0; i < _balls.size(); ++i) {
        if (!_isSeen[i]) continue;
        const float depth = DepthOf(_balls[i], view);
        reach = {std::min(reach.x, depth), std::max(reach.y, depth)};
    }
    return reach;
}

void InstanceBatch::Describe(Detail detail) {
    const auto which = static_cast<std::size_t>(detail);
    _meshes[which] = &_findBuffers(detail);
    glGenVertexArrays(1, &_vertexArrays[which]);
    glBindVertexArray(_vertexArrays[which]);
    _meshes[which]->Describe();
    // Attribute pointers record the buffer bound at that moment, and describing the mesh has left
    // another one bound.
    glBindBuffer(GL_ARRAY_BUFFER, _buffer);
    DescribeInstances();
}

std::size_t InstanceBatch::Draw(GLsizei count, Detail detail) {
    const auto which = static_cast<std::size_t>(detail);
    if (!_meshes[which]) Describe(detail);
    const GLsizei indices = _meshes[which]->IndexCount();
    // A mirroring matrix turns clockwise triangles into counter-clockwise ones.
    glFrontFace(_key.isMirrored ? GL_CCW : GL_CW);
    glBindVertexArray(_vertexArrays[which]);
    glDrawElementsInstanced(GL_TRIANGLES, indices, GL_UNSIGNED_INT, nullptr, count);
    return static_cast<std::size_t>(indices / 3) * static_cast<std::size_t>(count);
}

// Seen or not, all instances count: 15 of 100 triangles just pass, 16 do not.
bool InstanceBatch::HasSmallShadow(Detail detail) const {
    constexpr std::size_t MOST_TRIANGLES = 1500;
    return _part && _shadowScale == 1 && !_key.isMirrored &&
           _part->At(detail).Triangles() * _instances.size() <= MOST_TRIANGLES;
}

// Needs a part, which HasSmallShadow makes sure of. It also refuses mirrored batches, so the
// copied indices keep their winding.
void InstanceBatch::AppendShadows(Detail detail, Mesh& merged) const {
    const Mesh& mesh = _part->At(detail);
    for (const Instance& instance : _instances) {
        const auto base = static_cast<std::uint32_t>(merged.vertices.size());
        const auto& [x, y, z] = instance.rows;
        for (const MeshVertex& vertex : mesh.vertices) {
            const Vec4 own(vertex.position, 1);
            merged.vertices.push_back({.position = {glm::dot(x, own), glm::dot(y, own), glm::dot(z, own)}});
        }
        for (const std::uint32_t index : mesh.indices) merged.indices.push_back(base + index);
    }
}

}  // namespace render
