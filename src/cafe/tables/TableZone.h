#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/Enum.h"
#include "platform/frame/Routine.h"
#include "platform/object/Component.h"

class CafeAreaBase;
class HitBox;
class ModelRenderer;
class Tile;

/// A part of the dining room with its table places. The middle one is open from the start, the others are bought.
class TableZone final : public Component {
public:
    MEMBER_ENUM(EPosition, MIDDLE, LEFT, RIGHT)

    EPosition _pPosition() const { return _position; }
    bool _pIsUnlocked() const { return _isUnlocked; }
    const std::vector<Ref<CafeAreaBase>>& _pAreaTiles() const { return _areaTiles; }
    /// Those of them that are there, and are table places.
    std::vector<Ref<Tile>> Tiles() const;

    void Initialise();
    /// Offers a locked zone for sale.
    void OnPressed();
    /// The panel has taken the price.
    void OnPurchased(bool isPurchasedMoney);
    void Unlock();
    void ApplyCarpetMaterial();
    Vec3 GetRandomWaiterWanderPosition() const;

    void OnCreate() override;

private:
    static constexpr std::string_view LOG_PREFIX = "[TableZone] ";
    /// From the tap area to where the camera goes.
    static constexpr Vec3 CAMERA_OFFSET{0, 0, 5};
    static constexpr float ANGLED_CAMERA_OFFSET_X = 4;

    static void SetObjsActive(std::initializer_list<Ref<SceneObject>> objects, bool isActive);
    std::string SaveKey() const;
    bool CanBePressed() const;
    void ShowLockState();
    void AddTilesToCafe();
    void ValidateTile(Ref<Tile> tile);
    void MoveCameraHere(float offsetX) const;
    Routine RescanNavigation();

    bool _isInitUnlocked = false;
    EPosition _position = EPosition::MIDDLE;
    Ref<SceneObject> _tilesRoot, _lockedObj, _tapAreaObj, _unlockPfx;
    /// Round the whole zone: where the ways are worked out anew when it opens.
    Ref<HitBox> _collider;
    std::vector<Ref<CafeAreaBase>> _areaTiles;
    std::vector<Ref<SceneObject>> _waiterWanderPoints;
    Ref<ModelRenderer> _carpetRenderer;
    Ref<SceneObject> _carpetObj;

    bool _isUnlocked = false;
    double _purchaseCostMoney = 0;
    double _purchaseCostGold = 0;

    FIELDS(Component, _isInitUnlocked, _position, _tilesRoot, _lockedObj, _tapAreaObj, _unlockPfx, _collider,
           _areaTiles, _waiterWanderPoints, _carpetRenderer, _carpetObj)
    HANDLERS(OnPressed)
};
