#include "screens/hud/panels/AreaPanelBase.h"

#include <algorithm>
#include <string_view>

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaBase.h"
#include "core/helpers/ColourTag.h"
#include "economy/currency/CurrencyController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/PointerListener.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "screens/Elements.h"
#include "screens/hud/panels/HoldRing.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/PanelPayments.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/hud/panels/UpgradeSlot.h"
#include "tutorial/FtueController.h"
#include "ui/AmountTexts.h"
#include "ui/UIData.h"

REGISTER(AreaPanelBase)

namespace {
constexpr Vec3 MEGA_UPGRADE_PUNCH{1.1f};
constexpr float MEGA_UPGRADE_PUNCH_SECONDS = 0.25f;
/// Added to the wait for a hold's first repeat, so that an unhurried click buys one level and no more.
constexpr double CLICK_GRACE_SECONDS = 0.25;
}  // namespace

void AreaPanelBase::OnCreate() {
    Component::OnCreate();
    if (_upgradeBtn) ListenForHold();
    Elements::SetActive(_megaUpgradePfx, false);
}

void AreaPanelBase::OnEnable() {
    Component::OnEnable();
    CafeAreaBase::_OnUpgrade->Add<&AreaPanelBase::Refresh>(*this);
    CafeAreaBase::_OnMegaUpgrade->Add<&AreaPanelBase::DoMegaUpgradePfx>(*this);
    ClearHold();
    if (_megaUpgradeBg) _megaUpgradeBg->SetLocalScale(Vec3(1));
}

void AreaPanelBase::OnDisable() {
    CafeAreaBase::_OnUpgrade->RemoveAll(*this);
    CafeAreaBase::_OnMegaUpgrade->RemoveAll(*this);
    // It would play again with the next showing.
    Elements::SetActive(_megaUpgradePfx, false);
    Component::OnDisable();
}

void AreaPanelBase::OnAppPause(bool isPaused) {
    Component::OnAppPause(isPaused);
    if (isPaused) ClearHold();
}

void AreaPanelBase::OnUpdate() {
    Component::OnUpdate();
    if (!CurrencyController::_pExists() || !_area) return;
    UpdateHold();
    UpdatePurchaseAndUpgradeButtonInteractable();
    UpdateUpgradeButtonParts();
}

// ---- drawing

void AreaPanelBase::Refresh() {
    if (!CafeController::_pExists()) return;
    _area = Panels::CurrentArea();
    if (!_area) {
        Log::Error("[AreaPanelBase]  Area Item null");
        return;
    }
    _isPurchased = _area->IsBought();
    _purchaseCost = _upgradeCost = _area->GetAreaUpgradeCost();
    RefreshAreaHeaderValues();
    SetPurchaseAndUpgradeButtonCost();
    Elements::SetText(_itemLevel, Panels::LevelText(_area->_pLevel()));
    Elements::SetActive(_itemLevel, _isPurchased);
    for (const Ref<UpgradeSlot>& slot : _upgradeSlots) {
        if (slot) slot->Refresh();
    }
}

void AreaPanelBase::RefreshAreaHeaderValues() {
    Setup();
    SetMegaUpgradeValues();
}

void AreaPanelBase::SetMegaUpgradeValues() {
    if (_megaUpgradeBar) _megaUpgradeBar->SetValue(_isPurchased ? _area->LevelProgressNormalised() : 0);
}

void AreaPanelBase::SetPurchaseAndUpgradeButtonCost() { Elements::SetText(_txtUpgradeCost, AmountText(_upgradeCost)); }

void AreaPanelBase::UpdatePurchaseAndUpgradeButtonInteractable() {
    if (_isFree) return Panels::SetAffordable(_upgradeBtn, Panels::Price::MONEY, true);
    const bool hasMoney = PanelPayments::HasMoney(_upgradeCost);
    Panels::SetFace(_upgradeBtn, Panels::Price::MONEY, hasMoney);
    // A lesson locks and unlocks the buttons itself.
    if (_upgradeBtn && !FtueController::_pIsFtueModuleActive()) _upgradeBtn->SetInteractable(hasMoney);
}

void AreaPanelBase::UpdateUpgradeButtonParts() {
    const bool isMaxLevel = IsMaxLevel();
    if (!isMaxLevel) {
        const bool isFree = _isFree || _upgradeCost == 0;
        for (const Ref<SceneObject>& part : _freeObjs) Elements::SetActive(part, isFree);
        for (const Ref<SceneObject>& part : _moneyObjs) Elements::SetActive(part, !isFree);
    }
    Elements::SetActive(_upgradeBtn, !isMaxLevel);
    Elements::SetActive(_maxObj, isMaxLevel);
    if (_holdRing && _upgradeBtn) {
        const bool canHold = !isMaxLevel && _upgradeBtn->IsInteractable() && !FtueController::_pIsFtueModuleActive();
        const double waited = std::max(0.0, Clock::RealTime() - _previousUpgradeButtonHeldTime);
        _holdRing->Show(canHold, _isUpgradeButtonHeld,
                        static_cast<float>(waited / BUTTON_HOLD_INTERVALS[_buttonHoldIntervalIndex]));
    }
}

void AreaPanelBase::DoMegaUpgradePfx() {
    // It plays when it is switched on.
    Elements::SetActive(_megaUpgradePfx, false);
    Elements::SetActive(_megaUpgradePfx, true);
    if (!_megaUpgradeBg) return;
    Tween::KillAllOf(*_megaUpgradeBg);
    _megaUpgradeBg->SetLocalScale(Vec3(1));
    Tween::PunchScale(*_megaUpgradeBg, MEGA_UPGRADE_PUNCH, MEGA_UPGRADE_PUNCH_SECONDS);
}

void AreaPanelBase::PlayPageTransition(const char* clip) {
    if (_pageTransitionAnimation && _area && _area->_pAreaType() == GameDefines::EAreaType::TABLE)
        _pageTransitionAnimation->Play(clip);
}

std::string AreaPanelBase::ColourFormatted(Colour colour) { return ColourTag(colour); }

std::string AreaPanelBase::SecondsText(double seconds) {
    constexpr std::string_view LOCALISED_NODE_SEC = "SHARED_SEC";
    return GlobalDefines::DoubleToFormattedString(seconds, UIData::_pMoneyPrefix(), false, true) +
           ColourFormatted(UIData::_pAreaSpeedPrefix()) + " " + Elements::Localised(LOCALISED_NODE_SEC);
}

// ---- buying

bool AreaPanelBase::IsMaxLevel() const { return _area->_pLevel() >= _maxLevel - 1; }

void AreaPanelBase::BtnOnUpgrade() {
    if (!_area) return;
    if (IsMaxLevel()) {
        Refresh();
    } else if (_area->IsBought()) {
        DoUpgrade();
    } else {
        DoPurchase();
    }
}

void AreaPanelBase::DoPurchase() {
    _area->LevelUp();
    ScreenOverlayAreas::_pInstance()->MoveAreaPanelUpToFullPosition();
    Refresh();
    CurrencyController::_pInstance()->OnSomethingPurchased(EnumText(_area->_pAreaType()), _area->_pLevel());
}

void AreaPanelBase::DoUpgrade() {
    Panels::PlayPressSound();
    _area->LevelUp();
    Refresh();
    if (_holdRing) _holdRing->OnLevelBought();
    CurrencyController::_pInstance()->OnSomethingUpgraded(EnumText(_area->_pAreaType()), _area->_pLevel());
}

// ---- holding the button

void AreaPanelBase::ListenForHold() {
    PointerListener& listener = _upgradeBtn->Object().Add<PointerListener>();
    listener._onDown.Add(*this, [this](const PointerEvent&) { BeginHold(); });
    listener._onExit.Add(*this, [this](const PointerEvent&) { ClearHold(); });
    listener._onUp.Add(*this, [this](const PointerEvent&) { ClearHold(); });
}

void AreaPanelBase::BeginHold() {
    _previousUpgradeButtonHeldTime = Clock::RealTime() + CLICK_GRACE_SECONDS;
    _isUpgradeButtonHeld = true;
}

void AreaPanelBase::ClearHold() {
    _isUpgradeButtonHeld = false;
    _buttonHoldCount = 0;
    _buttonHoldIntervalIndex = 0;
}

void AreaPanelBase::UpdateHold() {
    if (!_upgradeBtn) return;
    if (!_upgradeBtn->IsInteractable() || IsMaxLevel()) return ClearHold();
    if (FtueController::_pIsFtueModuleActive() || !_isUpgradeButtonHeld) return;
    // Another finger has closed the overlay, or stepped to a page on which the button is hidden.
    if (!_upgradeBtn->IsActiveAndEnabled() || !_upgradeBtn->IsResponsive()) return ClearHold();
    const double now = Clock::RealTime();
    if (now - BUTTON_HOLD_INTERVALS[_buttonHoldIntervalIndex] <= _previousUpgradeButtonHeldTime) return;

    _previousUpgradeButtonHeldTime = now;
    if (++_buttonHoldCount >= BUTTON_HOLD_SPEED_CHANGE_STEP) {
        _buttonHoldIntervalIndex = std::min(_buttonHoldIntervalIndex + 1, BUTTON_HOLD_INTERVALS.size() - 1);
        _buttonHoldCount = 0;
    }
    BtnOnUpgrade();
}

// ---- slots

Ref<UpgradeSlot> AreaPanelBase::FindSlot(EAreaUpgradeType upgradeType) const {
    for (const Ref<UpgradeSlot>& slot : _upgradeSlots) {
        if (slot && slot->_pUpgradeType() == upgradeType) return slot;
    }
    return {};
}

Ref<Button> AreaPanelBase::FindSlotButton(EAreaUpgradeType upgradeType) const {
    const Ref<UpgradeSlot> slot = FindSlot(upgradeType);
    return slot ? slot->_pUpgradeButton() : Ref<Button>();
}
