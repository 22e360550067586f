/*
 * Paints particles of the effects at and below its object as canvas shapes or icons. OnEnable
 * gathers the effects and marks them as being on a canvas, and OnDisable takes the mark back.
 * Paint collects their particles in canvas units, sorts them together and hands them one by one to
 * PaintParticle.
 */
#include "platform/ui/UiParticles.h"

#include <algorithm>

#include "platform/object/Registration.h"
#include "platform/ui/paint/Icons.h"
#include "platform/ui/paint/Painter.h"
#include "platform/world/ParticleEffect.h"

REGISTER(UiParticles)

namespace {
/// A bar with round ends. Its place and size are shares of the particle's size.
struct ParticleStroke {
    Vec2 at{0}, size{1};
    float degrees = 0;
    float opacity = 1;
};

const std::vector<ParticleStroke>& StrokesOf(ParticleQuad::Shape shape) {
    // Indexed by the number of the shape, so the rows must keep the order of ParticleQuad::Shape.
    // Later strokes lie over earlier ones, which makes SOFT denser towards its middle.
    static const std::vector<ParticleStroke> strokes[] = {
        /* DOT */ {{}},
        /* SOFT */ {{.opacity = 0.1f}, {.size = Vec2(0.66f), .opacity = 0.25f}, {.size = Vec2(0.33f), .opacity = 0.5f}},
        /* STAR */ {{.size = {0.16f, 1}}, {.size = {1, 0.16f}}, {.size = Vec2(0.36f)}},
        /* STREAK */ {{.size = {0.2f, 1}}},
        /* PAPER */ {{.size = {0.5f, 0.8f}}},
        /* HEART */ {{{-0.13f, 0}, {0.48f, 0.85f}, -40}, {{0.13f, 0}, {0.48f, 0.85f}, 40}},
    };
    return strokes[static_cast<int>(shape)];
}

Rect RectAround(Vec2 middle, Vec2 size) { return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}; }
}  // namespace

void UiParticles::OnEnable() {
    Graphic::OnEnable();
    // Gathered only here: an effect added below later is not shown until this is enabled again.
    _effects = Object().GetAllBelow<ParticleEffect>(SceneObject::Which::ALL);
    for (const Ref<ParticleEffect>& effect : _effects) effect->_isOnCanvas = true;
}

void UiParticles::OnDisable() {
    for (const Ref<ParticleEffect>& effect : _effects) {
        // An effect may have been destroyed in the meantime, which leaves its reference empty.
        if (effect) effect->_isOnCanvas = false;
    }
    Graphic::OnDisable();
}

void UiParticles::Paint(const PaintContext& context) {
    std::vector<ParticleQuad> particles;
    const Mat4 toOwn = glm::inverse(Object().WorldMatrix());
    for (const Ref<ParticleEffect>& effect : _effects) {
        if (effect)
            effect->Collect(glm::scale(toOwn * effect->Object().WorldMatrix(), Vec3(_unitsPerMetre)), NO_TURN,
                            particles);
    }
    // Sorts across effects; particles of equal order stay in the order in which they were
    // collected.
    std::ranges::stable_sort(particles, {}, &ParticleQuad::order);
    // Particles are placed about the pivot with y up, the painter counts from the upper left
    // corner with y down. In a size of 200 by 100 a pivot of (0.5, 0) lies at (100, 100).
    const Vec2 pivot = context.size * Vec2(Rectangle().Pivot().x, 1 - Rectangle().Pivot().y);
    for (const ParticleQuad& particle : particles) {
        context.painter.SetTint(_colour * particle.colour * Colour{1, 1, 1, context.alpha});
        PaintParticle(context.painter, particle, pivot + Vec2(particle.at.x, -particle.at.y));
    }
}

void UiParticles::PaintParticle(Painter& painter, const ParticleQuad& particle, Vec2 middle) const {
    // An icon takes the particle's size but not its turn.
    if (!_icon.empty()) return painter.Draw(Icons::Find(_icon), RectAround(middle, particle.size));
    const Quat turn = FromEuler({0, 0, particle.turn});
    for (const ParticleStroke& stroke : StrokesOf(particle.shape)) {
        const Vec2 size = stroke.size * particle.size;
        // The offset turns with the particle, so its strokes stay together. Half the shorter side
        // as corner makes round ends, and a circle of a square. The fill is white because Paint
        // has set the colour as tint.
        painter.Draw(Shape{.rect = RectAround(middle + Vec2(turn * Vec3(stroke.at * particle.size, 0)), size),
                           .corners = std::min(size.x, size.y) / 2,
                           .fill = Colour{1, 1, 1, stroke.opacity},
                           .degrees = particle.turn + stroke.degrees});
    }
}
