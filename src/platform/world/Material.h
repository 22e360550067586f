#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Colour.h"
#include "platform/object/DataAsset.h"
#include "platform/render/WorldRenderer.h"

/// How the surfaces of models look, shared by all renderers that use it: a change shows on all of them.
///
/// Recipes mark the shapes that take colours from outside with "dye": 1 or 2. A material may name its colours, so that
/// code can set them without knowing which shapes they are for.
class Material final : public DataAsset {
public:
    struct Dye {
        std::string name;
        Colour colour;
        RECORD(name, colour)
    };

    /// A name that the material does not have is an error line.
    void SetColour(std::string_view name, Colour colour);
    Colour GetColour(std::string_view name) const;

    /// How often the pattern is repeated, across and down, against the model's own measure.
    void SetTiling(Vec2 tiling);
    Vec2 Tiling() const { return _tiling; }
    void SetTint(Colour tint);
    Colour Tint() const { return _tint; }

    /// What renderers hand on to the picture.
    WorldRenderer::Look Look() const;
    /// Counts up with every change.
    int Version() const { return _version; }

private:
    Dye* Find(std::string_view name);

    /// The first for shapes with dye 1, the second for dye 2.
    std::vector<Dye> _dyes;
    Colour _tint;
    Vec2 _tiling{1};
    BlendMode _blendMode = BlendMode::OPAQUE;
    float _glimmer = 0;
    int _version = 1;

    FIELDS(DataAsset, _dyes, _tint, _tiling, _blendMode, _glimmer)
};
