/*
 * Drives a ring timer from setup to pool. Setup binds the timed event, place, type and tap action;
 * Show makes it tappable and scales it in; OnUpdate redraws ring and mood from the event and the
 * table; Remove scales it out, and OnScaledOut hands it back. The type picks the icon, ring
 * sprite, size and mood, so Setup stores it before calling the helpers that read it. ReturnToPool
 * is the short way out, without the scaling, as when the café is left.
 */
#include "cafe/bubbles/Popup.h"

#include <utility>

#include "cafe/CafeController.h"
#include "cafe/ITimedEvent.h"
#include "cafe/areas/CafeAreaBase.h"
#include "cafe/jobs/Order.h"
#include "cafe/people/Character.h"
#include "cafe/tables/Tile.h"
#include "core/pools/ObjectPoolProject.h"
#include "flow/GameController.h"
#include "gamedata/CafeMenuItem.h"
#include "gamedata/FeatureController.h"
#include "gamedata/GameData.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/PressReceiver.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "tutorial/FtueController.h"

REGISTER(Popup)

namespace {

constexpr float POPUP_SCALE_IN_SECONDS = 0.75f;

void ShowPart(const Ref<SceneObject>& part, bool isShown) {
    // Skips parts already in the wanted state, as UpdateEmoji asks again on every update.
    if (part && part->IsActive() != isShown) part->SetActive(isShown);
}
void ShowPart(const Ref<Image>& part, bool isShown) {
    if (part) ShowPart(part->Object(), isShown);
}

/// A new player sees no moods before the lesson on upgrading a table.
bool AreMoodsShown() {
    constexpr auto LESSON = FtueModuleBase::EModuleType::UPGRADE_TABLE;
    if (!FeatureController::IsFeatureHappiness()) return false;
    // Having the lesson disabled in the game data counts like finishing it; otherwise players who
    // never get the lesson would never see moods.
    return FtueController::IsFtueModuleComplete(LESSON) || GameController::_pGameData()->IsFTUEModuleDisabled(LESSON);
}

}  // namespace

void Popup::OnCreate() {
    CafeController::_OnExitCafe->Add<&Popup::OnExitCafe>(*this);
    CafeAreaBase::_OnMegaUpgrade->Add<&Popup::SetIcon>(*this);
}

void Popup::Initialise() {
    _button->SetInteractable(true);
    _buttonImage->SetTakesPresses(true);
}

void Popup::Setup(Ref<ITimedEvent> timedEvent, Vec3 worldPosition, EPopupType type, Callback<> onPressed,
                  const std::string& text) {
    _OnButtonPressed = std::move(onPressed);
    _type = type;
    _worldPosition = worldPosition;
    _timedEvent = timedEvent;
    _table = timedEvent.As<Tile>();
    // Show returns early while this is set, so a popup that is used again has to start with it
    // cleared.
    _isShowing = false;

    // A timed event shows at once; the other types stay hidden and deaf to taps until the owner
    // calls Show.
    if (type == EPopupType::TIMED_EVENT) {
        Show();
    } else {
        SetTakesTaps(false);
        ShowPart(_background, false);
    }
    if (_progressBar && type != EPopupType::NULL_) _progressBar->SetSprite(RingSprite());
    ShowPart(_amountTag, !text.empty());
    UpdatePopupAmountText(text);
    SetSortOrder(0);
    SetSize();
    SetIcon();
    UpdateRings();
    _OnSetup->Raise(*this);
}

const Sprite& Popup::RingSprite() const {
    if (_type == EPopupType::ORDERING) return _fillOrder;
    return _type == EPopupType::PAYING ? _fillPay : _fillPrep;
}

void Popup::SetSize() {
    if (!_holder) return;
    const bool isOverStaff = _type == EPopupType::COOKING || _type == EPopupType::MANAGER;
    _holder->Object().SetLocalScale(Vec3(isOverStaff ? _staffScale : _tableScale));
    _holder->SetAnchoredPosition({0, isOverStaff ? _staffLift : 0});
}

void Popup::SetTakesTaps(bool takesTaps) {
    if (_raycaster) _raycaster->SetEnabled(takesTaps);
}

void Popup::UpdatePopupAmountText(const std::string& text) {
    if (_amountText && !text.empty()) _amountText->SetText(text);
}

// A table answers with its own item, a cook with that of the current order. The result is null for
// other events and for a cook without an order, so callers check it.
Ref<CafeMenuItem> Popup::MenuItem() const {
    if (_table) return _table->_pMenuItem();
    const Ref<Character> cook = _timedEvent.As<Character>();
    return cook && cook->_pOrder() ? cook->_pOrder()->_pItem() : nullptr;
}

void Popup::SetIcon() {
    if (!_iconImage) return;
    ShowPart(_iconPayingImage, _type == EPopupType::PAYING);
    ShowPart(_iconManagerImage, _type == EPopupType::MANAGER);
    if (_type == EPopupType::NULL_) return;

    const bool showsDish = _type == EPopupType::ORDERING || _type == EPopupType::COOKING;
    ShowPart(_iconImage, showsDish);
    if (!showsDish || !CafeController::_pExists()) return;
    const Ref<CafeMenuItem> item = MenuItem();
    // With no item or no icon the image keeps its earlier sprite.
    if (item && item->_pIcon()) _iconImage->SetSprite(item->_pIcon());
}

void Popup::Show() {
    // Keeps a second call from counting the popup twice or restarting the scale-in.
    if (_isShowing) return;
    _isShowing = true;
    ShowPart(_background, true);
    SetTakesTaps(true);
    _button->SetInteractable(true);
    ScaleIn();
    ++*_popupCount;
}

void Popup::ScaleIn() {
    if (!_panel) return;
    SceneObject& panel = _panel->Object();
    // No older tween may go on changing the scale that the new one drives.
    Tween::FinishAllOf(panel);
    _isAnimatingIn = true;
    panel.SetLocalRotation(NO_TURN);
    panel.SetLocalScale(Vec3(0));
    _sequence = Tween::Scale(panel, 1, POPUP_SCALE_IN_SECONDS).Eased(Ease::OUT_BOUNCE).OnComplete(*this, [this] {
        _isAnimatingIn = false;
        _OnShown->Raise(*this);
    });
}

void Popup::Remove(float seconds) {
    if (_progressBar) _progressBar->SetFillAmount(1);
    // Only a popup that was showing shields its place. The exchange clears the flag in the same
    // step, so a repeated Remove adds no second shield.
    if (std::exchange(_isShowing, false)) ShieldPlace();
    SetTakesTaps(false);
    // A second Remove during the shrinking keeps the running tween and its completion callback,
    // whatever seconds it asks for.
    if (_panel && !_scaleOut.IsRunning()) {
        _scaleOut = Tween::Scale(_panel->Object(), 0, seconds).OnComplete(Callback<>::To<&Popup::OnScaledOut>(*this));
    }
    _OnRemove->Raise(*this);
}

void Popup::OnScaledOut() {
    _type = EPopupType::NULL_;
    ShowPart(_background, false);
    if (const Ref<ScreenCafeRoot> root = ScreenCafeRoot::_pInstance()) root->RemovePopup(this);
    ObjectPoolProject::ReturnObjectToPool(ePooledObjects::POPUP, Object());
}

void Popup::ReturnToPool() {
    if (_panel) {
        Tween::FinishAllOf(_panel->Object());
        _panel->Object().SetLocalScale(Vec3(1));
    }
    _isShowing = false;
    ObjectPoolProject::ReturnObjectToPool(ePooledObjects::POPUP, Object());
}

void Popup::OnExitCafe(GameDefines::ECafe) { ReturnToPool(); }

void Popup::OnUpdate() {
    // While it shrinks the ring stays full, even when its owner has begun the next job.
    if (!_scaleOut.IsRunning()) UpdateRings();
    UpdateEmoji();
}

void Popup::UpdateRings() {
    if (!_progressBar || !_timedEvent) return;
    // The ring shows the complement of the normalised time: a value of 0.25 fills three quarters.
    _progressBar->SetFillAmount(1 - _timedEvent->_pEventTimeNormalised());
    _progressBarBoost->SetFillAmount(1 - _timedEvent->_pBoostedTimeNormalised());
}

int Popup::NumGuests() const {
    // Reads the table unchecked and counts payers for every type but ORDERING, so UpdateEmoji
    // tests IsTablePopup and _table first.
    return _type == EPopupType::ORDERING ? _table->_pNumOrderingCustomers() : _table->_pNumPayingCustomers();
}

void Popup::UpdateEmoji() {
    const bool showsMood = IsTablePopup() && _table && NumGuests() > 0 && AreMoodsShown();
    // The type, passed as two flags, limits the question to the guests this popup serves: an angry
    // payer does not sour an ORDERING popup.
    _unhappy = showsMood && _table->HasUnhappyCustomers(_type == EPopupType::ORDERING, _type == EPopupType::PAYING);
    ShowPart(_goEmojiBg, showsMood);
    if (!showsMood) return;
    ShowPart(_goEmojiAngry, _unhappy);
    ShowPart(_goEmojiHappy, !_unhappy);
}

void Popup::BtnOnPressed() {
    // Cooks and the manager pass no table, so the mood lesson's check for its own table can't
    // refuse them.
    if (IsTapRefused(IsTablePopup() ? _table : nullptr)) return;
    if (_pulseAnimation) _pulseAnimation->Play();
    AcceptTap("INTERACT");
    ReportTap();
}

void Popup::ReportTap() {
    std::string_view location;
    if (_table) {
        location = "TABLE";
    } else if (const Ref<Character> cook = _timedEvent.As<Character>(); cook && _type == EPopupType::COOKING) {
        location = cook->_pCharacterType() == GameDefines::ECharacter::CHEF ? "KITCHEN" : "BAR";
    }
    const Ref<CafeMenuItem> item = MenuItem();
    // The count is sent and then cleared: three popups shown since the last report send 3, and the
    // next count starts at 0.
    ProjectAnalyticsFacade::OnPopupSpeedUpTapped(item ? EnumText(item->_pItemType()) : "", location, _popupCount);
    _popupCount = 0;
}
