#include "screens/hud/ScreenLayerTopMain.h"

#include <string_view>
#include <utility>

#include "cafe/CafeController.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Tween.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/ButtonLook.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "platform/world/ParticleEffect.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/HappinessBar.h"
#include "screens/hud/PaymentUI.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "screens/overlays/cafe/ScreenOverlayCustomise.h"
#include "tutorial/FtueController.h"
#include "ui/AmountTexts.h"
#include "ui/PlainText.h"
#include "ui/localisation/LocalisationFacade.h"

REGISTER(ScreenLayerTopMain)

namespace {
constexpr std::string_view TOP_BAR_LAYER = "TopMain", LIFTED_TOP_BAR_LAYER = "MenuOverlay";
constexpr int TOP_BAR_ORDER = 0, LIFTED_TOP_BAR_ORDER = 10;
constexpr float MAP_PULSE_SCALE = 1.1f, MAP_PULSE_SECONDS = 0.4f;
}  // namespace

void ScreenLayerTopMain::OnCreate() {
    WithInstance::OnCreate();
    CurrencyController::_OnMoneyValueChanged->Add<&ScreenLayerTopMain::CurrencyController_OnMoneyValueChanged>(*this);
    CurrencyController::_OnGoldValueChanged->Add<&ScreenLayerTopMain::CurrencyController_OnGoldValueChanged>(*this);
    LocalisationFacade::_pOnTextRefresh().Add<&ScreenLayerTopMain::OnTextRefresh>(*this);
}

void ScreenLayerTopMain::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    _isPulsingMapButton = false;
    if (const Ref<CafeData> cafeData = GameController::_pCurrentCafeData()) _cafeData = cafeData;
    SetCafeNameAndFlag();
    ShowMapButtonAs(_isMapButtonBack);
    CurrencyController_OnMoneyValueChanged();
    CurrencyController_OnGoldValueChanged();
}

void ScreenLayerTopMain::OnExitScreen() {
    ScreenBaseProject::OnExitScreen();
    StopMapButtonPulse();
}

void ScreenLayerTopMain::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    if (_buyGoldButton) ButtonLook::SetLocked(*_buyGoldButton, FtueController::_pIsFtueModuleActive());
}

void ScreenLayerTopMain::OnTextRefresh() {
    SetCafeNameAndFlag();
    ShowMapButtonAs(_isMapButtonBack);
    CurrencyController_OnMoneyValueChanged();
    CurrencyController_OnGoldValueChanged();
}

Ref<HappinessBar> ScreenLayerTopMain::_pHappinessBar() const {
    return Object().GetBelow<HappinessBar>(SceneObject::Which::ALL);
}

Ref<Button> ScreenLayerTopMain::_pMapButton() const { return _mapButtonRect ? _mapButtonRect->Get<Button>() : nullptr; }

// ---- name and counters

void ScreenLayerTopMain::SetCafeNameAndFlag() {
    const Ref<CafeData> cafeData = GameController::_pCurrentCafeData();
    if (!cafeData) return;
    if (_cafeNameText) _cafeNameText->SetText(AsPlainText(cafeData->_pName()));
    if (_flagImage) _flagImage->SetSprite(cafeData->_pFlag());
    if (_moneyFlagImage) _moneyFlagImage->SetSprite(cafeData->_pFlag());
    if (_cafeNameFlagRect) _cafeNameFlagRect->RebuildLayout();
}

void ScreenLayerTopMain::CurrencyController_OnMoneyValueChanged() {
    const Ref<CurrencyController> currency = CurrencyController::_pInstance();
    if (!currency) return;
    _moneyText->SetText(MoneyText(currency->_pMoney()));
    CheckShouldPulseMapButton();
}

void ScreenLayerTopMain::CurrencyController_OnGoldValueChanged() {
    const Ref<CurrencyController> currency = CurrencyController::_pInstance();
    if (!currency) return;
    _goldText->SetText(GoldText(currency->_pGold()));
    CheckShouldPulseMapButton();
}

void ScreenLayerTopMain::PlayGoldPfx() {
    if (!_goldPfx) return;
    _goldPfx->Object().SetActive(true);
    _goldPfx->Play();
}

void ScreenLayerTopMain::PunchCounter(ePooledObjects pool) {
    if (pool != ePooledObjects::PAYMENT && pool != ePooledObjects::COIN) return;
    const Ref<UiRect>& icon = pool == ePooledObjects::COIN ? _coinDestinationRect : _cashDestinationRect;
    if (const Ref<ClipPlayer> player = icon ? icon->Get<ClipPlayer>() : nullptr) player->Play();
}

// ---- the map button

void ScreenLayerTopMain::OnBackMapButtonPressed() {
    if (_OnMapBackButtonPressed->HasListeners()) {
        _OnMapBackButtonPressed->Raise();
    } else {
        CafeController::ExitCafe();
    }
}

void ScreenLayerTopMain::ChangeMapButtonToBack() {
    ShowMapButtonAs(true);
    StopMapButtonPulse();
}

void ScreenLayerTopMain::ResetMapTextAndIcon() { ShowMapButtonAs(false); }

void ScreenLayerTopMain::ShowMapButtonAs(bool isBack) {
    _isMapButtonBack = isBack;
    if (_mapIcon) _mapIcon->SetActive(!isBack);
    if (_backIcon) _backIcon->SetActive(isBack);
    if (!_mapButtonText) return;
    _mapButtonText->SetText(Localise(isBack ? LOCALISE_NODE_BACK_TEXT : LOCALISED_NODE_WORLD_MAP_TEXT));
}

void ScreenLayerTopMain::CheckShouldPulseMapButton() {
    if (_OnMapBackButtonPressed->HasListeners() || !CurrencyController::_pExists()) return;
    if (CurrencyController::_pInstance()->CanAffordUnlockAnyCafe()) {
        StartMapButtonPulse();
    } else {
        StopMapButtonPulse();
    }
}

void ScreenLayerTopMain::StartMapButtonPulse() {
    if (!_mapButtonRect || _isPulsingMapButton) return;
    // A pulse from before the bar was shown may still be running.
    StopMapButtonPulse();
    _isPulsingMapButton = true;
    Tween::Scale(_mapButtonRect->Object(), MAP_PULSE_SCALE, MAP_PULSE_SECONDS)
        .Eased(Ease::IN_OUT_SINE)
        .Repeat(Tween::FOREVER, Tween::Loop::BACK_AND_FORTH);
}

void ScreenLayerTopMain::StopMapButtonPulse() {
    if (!_mapButtonRect) return;
    _isPulsingMapButton = false;
    Tween::KillAllOf(*_mapButtonRect);
    _mapButtonRect->Object().SetLocalScale(Vec3(1));
}

// ---- the other buttons

void ScreenLayerTopMain::BtnOnCafeNamePressed() {
    // It would close the manager and the panels that the lesson waits for.
    if (FtueController::_pIsFtueModuleActive()) return;
    ReturnToCafe();
    if (BuffModifierController::IsBuffModifierActive(GameDefines::EBuffModifierType::MOD_RENAME_CAFE)) {
        TryShowOverlay<ScreenOverlayCustomise>();
    } else if (TryShowOverlay<ScreenOverlayPremiumShop>()) {
        ScreenOverlayPremiumShop::_pInstance()->SnapToRenameCafeBundle();
    }
}

void ScreenLayerTopMain::BtnOnPurchaseGold() {
    if (FtueController::_pIsFtueModuleActive()) return;
    if (const auto shop = ScreenOverlayPremiumShop::_pInstance(); shop && !shop->_pIsShowing()) {
        ReturnToCafe();
        TryShowOverlay<ScreenOverlayPremiumShop>();
        shop->SnapToGoldBundles();
        PlaySound("INTERACT");
    }
    CameraController::OnUIButtonPressed();
}

/// An area's panel that is ended from outside leaves the camera on the area, and with it the HUD faded out.
void ScreenLayerTopMain::ReturnToCafe() {
    CloseAllOverlayScreens();
    const Ref<CameraController> camera = CameraController::_pInstance();
    if (camera && CameraController::_pIsFocused()) camera->UnFocusCamera();
}

// ---- above or below the overlays

void ScreenLayerTopMain::RequestOnTop(ScreenBase& screen, bool wantOnTop) {
    const bool hadAsked = std::erase(_wantedOnTopBy, Ref<ScreenBase>(screen)) > 0;
    if (wantOnTop) {
        _wantedOnTopBy.emplace_back(screen);
        MoveScreenLayerToTop();
    } else if (hadAsked && _wantedOnTopBy.empty()) {
        ResetScreenLayer();
    }
}

void ScreenLayerTopMain::MoveScreenLayerToTop() {
    _mainCanvas->SetSortingLayer(LIFTED_TOP_BAR_LAYER);
    _mainCanvas->SetSortingOrder(LIFTED_TOP_BAR_ORDER);
}

void ScreenLayerTopMain::ResetScreenLayer() {
    _mainCanvas->SetSortingLayer(TOP_BAR_LAYER);
    _mainCanvas->SetSortingOrder(TOP_BAR_ORDER);
}

// ---- things that fly

Vec3 ScreenLayerTopMain::PositionOf(const Ref<UiRect>& landing) const {
    return landing ? landing->Position() : Position();
}

Ref<PaymentUI> ScreenLayerTopMain::BorrowPaymentUI(ePooledObjects pool, float scale) {
    const Ref<ScreenCafeRoot> root = ScreenCafeRoot::_pInstance();
    const Ref<SceneObject> object = root ? root->BorrowBelowPopupRoot(pool, scale) : nullptr;
    return object ? object->Get<PaymentUI>() : nullptr;
}

bool ScreenLayerTopMain::DoCashExplosionFx(Vec3 uiStartPosition, Callback<> onReached, float scale) {
    return DoExplosionFx(uiStartPosition, _pMoneyUiPosition(), ePooledObjects::PAYMENT, std::move(onReached), scale);
}

bool ScreenLayerTopMain::DoCoinExplosionFx(Vec3 uiStartPosition, Callback<> onReached) {
    return DoExplosionFx(uiStartPosition, _pCoinUiPosition(), ePooledObjects::COIN, std::move(onReached), 1);
}

bool ScreenLayerTopMain::DoHappyExplosionFx(Vec3 uiStartPosition, Callback<> onReached) {
    return DoExplosionFx(uiStartPosition, _pHappinessUiPosition(), ePooledObjects::HAPPY_FACE, std::move(onReached), 1,
                         true);
}

bool ScreenLayerTopMain::DoUnHappyExplosionFx(Vec3 uiStartPosition, Callback<> onReached) {
    return DoExplosionFx(uiStartPosition, _pHappinessUiPosition(), ePooledObjects::UNHAPPY_FACE, std::move(onReached),
                         1, true);
}

bool ScreenLayerTopMain::DoExplosionFx(Vec3 uiStartPosition, Vec3 destination, ePooledObjects objectPool,
                                       Callback<> onReached, float scale, bool isFromCafe) {
    const Ref<PaymentUI> icon = BorrowPaymentUI(objectPool, scale);
    if (!icon) return false;
    icon->SetPosition(uiStartPosition);
    icon->InitialiseExplosion(destination, objectPool, std::move(onReached), scale, isFromCafe);
    return true;
}

void ScreenLayerTopMain::MovePaymentUIFromWorldPosition(double amount, Vec3 worldPosition, Callback<> onComplete) {
    const Ref<PaymentUI> label = BorrowPaymentUI(ePooledObjects::PAYMENT, 1);
    if (!label) return;
    if (Vec3 place; ScreenCafeRoot::_pInstance()->WorldToCanvasPoint(worldPosition, place)) label->SetPosition(place);
    label->Initialise(amount, std::move(onComplete));
    label->StayWith(worldPosition);
}

void ScreenLayerTopMain::MovePaymentUIFromUIPosition(double amount, Vec3 uiPosition, Callback<> onReached) {
    const Ref<PaymentUI> label = BorrowPaymentUI(ePooledObjects::PAYMENT, 1);
    if (!label) return;
    label->SetPosition(uiPosition);
    label->Initialise(amount, std::move(onReached));
}
