/*
 * Works out how one thing is drawn: which mesh suits its distance, which kind of batch it belongs
 * to, and the matrices, dyes and effects that go into its instances.
 */
#include "platform/render/WorldThing.h"

#include "platform/render/Figure.h"

namespace render {

namespace {
/// Shades would flicker on the floor that they lie on.
constexpr float SHADE_LIFT = 0.012f;
/// Wide enough for a whole room to be rough when all of it is in view.
constexpr float ROUGH_TOLERANCE_PIXELS = 2.5f;
/// So narrow that only views with a whole town in them have the roughest.
constexpr float ROUGHEST_TOLERANCE_PIXELS = 0.75f;
}  // namespace

Detail DetailChoice::At(float distance) const {
    // In perspective a pixel covers more the farther away it is: 0.001 at 20 metres makes 0.02, so
    // with a tolerance of 0.5 a mesh may be off by less than 0.01. The tests run from the coarsest
    // mesh to the finest, and the first that fits wins.
    const float pixel = metresPerPixel * (isOrthographic ? 1 : distance);
    const auto liesWithin = [&](Detail detail, float pixels) {
        return Model::TOLERANCES[static_cast<std::size_t>(detail)] < pixel * pixels;
    };
    if (allowsRough && liesWithin(Detail::ROUGHEST, ROUGHEST_TOLERANCE_PIXELS)) return Detail::ROUGHEST;
    if (allowsRough && liesWithin(Detail::ROUGH, ROUGH_TOLERANCE_PIXELS)) return Detail::ROUGH;
    for (const Detail detail : {Detail::FARTHEST, Detail::FAR}) {
        if (liesWithin(detail, tolerance)) return detail;
    }
    return Detail::FULL;
}

InstanceBatch::Kind WorldThing::Kind() const {
    // Tested first, so a model with a pattern is never treated as a figure.
    if (model->pattern != Vec2(0)) return InstanceBatch::Kind::PATTERN;
    return model->parts.size() > 1 && model->parts[0].jointIndex >= 0 ? InstanceBatch::Kind::FIGURE
                                                                      : InstanceBatch::Kind::BODY;
}

bool WorldThing::CanBeMerged() const {
    const WorldRenderer::Look& look = options.look;
    return options.isStatic && BlendModeOf(look) == BlendMode::OPAQUE && look.glimmer == 0 && look.whiteness == 0 &&
           model->shadowScale == 1 && Kind() != InstanceBatch::Kind::PATTERN;
}

Mat4 WorldThing::PartMatrix(const Model::Part& part) const {
    if (part.jointIndex < 0) return at;
    const auto joint = static_cast<std::size_t>(part.jointIndex);
    // A joint's matrix replaces the thing's own and is not multiplied with it; a part without one
    // stands at its rest place.
    return joint < joints.size() ? joints[joint] : glm::translate(at, part.rest);
}

Mat4 WorldThing::ShadeMatrix(const ShadeDisc& shade) const {
    return at * Placement(shade.at + Vec3(0, SHADE_LIFT, 0), shade.turn, Vec3(shade.size.x / 2, 1, shade.size.y / 2));
}

std::uint32_t WorldThing::Dye(std::size_t i) const {
    const auto& dye = options.look.dyes[i];
    return MeshVertex::PackColour(dye ? ToLinear(*dye) : model->dyes[i]);
}

void WorldThing::Paint(Instance& instance) const {
    const WorldRenderer::Look& look = options.look;
    const Vec2 field = model->pattern;
    instance.tint = Vec4(ToLinear(look.tint), look.tint.a);
    // Tiling 2 on a field of 0.5 gives 4 fields in a metre; a size of 0 stays 0, which BODY_VERTEX
    // draws as stripes.
    instance.effects = {look.glimmer, look.whiteness, field.x > 0 ? look.tiling.x / field.x : 0,
                        field.y > 0 ? look.tiling.y / field.y : 0};
    for (std::size_t i = 0; i < 2; ++i) instance.dyes[i] = Dye(i);
}

}  // namespace render
