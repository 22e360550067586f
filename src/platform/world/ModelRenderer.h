#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "platform/object/Component.h"
#include "platform/world/Material.h"

/// Shows a model at its object's place, as long as both are switched on.
///
/// Follows the object by itself; what stands still costs nothing. Setters do nothing when the value is equal. Without a
/// display it only keeps its values.
class ModelRenderer : public Component {
public:
    /// The name of a recipe in data/models; an empty one shows nothing.
    const std::string& ModelName() const { return _model; }
    void SetModel(std::string_view name);

    /// Shared with others; none shows the model's own colours.
    Ref<Material> GetMaterial() const { return _material; }
    void SetMaterial(Ref<Material> material);

    /// A model has a slot for its shapes with dye 1 and one for those with dye 2. A slot with a material of its own
    /// takes that one's colour for the slot, or its only colour; the others follow the renderer's material.
    static constexpr int MATERIAL_SLOTS = 2;
    Ref<Material> SlotMaterial(int slot) const { return _slotMaterials.at(static_cast<std::size_t>(slot)); }
    void SetSlotMaterial(int slot, Ref<Material> material);
    /// How often the pattern is repeated. Once set, it counts instead of the material's, for this renderer alone.
    Vec2 Tiling() const;
    void SetTiling(Vec2 tiling);

    /// Multiplies all colours; its alpha is the opacity.
    Colour Tint() const { return _tint; }
    void SetTint(Colour tint);
    /// How far everything turns white, 0 to 1.
    float Whiteness() const { return _whiteness; }
    void SetWhiteness(float whiteness);
    /// A band of light that runs over the thing, 0 to 1.
    float Glimmer() const { return _glimmer; }
    void SetGlimmer(float glimmer);
    /// Instead of the material's.
    void SetBlendMode(BlendMode blendMode);

    /// All of the above together, as it goes into the picture.
    WorldRenderer::Look Look() const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFieldsChanged() override;

    /// After the thing was added, or its object has moved.
    virtual void Place(WorldRenderer& renderer, WorldRenderer::Id drawn, const Mat4& at);
    /// Calls Place before the next picture.
    void MarkMoved() { _placeVersion = 0; }

private:
    friend class WorldView;
    void Update(WorldRenderer& renderer, class ModelLibrary& models);
    void Forget(WorldRenderer& renderer);
    int MaterialVersion() const;

    std::string _model;
    Ref<Material> _material;
    std::array<Ref<Material>, MATERIAL_SLOTS> _slotMaterials;
    std::optional<Vec2> _tiling;
    Colour _tint;
    float _whiteness = 0;
    float _glimmer = 0;
    BlendMode _blendMode = BlendMode::OPAQUE;
    /// Never moves and hardly ever changes: merged with its neighbours into one mesh.
    bool _isStatic = false;
    bool _throwsShadow = true;

    std::size_t _index = 0;  // among all that are on
    WorldRenderer::Id _drawn;
    std::uint32_t _placeVersion = 0;
    int _materialVersion = 0;
    bool _hasNewModel = true;
    bool _hasNewLook = false;

    FIELDS(Component, _model, _material, _slotMaterials, _tiling, _tint, _whiteness, _glimmer, _blendMode, _isStatic,
           _throwsShadow)
};
