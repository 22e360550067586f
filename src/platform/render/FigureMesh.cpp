/*
 * Joins the parts of a model, at one detail, into a single mesh and notes for each vertex which
 * joint it came with.
 */
#include "platform/render/FigureMesh.h"

namespace render {

FigureMesh::FigureMesh(const Model& model, Detail detail) {
    for (const Model::Part& part : model.parts) {
        const Mesh& own = part.At(detail);
        const std::uint32_t base = static_cast<std::uint32_t>(mesh.vertices.size());
        mesh.vertices.insert(mesh.vertices.end(), own.vertices.begin(), own.vertices.end());
        for (const std::uint32_t index : own.indices) mesh.indices.push_back(base + index);
        // Only the new tail is filled, so earlier parts keep their joints.
        joints.resize(mesh.vertices.size(), static_cast<std::uint8_t>(part.jointIndex));
    }
    mesh.bounds = model.bounds;
}

}  // namespace render
