/*
 * Builds the flat mesh of a soft shade from rings around a middle point, with the darkness held in
 * the vertex colours and falling from 1 in the middle to 0 at the rim.
 */
#include "platform/render/Model.h"

#include <cmath>
#include <numbers>
#include <span>

Mesh ShadeDisc::MakeMesh(bool isSquare, bool isRough) {
    struct Ring {
        float radius, dark;
    };
    static constexpr Ring FINE[] = {{0, 1}, {0.45f, 0.86f}, {0.7f, 0.48f}, {0.88f, 0.14f}, {1, 0}};
    static constexpr Ring ROUGH[] = {{0, 1}, {0.45f, 0.86f}, {1, 0}};
    const std::span<const Ring> rings = isRough ? std::span<const Ring>(ROUGH) : FINE;
    const std::uint32_t sides = !isRough ? 32 : isSquare ? 16 : 10, row = sides + 1;
    Mesh mesh;
    for (const auto& [radius, dark] : rings) {
        // One vertex more than there are sides: the last lies where the first does, so the index
        // loop below needs no wrapping.
        for (std::uint32_t k = 0; k <= sides; ++k) {
            const float t = static_cast<float>(k) / static_cast<float>(sides) * 2 * std::numbers::pi_v<float>;
            Vec3 rim(std::sin(t), 0, std::cos(t));
            // Bends the circle into a rounded square: at 45 degrees x and z are 0.707, the factor
            // is 1.26, and the corner lands at 0.89, 0.89.
            if (isSquare) rim *= std::pow(std::pow(std::abs(rim.x), 6.0f) + std::pow(std::abs(rim.z), 6.0f), -1 / 6.0f);
            mesh.vertices.push_back(
                {rim * radius, MeshVertex::PackNormal(UP), MeshVertex::PackColour(Vec3(dark * dark))});
        }
    }
    for (std::uint32_t ring = 0; ring + 1 < rings.size(); ++ring) {
        for (std::uint32_t k = 0; k < sides; ++k) {
            const std::uint32_t q = ring * row + k;
            if (ring > 0) mesh.indices.insert(mesh.indices.end(), {q, q + 1, q + row});  // the first ring is a point
            mesh.indices.insert(mesh.indices.end(), {q + 1, q + row + 1, q + row});
        }
    }
    mesh.Measure();
    return mesh;
}
