#pragma once

#include "cafe/bubbles/WorldBubble.h"
#include "gamedata/GameDefines.h"

class Animator;

/// The angry face over a table. It shows itself while a guest who waits to order there is unhappy.
class EmojiBubble final : public WorldBubble {
public:
    bool _pShown() const { return _showing; }

    void Initialise();
    void Setup(Ref<Tile> table, Vec3 worldPosition, Callback<> onPressed);
    void ReturnToPool();
    void BtnOnPressed();

    void OnCreate() override;
    void OnUpdate() override;

private:
    void SetShowing(bool isShowing);
    void OnExitCafe(GameDefines::ECafe cafe);

    Ref<Animator> _anims;
    Ref<SceneObject> _goVisuals;
    Ref<Tile> _tileOwner;
    bool _showing = false;

    FIELDS(WorldBubble, _anims, _goVisuals)
    HANDLERS(BtnOnPressed)
};
