#pragma once

#include "gamedata/GameDefines.h"
#include "platform/object/Component.h"

class Button;
class CafeAreaBase;
class ClipPlayer;
class RichText;
class Slider;

/// A line of a panel that sells one track of the current area, such as its staff, for money or for gold.
class UpgradeSlot final : public Component {
public:
    GameDefines::EAreaUpgradeType _pUpgradeType() const { return _upgradeType; }
    Ref<Button> _pUpgradeButton() const { return _upgradeButton; }
    /// Of the money button. Refresh shows it.
    void _pIsFree(bool isFree) { _isFree = isFree; }

    void Refresh();
    void BtnOnUpgrade();
    /// Opens the shop when the gold is not enough.
    void BtnOnUpgradeGold();

    void OnUpdate() override;

private:
    void RefreshCosts();
    bool CanUpgrade() const;
    void Upgrade(const Ref<ClipPlayer>& pressAnimation);

    GameDefines::EAreaUpgradeType _upgradeType = GameDefines::EAreaUpgradeType::NULL_;
    GameDefines::EDeductCurrencyReason _purchaseReason = GameDefines::EDeductCurrencyReason::NULL_;
    Ref<RichText> _txtLevel, _txtLevelProgress, _txtUpgradeCost, _txtCoinUpgradeCost;
    Ref<Slider> _progressBar;
    Ref<Button> _upgradeButton, _upgradeCoinButton;
    Ref<ClipPlayer> _upgradeButtonAnimation, _upgradeCoinButtonAnimation;
    Ref<SceneObject> _freeButtonElements, _moneyButtonElements;
    /// Stands in the buttons' place at the last level.
    Ref<SceneObject> _maxObj;

    Ref<CafeAreaBase> _area;
    int _level = 0;
    /// The highest level, not their number.
    int _maxLevel = 0;
    double _upgradeCost = 0, _upgradeGoldCost = 0;
    bool _isFree = false;

    FIELDS(Component, _upgradeType, _purchaseReason, _txtLevel, _txtLevelProgress, _txtUpgradeCost, _txtCoinUpgradeCost,
           _progressBar, _upgradeButton, _upgradeCoinButton, _upgradeButtonAnimation, _upgradeCoinButtonAnimation,
           _freeButtonElements, _moneyButtonElements, _maxObj)
    HANDLERS(BtnOnUpgrade, BtnOnUpgradeGold)
};
