#pragma once

#include <array>
#include <optional>
#include <vector>

#include "platform/render/InstanceBatch.h"
#include "platform/render/WorldRenderer.h"

namespace render {

/// Which mesh serves for a picture: the one with the fewest triangles that nobody can tell from the right one.
struct DetailChoice {
    /// Of a pixel, at a distance of one metre.
    float metresPerPixel = 0;
    bool isOrthographic = false;
    /// In pixels.
    float tolerance = 0.5f;
    bool allowsRough = false;

    Detail At(float distance) const;
    /// A shadow must come from a mesh that lies inside the one that is seen, or the thing would shade itself.
    Detail ForMovingShadows() const { return allowsRough ? Detail::ROUGH_SHADOW : Detail::SHADOW; }
    Detail ForStillShadows() const { return allowsRough ? Detail::ROUGH : Detail::FARTHEST; }
};

/// One thing of the world as it was added to the renderer, and where its pieces went.
struct WorldThing {
    struct Place {
        std::uint32_t batch, instance;
    };

    const Model* model = nullptr;
    Mat4 at{1};
    std::vector<Mat4> joints;
    WorldRenderer::Options options;
    /// One for each part of the model, or one for a whole figure; then one for each shade. Merged things have only
    /// those, hidden ones nothing.
    std::vector<Place> places;
    /// Of the still world, when it is merged.
    std::optional<std::array<int, 3>> zone;
    std::optional<std::uint32_t> jointRow;
    std::uint32_t age = 0;
    bool isShown = false;

    static BlendMode BlendModeOf(const WorldRenderer::Look& look) {
        return look.blendMode == BlendMode::OPAQUE && look.tint.a < 1 ? BlendMode::BLENDED : look.blendMode;
    }
    InstanceBatch::Kind Kind() const;
    bool CanBeMerged() const;

    Mat4 PartMatrix(const Model::Part& part) const;
    Mat4 ShadeMatrix(const ShadeDisc& shade) const;
    /// The colour for shapes with the first or second dye, packed.
    std::uint32_t Dye(std::size_t i) const;
    /// All but the place.
    void Paint(Instance& instance) const;
};

}  // namespace render
