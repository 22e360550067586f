#pragma once

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class AdButton;
class Button;
class ClipPlayer;
class Image;
class InventoryItemBase;
class ParticleEffect;
class RichText;

/// One table style, wallpaper, floor or carpet in the customisation overlay, with the one button that fits it. Slots
/// are pooled, and show another item each time.
class CustomiseSlot final : public Component {
public:
    /// A slot has put its item to use.
    static inline PerRun<Event<>> _OnSetPressed;

    void Setup(Ref<InventoryItemBase> item, bool isUnlocked);
    void RefreshSetAndInUseButtons();
    /// The item is then owned in every café.
    void AddToInventory();

    void BtnOnSet();
    void BtnOnPurchase();
    void AdButton_OnPressed();

    void OnCreate() override;
    void OnUpdate() override;

private:
    bool CanAfford() const;
    void UpdatePurchaseButton();
    void OnAdRewarded(Ref<InventoryItemBase> item);

    Ref<RichText> _title, _goldAmount;
    Ref<Image> _icon;
    Ref<SceneObject> _btnSet, _btnPurchase, _btnWatchAd, _btnLocked, _btnInUse;
    Ref<AdButton> _adButton;
    Ref<SceneObject> _selectedBorder, _questionMark;
    /// Plays when the item is put to use.
    Ref<ClipPlayer> _animation;
    Ref<ParticleEffect> _revealPfx;
    /// Buying costs nothing.
    bool _isFree = false;

    Ref<InventoryItemBase> _inventoryItem;
    bool _isUnlocked = false;
    bool _isWatchingAd = false;
    Ref<Button> _purchaseButton;

    FIELDS(Component, _title, _goldAmount, _icon, _btnSet, _btnPurchase, _btnWatchAd, _btnLocked, _btnInUse, _adButton,
           _selectedBorder, _questionMark, _animation, _revealPfx, _isFree)
    HANDLERS(BtnOnSet, BtnOnPurchase)
};
