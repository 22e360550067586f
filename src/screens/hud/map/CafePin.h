#pragma once

#include "gamedata/GameDefines.h"
#include "platform/object/Component.h"
#include "platform/ui/Sprite.h"

class CafeData;
class CafeOnMap;
class Camera;
class CanvasGroup;
class Image;
class RichText;

/// Tells from the orbit what a house or a crate on the globe is: the café's name, and how it is had. It fades at the
/// globe's rim and while a café is focused. Touches on it are touches on its café.
class CafePin final : public Component {
public:
    void OnCreate() override;
    void OnLateUpdate() override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;

    /// After the camera has moved.
    static constexpr int LATE_ORDER = 100;

private:
    /// 1 when the café is in the middle of the globe's face, 0 on its rim, and less behind it.
    float Facing(const Camera& camera) const;
    void MoveToCafe(const Camera& camera);
    void ShowState();

    GameDefines::ECafe _cafe = GameDefines::ECafe::NULL_;
    /// The facing at which it has faded away.
    float _leastFacing = 0.1f;
    /// Metres above the café's ground.
    float _lift = 0;
    Ref<CanvasGroup> _group;
    Ref<RichText> _nameText, _priceText;
    Ref<SceneObject> _board, _openTag, _toBeWonTag, _comingSoonTag;
    Ref<Image> _priceTag;
    Sprite _affordableTag, _tooDearTag;

    Ref<CafeOnMap> _marker;
    Ref<CafeData> _data;
    /// 1 in the orbit, 0 at a café.
    float _orbitShare = 0;

    FIELDS(Component, _cafe, _leastFacing, _lift, _group, _nameText, _priceText, _board, _openTag, _toBeWonTag,
           _comingSoonTag, _priceTag, _affordableTag, _tooDearTag)
};
