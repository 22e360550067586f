#include "platform/render/Model.h"

#include <cmath>
#include <numbers>

Mesh ShadeDisc::MakeMesh(bool isSquare) {
    constexpr std::uint32_t SIDES = 32, ROW = SIDES + 1;
    constexpr float RINGS[][2] = {{0, 1}, {0.45f, 0.86f}, {0.7f, 0.48f}, {0.88f, 0.14f}, {1, 0}};
    Mesh mesh;
    for (const auto& [radius, dark] : RINGS) {
        for (std::uint32_t k = 0; k <= SIDES; ++k) {
            const float t = static_cast<float>(k) / SIDES * 2 * std::numbers::pi_v<float>;
            Vec3 rim(std::sin(t), 0, std::cos(t));
            if (isSquare) rim *= std::pow(std::pow(std::abs(rim.x), 6.0f) + std::pow(std::abs(rim.z), 6.0f), -1 / 6.0f);
            mesh.vertices.push_back(
                {rim * radius, MeshVertex::PackNormal(UP), MeshVertex::PackColour(Vec3(dark * dark))});
        }
    }
    for (std::uint32_t ring = 0; ring + 1 < std::size(RINGS); ++ring) {
        for (std::uint32_t k = 0; k < SIDES; ++k) {
            const std::uint32_t q = ring * ROW + k;
            mesh.indices.insert(mesh.indices.end(), {q, q + 1, q + ROW, q + 1, q + ROW + 1, q + ROW});
        }
    }
    mesh.Measure();
    return mesh;
}
