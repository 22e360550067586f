#pragma once

#include <string_view>

#include "core/singletons/WithInstance.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"
#include "screens/ScreenBaseProject.h"

class CafeItemCard;
class ClipPlayer;
class InventoryItemBase;

/// Reveals what research has found: a card drops in face down, and a tap turns it over. The player owns the item
/// already.
class ScreenOverlayNewMenuItem final : public WithInstance<ScreenOverlayNewMenuItem, ScreenBaseProject> {
public:
    static inline PerRun<Event<>> _OnRevealed;

    Ref<Button> _pCollectButton() const { return _collectButton; }
    Ref<Button> _pTurnButton() const { return _turnButton; }
    Ref<ClipPlayer> _pAnim() const { return _anim; }

    void InitialiseCard(Ref<InventoryItemBase> item);
    void CloseScreen();

    void OnBtnTap();
    void OnBtnCollect();

    void OnUpdate() override;

private:
    static constexpr std::string_view SCREEN_ANIMATION_IN = "NewMenuItem_In";
    static constexpr std::string_view SCREEN_ANIMATION_REVEAL = "NewMenuItem_Reveal";
    static constexpr std::string_view SCREEN_ANIMATION_OUT = "NewMenuItem_Out";

    void OnShowScreen() override;

    Ref<ClipPlayer> _anim;
    Ref<Button> _collectButton, _turnButton;
    Ref<CafeItemCard> _cafeItemCard;
    Ref<SceneObject> _transformRays;
    /// The heading over a dish, and the one over anything else.
    Ref<SceneObject> _menuItemTitle, _styleTitle;
    bool _isComplete = false;
    bool _isRevealed = false;
    bool _isFtueActive = false;

    FIELDS(ScreenBaseProject, _anim, _collectButton, _turnButton, _cafeItemCard, _transformRays, _menuItemTitle,
           _styleTitle)
    HANDLERS(OnBtnTap, OnBtnCollect)
};
