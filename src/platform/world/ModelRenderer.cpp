/*
 * Carries a component's model, look and place over to its entry in the WorldRenderer. Setters only
 * store values and raise flags. Update compares the flags, the object's place version and the sum
 * of the material versions with what it sent last, then adds, moves or dresses the entry. Forget
 * removes the entry and asks for a new one, so the next Update builds it again.
 */
#include "platform/world/ModelRenderer.h"

#include "platform/object/Registration.h"
#include "platform/render/ModelLibrary.h"
#include "platform/world/ModelTheme.h"
#include "platform/world/WorldView.h"

REGISTER(ModelRenderer)

void ModelRenderer::OnEnable() {
    Component::OnEnable();
    WorldView::Add(*this);
}

void ModelRenderer::OnDisable() {
    WorldView::Remove(*this);
    Component::OnDisable();
}

void ModelRenderer::SetModel(std::string_view name) {
    if (_model == name) return;
    _model = name;
    _hasNewModel = true;
    WorldView::Check(_model);
}

void ModelRenderer::SetMaterial(Ref<Material> material) {
    if (_material == material) return;
    _material = material;
    _hasNewLook = true;
}

void ModelRenderer::SetSlotMaterial(int slot, Ref<Material> material) {
    // The |= keeps a change that an earlier setter noted. SlotMaterial also checks the range: a
    // slot other than 0 or 1 throws here, before the unchecked write below.
    _hasNewLook |= SlotMaterial(slot) != material;
    _slotMaterials[static_cast<std::size_t>(slot)] = material;
}

Vec2 ModelRenderer::Tiling() const { return _tiling.value_or(_material ? _material->Tiling() : Vec2(1)); }

void ModelRenderer::SetTiling(Vec2 tiling) {
    _hasNewLook |= _tiling != tiling;
    _tiling = tiling;
}

void ModelRenderer::SetTint(Colour tint) {
    _hasNewLook |= _tint != tint;
    _tint = tint;
}

void ModelRenderer::SetWhiteness(float whiteness) {
    _hasNewLook |= _whiteness != whiteness;
    _whiteness = whiteness;
}

void ModelRenderer::SetGlimmer(float glimmer) {
    _hasNewLook |= _glimmer != glimmer;
    _glimmer = glimmer;
}

void ModelRenderer::SetBlendMode(BlendMode blendMode) {
    _hasNewLook |= _blendMode != blendMode;
    _blendMode = blendMode;
}

void ModelRenderer::OnFieldsChanged() { _hasNewLook = true; }

WorldRenderer::Look ModelRenderer::Look() const {
    WorldRenderer::Look look;
    if (_material) look = _material->Look();
    for (std::size_t slot = 0; slot < _slotMaterials.size(); ++slot) {
        if (!_slotMaterials[slot]) continue;
        const auto dyes = _slotMaterials[slot]->Look().dyes;
        look.dyes[slot] = dyes[slot] ? dyes[slot] : dyes[0];
    }
    look.tiling = Tiling();
    look.tint = look.tint * _tint;
    look.whiteness = _whiteness;
    look.glimmer = std::max(look.glimmer, _glimmer);
    // OPAQUE counts as "not set", so it leaves a blended material as it is.
    if (_blendMode != BlendMode::OPAQUE) look.blendMode = _blendMode;
    return look;
}

/// Grows with every change of any of the materials.
int ModelRenderer::MaterialVersion() const {
    int sum = _material ? _material->Version() : 0;
    for (const Ref<Material>& material : _slotMaterials) sum += material ? material->Version() : 0;
    return sum;
}

void ModelRenderer::Place(WorldRenderer& renderer, WorldRenderer::Id drawn, const Mat4& at) {
    renderer.Move(drawn, at);
}

void ModelRenderer::Update(WorldRenderer& renderer, ModelLibrary& models) {
    const std::uint32_t version = Object().PlaceVersion();
    const int materialVersion = MaterialVersion();
    if (_hasNewModel) {
        Forget(renderer);
        // Forget raises this flag, so it has to be lowered afterwards, or the model would be added
        // anew in every Update.
        _hasNewModel = false;
        if (_model.empty()) return;
        _drawn = renderer.Add(models.Get(ModelTheme::Resolve(_model)), Object().WorldMatrix(),
                              {.look = Look(), .isStatic = _isStatic, .throwsShadow = _throwsShadow});
        // Add has the object's matrix already, but a FigureRenderer sends its joints in Place, and
        // a new entry still lacks them.
        Place(renderer, _drawn, Object().WorldMatrix());
    } else if (_placeVersion != version) {
        Place(renderer, _drawn, Object().WorldMatrix());
    }
    // The sum alone would miss a swap between two materials of equal version; the setters' flag
    // covers that.
    if (_hasNewLook || _materialVersion != materialVersion) renderer.Dress(_drawn, Look());
    _placeVersion = version;
    _materialVersion = materialVersion;
    _hasNewLook = false;
}

void ModelRenderer::Forget(WorldRenderer& renderer) {
    renderer.Remove(_drawn);
    _drawn = {};
    _hasNewModel = true;
}
