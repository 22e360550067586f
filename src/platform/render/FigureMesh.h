#pragma once

#include <vector>

#include "platform/render/Model.h"

namespace render {

/// The parts of a person as one mesh, so that a whole crowd of them takes one call.
struct FigureMesh {
    FigureMesh(const Model& model, Detail detail);
    Mesh mesh;
    /// For each vertex.
    std::vector<std::uint8_t> joints;
};

}  // namespace render
