#pragma once

#include <string>
#include <vector>

#include "platform/ui/Graphic.h"

class ParticleEffect;
struct ParticleQuad;

/// Shows the particle effects on its object and below it on the canvas, in their turn among the elements, instead of in
/// the world. A small model is shown as its emitter's flat shape.
class UiParticles final : public Graphic {
public:
    UiParticles() { _takesPresses = false; }
    void OnEnable() override;
    void OnDisable() override;
    void Paint(const PaintContext& context) override;

private:
    void PaintParticle(Painter& painter, const ParticleQuad& particle, Vec2 middle) const;

    /// How many canvas units a metre of the effects is.
    float _unitsPerMetre = 200;
    /// When set, every particle is this icon.
    std::string _icon;
    std::vector<Ref<ParticleEffect>> _effects;

    FIELDS(Graphic, _unitsPerMetre, _icon)
};
