/*
 * Opens a small price panel over a point in the world and sells what lies there for money or gold.
 * Show stores the prices, the point and the callback, then grows the panel; while it is enabled,
 * each late update moves it to the point and redraws its buttons. A purchase takes the payment,
 * tells the callback, reports the spending and closes. Two flags steer this: _isPanelAnimating
 * covers the growing and shrinking, _isEnabled the time in which it can sell.
 */
#include "screens/hud/panels/CafeUpgradePanel.h"

#include <utility>

#include "cafe/CafeController.h"
#include "core/singletons/Facades.h"
#include "flow/camera/CameraController.h"
#include "gamedata/GlobalDefines.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/PressReceiver.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "platform/world/Camera.h"
#include "screens/Elements.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/PanelPayments.h"
#include "ui/UIData.h"
#include "ui/haptics/HapticManager.h"
#include "ui/localisation/LocalisationFacade.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(CafeUpgradePanel)

void CafeUpgradePanel::OnCreate() {
    WithInstance::OnCreate();
    Object().SetActive(false);
    CafeController::_OnExitCafe->Add<&CafeUpgradePanel::OnExitCafe>(*this);
    LocalisationFacade::_pOnTextRefresh().Add<&CafeUpgradePanel::ShowPrices>(*this);
}

void CafeUpgradePanel::OnDestroy() {
    CafeController::_OnExitCafe->RemoveAll(*this);
    WithInstance::OnDestroy();
}

void CafeUpgradePanel::OnDisable() {
    // Runs on each way of going inactive, also when a parent is switched off halfway through a
    // tween. Clearing the flag here keeps a later Show from being refused.
    CameraController::_pCanPanAndZoom(true);
    _isPanelAnimating = false;
    Component::OnDisable();
}

void CafeUpgradePanel::Show(double costMoney, double costGold, Vec3 worldPosition, Callback<bool> onPurchased) {
    if (_isPanelAnimating) return;
    _onPurchased = std::move(onPurchased);
    _costMoney = costMoney;
    _costGold = costGold;
    _worldPosition = worldPosition;
    // The texts are also rewritten from the stored costs when the language texts refresh, so the
    // costs must be set before this call.
    ShowPrices();
    _camera = Camera::Main();

    Object().SetActive(true);
    if (_raycaster) _raycaster->SetEnabled(true);
    _isPanelAnimating = true;
    _contents->Object().SetLocalScale(Vec3(0));
    Tween::Scale(_contents->Object(), 1, OPEN_SECONDS).OnComplete(*this, [this] { _isPanelAnimating = false; });
    // Set at once, not when the growing ends: the panel can already sell while it opens, though
    // BtnOnClose still waits for the end.
    _isEnabled = true;
    _OnOpened->Raise();
}

void CafeUpgradePanel::ShowPrices() {
    Elements::SetText(_txtCostGold,
                      GlobalDefines::DoubleToFormattedString(_costGold, GlobalDefines::NUMBERSUFFIXCOLOR));
    Elements::SetText(_txtCostMoney,
                      GlobalDefines::DoubleToFormattedString(_costMoney, GlobalDefines::NUMBERSUFFIXCOLOR));
}

void CafeUpgradePanel::OnLateUpdate() {
    Component::OnLateUpdate();
    if (!_camera || !_isEnabled) return;
    FollowWorldPosition();
    UpdateButtons();
}

void CafeUpgradePanel::FollowWorldPosition() {
    Vec3 onCanvas;
    // The point goes from world to screen to canvas. When the second step fails, the panel keeps
    // its last position.
    if (Facades<ScreenFacade>::Instance()->ScreenToCanvasWorldPoint(Vec2(_camera->ToScreen(_worldPosition)), onCanvas))
        Object().SetPosition(onCanvas);
}

void CafeUpgradePanel::UpdateButtons() {
    // Asked anew in each late update, so the buttons follow a balance that changes while the panel
    // is open.
    const bool hasMoney = PanelPayments::HasMoney(_costMoney), hasGold = PanelPayments::HasGold(_costGold);
    if (_btnUpgradeMoney) _btnUpgradeMoney->SetInteractable(hasMoney);
    if (_btnUpgradeGold) _btnUpgradeGold->SetInteractable(hasGold);
    Elements::SetSprite(_imgButtonMoney, Panels::FaceFor(Panels::Price::MONEY, hasMoney));
    Elements::SetSprite(_imgButtonGold, Panels::FaceFor(Panels::Price::GOLD, hasGold));
    Elements::SetSprite(_imgIconMoney, UIData::GetMoneySprite(hasMoney));
    Elements::SetSprite(_imgIconGold, UIData::GetCoinSprite(hasGold));
}

void CafeUpgradePanel::Purchase(bool isWithMoney) {
    CameraController::OnUIButtonPressed();
    // Once it closes, the zone is sold.
    if (!_isEnabled) return;
    constexpr auto REASON = GameDefines::EDeductCurrencyReason::CAFE_UPGRADE;
    // LATER holds the report back until the callback has run, so that it can tell what was bought.
    // SendSpendEvent below must therefore stay after the callback.
    const bool isPaid = isWithMoney ? PanelPayments::TryPayMoney(_costMoney, REASON, PanelPayments::Report::LATER)
                                    : PanelPayments::TryPayGold(_costGold, REASON, PanelPayments::Report::LATER);
    if (!isPaid) return;
    Panels::PlayPressSound();
    HapticManager::DoHaptic(eHapticType::SELECTION);
    _onPurchased(isWithMoney);
    PanelPayments::SendSpendEvent();
    ClosePanel();
}

void CafeUpgradePanel::BtnOnClose() {
    if (_isPanelAnimating) return;
    Panels::PlayPressSound();
    CameraController::OnUIButtonPressed();
    ClosePanel();
}

void CafeUpgradePanel::ClosePanel() {
    _isPanelAnimating = true;
    if (_raycaster) _raycaster->SetEnabled(false);
    // The end of an opening would report the closing as over.
    Tween::KillAllOf(_contents->Object());
    Tween::Scale(_contents->Object(), 0, CLOSE_SECONDS).OnComplete(*this, [this] {
        Object().SetActive(false);
        _isPanelAnimating = false;
    });
    // Cleared as the shrinking starts, not when it ends: from here on a press buys nothing and the
    // panel stops following its point.
    _isEnabled = false;
}
