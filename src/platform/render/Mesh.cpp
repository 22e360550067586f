/*
 * Packs normals and colours into 32 bits and back, and tidies whole meshes by joining equal
 * vertices and measuring their box.
 */
#include "platform/render/Mesh.h"

#include <cstring>
#include <unordered_map>

std::uint32_t MeshVertex::PackNormal(Vec3 normal) {
    std::uint32_t packed = 0;
    for (int i = 0; i < 3; ++i) {
        // Negative parts keep their low ten bits: -1 becomes -511, stored as 513. Unpacking takes
        // 1024 off anything above 511 and gets -511 again.
        const int part = static_cast<int>(std::lround(glm::clamp(normal[i], -1.0f, 1.0f) * 511));
        packed |= (static_cast<std::uint32_t>(part) & 1023u) << (10 * i);
    }
    return packed;
}

Vec3 MeshVertex::UnpackNormal(std::uint32_t packed) {
    Vec3 normal;
    for (int i = 0; i < 3; ++i) {
        int part = static_cast<int>((packed >> (10 * i)) & 1023u);
        if (part > 511) part -= 1024;
        // The stored value -512 would fall just below -1.
        normal[i] = std::max(static_cast<float>(part) / 511, -1.0f);
    }
    return normal;
}

std::uint32_t MeshVertex::PackColour(Vec3 linear, int dye) {
    std::uint32_t packed = static_cast<std::uint32_t>(dye & 3) << 30;
    for (int i = 0; i < 3; ++i) {
        // A linear 0.25 has the root 0.5 and is stored as 512; unpacking squares 512/1023 and
        // gives about 0.2505.
        packed |= static_cast<std::uint32_t>(std::lround(std::sqrt(glm::clamp(linear[i], 0.0f, 1.0f)) * 1023))
                  << (10 * i);
    }
    return packed;
}

Vec3 MeshVertex::UnpackColour(std::uint32_t packed) {
    Vec3 linear;
    for (int i = 0; i < 3; ++i) linear[i] = static_cast<float>((packed >> (10 * i)) & 1023u) / 1023;
    return linear * linear;
}

Bounds Bounds::Moved(const Mat4& matrix) const {
    // An empty box would otherwise turn into a point at the matrix's position.
    if (IsEmpty()) return {};
    const Vec3 half = Size() * 0.5f, middle = Vec3(matrix * Vec4(Centre(), 1));
    const Mat3 turn(matrix);
    // Absolute axes add up the farthest reach of any corner, so the new box holds the turned one
    // without moving eight corners.
    const Vec3 reach = glm::abs(turn[0]) * half.x + glm::abs(turn[1]) * half.y + glm::abs(turn[2]) * half.z;
    return {middle - reach, middle + reach};
}

void Mesh::Weld() {
    struct Hash {
        std::size_t operator()(const MeshVertex& v) const {
            std::uint32_t words[5];
            std::memcpy(words, &v, sizeof words);
            std::uint64_t hash = 0xcbf29ce484222325;
            for (const std::uint32_t word : words) hash = (hash ^ word) * 0x100000001b3;
            return hash ^ (hash >> 29);
        }
    };
    // The hash reads a vertex as five words, so a new field must be added there too.
    static_assert(sizeof(MeshVertex) == 20);
    std::unordered_map<MeshVertex, std::uint32_t, Hash> known;
    known.reserve(vertices.size());
    std::vector<MeshVertex> kept;
    for (std::uint32_t& index : indices) {
        // Vertices are numbered in the order the triangles first use them; those never reached are
        // not kept.
        const auto [found, isNew] = known.try_emplace(vertices[index], static_cast<std::uint32_t>(kept.size()));
        if (isNew) kept.push_back(vertices[index]);
        index = found->second;
    }
    vertices = std::move(kept);
}

void Mesh::Measure() {
    // Starting from empty lets the box shrink as well as grow.
    bounds = {};
    for (const MeshVertex& vertex : vertices) bounds.Add(vertex.position);
}
