#include "platform/world/ModelRenderer.h"

#include "platform/object/Registration.h"
#include "platform/render/ModelLibrary.h"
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
    look.tint = look.tint * _tint;
    look.whiteness = _whiteness;
    look.glimmer = std::max(look.glimmer, _glimmer);
    if (_blendMode != BlendMode::OPAQUE) look.blendMode = _blendMode;
    return look;
}

void ModelRenderer::Place(WorldRenderer& renderer, WorldRenderer::Id drawn, const Mat4& at) {
    renderer.Move(drawn, at);
}

void ModelRenderer::Update(WorldRenderer& renderer, ModelLibrary& models) {
    const std::uint32_t version = Object().PlaceVersion();
    const int materialVersion = _material ? _material->Version() : 0;
    if (_hasNewModel) {
        Forget(renderer);
        _hasNewModel = false;
        if (_model.empty()) return;
        _drawn = renderer.Add(models.Get(_model), Object().WorldMatrix(),
                              {.look = Look(), .isStatic = _isStatic, .throwsShadow = _throwsShadow});
        Place(renderer, _drawn, Object().WorldMatrix());
    } else if (_placeVersion != version) {
        Place(renderer, _drawn, Object().WorldMatrix());
    }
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
