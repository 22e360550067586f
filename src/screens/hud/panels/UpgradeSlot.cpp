/*
 * Shows the level and the two prices of one upgrade track and sells its next level for money or
 * gold. Refresh reads the levels and prices from the current area and stores them; OnUpdate and
 * the two press handlers work from these stored values. Both handlers check CanUpgrade, take the
 * payment and then share Upgrade, which raises the level in the area and calls Refresh for the
 * next price.
 */
#include "screens/hud/panels/UpgradeSlot.h"

#include <fmt/format.h>

#include "cafe/areas/CafeAreaBase.h"
#include "economy/currency/CurrencyController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "screens/Elements.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/PanelPayments.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "tutorial/FtueController.h"
#include "ui/AmountTexts.h"

REGISTER(UpgradeSlot)

void UpgradeSlot::Refresh() {
    const Ref<CafeAreaBase> area = Panels::CurrentArea();
    if (!area) return;
    Elements::SetActive(_moneyButtonElements, !_isFree);
    Elements::SetActive(_freeButtonElements, _isFree);
    _area = area;
    _area->GetAreaUpgradeLevels(_upgradeType, _level, _maxLevel);
    Elements::SetText(_txtLevel, Panels::LevelText(_level));
    // Levels count from 0 but are shown from 1: _level 2 with _maxLevel 4 reads 3/5 and fills the
    // bar to 0.6.
    Elements::SetText(_txtLevelProgress, fmt::format("{0}/{1}", _level + 1, _maxLevel + 1));
    // A _maxLevel of -1 would make the divisor zero, so a negative one leaves the bar alone.
    if (_progressBar && _maxLevel >= 0)
        _progressBar->SetValue(static_cast<float>(_level + 1) / static_cast<float>(_maxLevel + 1));
    // RefreshCosts uses this text without a check of its own, so a slot that lacks it skips the
    // prices and the switching of the buttons.
    if (_txtUpgradeCost) RefreshCosts();
}

void UpgradeSlot::RefreshCosts() {
    const bool isForSale = _level < _maxLevel;
    Elements::SetActive(_upgradeButton, isForSale);
    Elements::SetActive(_upgradeCoinButton, isForSale);
    Elements::SetActive(_maxObj, !isForSale);
    _upgradeCost = _area->GetAreaItemUpgradeCostMoney(_upgradeType);
    _upgradeGoldCost = _area->GetAreaItemUpgradeGoldCost(_upgradeType);
    _txtUpgradeCost->SetText(AmountText(_upgradeCost, true));
    Elements::SetText(_txtCoinUpgradeCost, AmountText(_upgradeGoldCost));
}

void UpgradeSlot::OnUpdate() {
    Component::OnUpdate();
    if (!CurrencyController::_pExists()) return;
    // The balance can change without a Refresh, so it is compared on each update. A free slot
    // counts as affordable whatever its cost.
    const bool hasMoney = _isFree || PanelPayments::HasMoney(_upgradeCost);
    Panels::SetFace(_upgradeButton, Panels::Price::MONEY, hasMoney);
    // A lesson locks and unlocks the buttons itself, unless they are free.
    if (_upgradeButton && (_isFree || !FtueController::_pIsFtueModuleActive()))
        _upgradeButton->SetInteractable(hasMoney);
}

/// The second half of a double tap would also open the shop, for the next price.
bool UpgradeSlot::CanUpgrade() const { return _level < _maxLevel && Panels::CurrentArea() && !Pointers::IsSecondTap(); }

void UpgradeSlot::BtnOnUpgrade() {
    // The payment comes last in the condition, so nothing is taken at the last level or on a
    // second tap.
    if (CanUpgrade() && PanelPayments::TryPayMoneyUnlessFree(_isFree, _upgradeCost, _purchaseReason))
        Upgrade(_upgradeButtonAnimation);
}

void UpgradeSlot::BtnOnUpgradeGold() {
    if (!CanUpgrade()) return;
    if (!PanelPayments::HasGold(_upgradeGoldCost)) return ScreenOverlayAreas::_pInstance()->OpenShop();
    if (PanelPayments::TryPayGold(_upgradeGoldCost, GameDefines::EDeductCurrencyReason::STAFF_UPGRADE,
                                  PanelPayments::Report::LATER))
        Upgrade(_upgradeCoinButtonAnimation);
}

void UpgradeSlot::Upgrade(const Ref<ClipPlayer>& pressAnimation) {
    Elements::Play(pressAnimation);
    Panels::PlayPressSound();
    // Refresh reads the level back from the area, so this has to come first; otherwise the slot
    // would go on showing the old level and price.
    Panels::CurrentArea()->UpgradeAreaItem(_upgradeType);
    ScreenOverlayAreas::_pInstance()->RefreshAreaHeaderValues();
    Refresh();
    PanelPayments::SendSpendEvent();
}
