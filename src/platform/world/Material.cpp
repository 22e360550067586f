/*
 * Keeps named colours, tint and tiling, and packs them into the Look that renderers pass on.
 * Setters raise the version only when a value really differs, and renderers compare versions to
 * notice it.
 */
#include "platform/world/Material.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

REGISTER(Material)

Material::Dye* Material::Find(std::string_view name) {
    for (Dye& dye : _dyes) {
        if (dye.name == name) return &dye;
    }
    Log::Error(fmt::format("The material has no colour {}", name), Name());
    return nullptr;
}

void Material::SetColour(std::string_view name, Colour colour) {
    Dye* dye = Find(name);
    if (!dye || dye->colour == colour) return;
    dye->colour = colour;
    ++_version;
}

Colour Material::GetColour(std::string_view name) const {
    // The cast only lets both methods share one search; nothing is written through the pointer.
    const Dye* dye = const_cast<Material*>(this)->Find(name);
    return dye ? dye->colour : Colour();
}

void Material::SetTiling(Vec2 tiling) {
    if (_tiling == tiling) return;
    _tiling = tiling;
    ++_version;
}

void Material::SetTint(Colour tint) {
    if (_tint == tint) return;
    _tint = tint;
    ++_version;
}

WorldRenderer::Look Material::Look() const {
    WorldRenderer::Look look{.tint = _tint, .glimmer = _glimmer, .tiling = _tiling, .blendMode = _blendMode};
    // Stops at the shorter list: surplus colours are ignored, and missing ones leave the Look's
    // defaults.
    for (std::size_t i = 0; i < std::min(_dyes.size(), look.dyes.size()); ++i) look.dyes[i] = _dyes[i].colour;
    return look;
}
