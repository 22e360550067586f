#pragma once

#include <cstdint>
#include <vector>

#include "platform/base/Maths.h"

/// One corner of a mesh as the graphics card gets it: 20 bytes.
struct MeshVertex {
    Vec3 position{0};
    /// Three signed numbers of 10 bits.
    std::uint32_t normal = 0;
    /// The square roots of three linear colour parts, 10 bits each, which spends the bits where the eye looks;
    /// the top two bits say which of an object's colours dyes the vertex.
    std::uint32_t colour = 0;

    bool operator==(const MeshVertex&) const = default;

    static std::uint32_t PackNormal(Vec3 normal);
    static std::uint32_t PackColour(Vec3 linear, int dye = 0);
    static Vec3 UnpackNormal(std::uint32_t packed);
    static Vec3 UnpackColour(std::uint32_t packed);
};

/// A ball or a box around something, for quick tests of what can be seen.
struct Bounds {
    Vec3 low{std::numeric_limits<float>::max()}, high{std::numeric_limits<float>::lowest()};

    bool IsEmpty() const { return low.x > high.x; }
    Vec3 Centre() const { return IsEmpty() ? Vec3(0) : (low + high) * 0.5f; }
    Vec3 Size() const { return IsEmpty() ? Vec3(0) : high - low; }
    /// Of the ball round the box.
    float Radius() const { return glm::length(Size()) * 0.5f; }
    void Add(Vec3 point) {
        low = glm::min(low, point);
        high = glm::max(high, point);
    }
    void Add(const Bounds& other) {
        low = glm::min(low, other.low);
        high = glm::max(high, other.high);
    }
    Bounds Moved(const Mat4& matrix) const;
};

/// Triangles, seen from outside in clockwise order.
struct Mesh {
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices;
    Bounds bounds;

    std::size_t Triangles() const { return indices.size() / 3; }
    /// Makes one vertex of all that are alike, and drops those that no triangle uses.
    void Weld();
    void Measure();
};
