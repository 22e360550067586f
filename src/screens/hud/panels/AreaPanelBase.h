#pragma once

#include <array>
#include <string>
#include <vector>

#include "gamedata/GameDefines.h"
#include "platform/base/Colour.h"
#include "platform/object/Component.h"

class Button;
class CafeAreaBase;
class ClipPlayer;
class HoldRing;
class RichText;
class Slider;
class UpgradeSlot;

/// A page of the areas overlay: the level of the café's current area, and the button that buys the next one, again
/// and again while it is held. Subclasses set the level cap, write their own texts, and take the price.
class AreaPanelBase : public Component {
public:
    using EAreaUpgradeType = GameDefines::EAreaUpgradeType;

    Ref<Button> _pUpgradeBtn() const { return _upgradeBtn; }
    Ref<UpgradeSlot> _pStaffUpgradeSlot() const { return FindSlot(EAreaUpgradeType::EXTRA_STAFF); }
    Ref<Button> _pStaffUpgradeBtn() const { return FindSlotButton(EAreaUpgradeType::EXTRA_STAFF); }
    Ref<UpgradeSlot> _pStoreRoomUpgradeSlot() const { return FindSlot(EAreaUpgradeType::STORE_ROOM); }
    Ref<Button> _pStoreRoomUpgradeBtn() const { return FindSlotButton(EAreaUpgradeType::STORE_ROOM); }
    void _pIsFree(bool isFree) { _isFree = isFree; }

    /// Takes the café's current area, and draws it.
    virtual void Refresh();
    void RefreshAreaHeaderValues();
    /// Buys the area, or its next level.
    void BtnOnUpgrade();
    virtual void OnNavRight() {}
    virtual void OnNavLeft() {}
    void PlayPageTransitionAnimationLeft() { PlayPageTransition("TablePageMoveLeft"); }
    void PlayPageTransitionAnimationRight() { PlayPageTransition("TablePageMoveRight"); }

    /// The tag that colours what follows it in a text.
    static std::string ColourFormatted(Colour colour);

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnAppPause(bool isPaused) override;

protected:
    virtual void Setup() {}
    /// These two give; an override takes the price first.
    virtual void DoPurchase();
    virtual void DoUpgrade();
    virtual void UpdatePurchaseAndUpgradeButtonInteractable();
    virtual void SetPurchaseAndUpgradeButtonCost();
    virtual void SetMegaUpgradeValues();
    virtual void DoMegaUpgradePfx();

    /// "4.50 sec"
    static std::string SecondsText(double seconds);

    Ref<CafeAreaBase> _area;
    double _purchaseCost = 0, _upgradeCost = 0;
    /// The number of levels, not the highest one.
    int _maxLevel = 0;
    bool _isPurchased = false;
    bool _isAdShowing = false;
    bool _isFree = false;

private:
    /// A held button repeats so often at each interval, in real seconds, and then stays at the last.
    static constexpr int BUTTON_HOLD_SPEED_CHANGE_STEP = 5;
    static constexpr std::array BUTTON_HOLD_INTERVALS{0.1, 0.05, 0.025};

    bool IsMaxLevel() const;
    void UpdateUpgradeButtonParts();
    void PlayPageTransition(const char* clip);
    Ref<UpgradeSlot> FindSlot(EAreaUpgradeType upgradeType) const;
    Ref<Button> FindSlotButton(EAreaUpgradeType upgradeType) const;

    void ListenForHold();
    void BeginHold();
    void ClearHold();
    void UpdateHold();

    Ref<RichText> _itemLevel, _txtUpgradeCost;
    Ref<SceneObject> _megaUpgradeBg, _megaUpgradePfx;
    /// What the buttons show when the next level is free, and when it is not.
    std::vector<Ref<SceneObject>> _freeObjs, _moneyObjs;
    Ref<Slider> _megaUpgradeBar;
    Ref<ClipPlayer> _pageTransitionAnimation;
    Ref<Button> _upgradeBtn;
    /// Stands in the button's place at the last level.
    Ref<SceneObject> _maxObj;
    Ref<HoldRing> _holdRing;
    std::vector<Ref<UpgradeSlot>> _upgradeSlots;

    bool _isUpgradeButtonHeld = false;
    double _previousUpgradeButtonHeldTime = 0;
    int _buttonHoldCount = 0;
    std::size_t _buttonHoldIntervalIndex = 0;

    FIELDS(Component, _itemLevel, _txtUpgradeCost, _megaUpgradeBg, _megaUpgradePfx, _freeObjs, _moneyObjs,
           _megaUpgradeBar, _pageTransitionAnimation, _upgradeBtn, _maxObj, _holdRing, _upgradeSlots)
    HANDLERS(BtnOnUpgrade)
};
