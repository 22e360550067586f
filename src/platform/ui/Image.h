#pragma once

#include "platform/base/Enum.h"
#include "platform/ui/Graphic.h"
#include "platform/ui/Sprite.h"

/// How a picture differs from its ordinary look. A value: each image has its own.
struct ImageMaterial {
    /// 1 takes all colour away, for what is locked.
    float grey = 0;
    /// 1 shows nothing but a dark shape, for what is still to be discovered.
    float mask = 0;
    /// Seconds from one gleam that sweeps over it to the next; 0: none.
    float glimmer = 0;

    bool operator==(const ImageMaterial&) const = default;
    RECORD(grey, mask, glimmer)
};

/// A picture, a bar or a ring.
class Image final : public Graphic {
public:
    /// None shows nothing, and still takes presses.
    const Sprite& GetSprite() const { return _sprite; }
    void SetSprite(const Sprite& sprite) { _sprite = sprite; }

    /// Which way it fills up. Shapes get shorter and keep their round ends, icons are cut off; ROUND goes clockwise
    /// from the top, for rings and discs.
    MEMBER_ENUM(Filling, WHOLE, RIGHT, LEFT, UP, DOWN, ROUND)
    /// 0 to 1.
    float FillAmount() const { return _fillAmount; }
    void SetFillAmount(float amount) { _fillAmount = glm::clamp(amount, 0.0f, 1.0f); }

    /// Of an icon; shapes take every form.
    void SetKeepsAspect(bool keepsAspect) { _keepsAspect = keepsAspect; }
    const ImageMaterial& Material() const { return _material; }
    void SetMaterial(const ImageMaterial& material) { _material = material; }

    void Paint(const PaintContext& context) override;

private:
    void PaintGlimmer(const PaintContext& context) const;

    Sprite _sprite;
    Filling _filling = Filling::WHOLE;
    float _fillAmount = 1;
    bool _keepsAspect = true;
    ImageMaterial _material;

    FIELDS(Graphic, _sprite, _filling, _fillAmount, _keepsAspect, _material)
};
