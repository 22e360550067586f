#include "screens/hud/map/ScreenMap.h"

#include <string>

#include "economy/currency/CurrencyController.h"
#include "economy/offers/LaplandCafeController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "flow/map/MapController.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Sequence.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/UiRect.h"
#include "screens/CafeAwnings.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/shop/ScreenOverlayPremiumShop.h"
#include "tutorial/FtueController.h"
#include "ui/AmountTexts.h"
#include "ui/UIData.h"
#include "ui/haptics/HapticManager.h"

REGISTER(ScreenMap)

namespace {
constexpr float FADE_TO_BLACK_DELAY = 0.75f, FADE_TO_BLACK_DURATION = 0.25f;
constexpr float LOADING_SCREEN_DISPLAY_TIME = 1;

void SetUsable(const Ref<Button>& button, bool isUsable, const Sprite& usableFace) {
    if (!button) return;
    button->SetInteractable(isUsable);
    Elements::SetSprite(button->Object().Get<Image>(), isUsable ? usableFace : UIData::GetButtonSpriteInactiveSolid());
}

/// The one that the player came from, unless it has closed for good meanwhile.
GameDefines::ECafe CafeToReturnTo() {
    const GameDefines::ECafe cafe = GameController::_pCurrentCafe();
    return LaplandCafeController::IsClosed(cafe) ? GameDefines::ECafe::VARI_REREDAR : cafe;
}
}  // namespace

void ScreenMap::OnCreate() {
    WithInstance::OnCreate();
    CurrencyController::_OnGoldValueChanged->Add<&ScreenMap::RefreshBalances>(*this);
    CurrencyController::_OnMoneyValueChanged->Add<&ScreenMap::RefreshBalances>(*this);
    Elements::SetActive(_splashScreen, true);
    Elements::SetSprite(_imgLogo, UIData::GetLogoSprite());
    Elements::SetSprite(_imgLoadingBg, UIData::GetLoadingBackgroundSprite());
}

void ScreenMap::OnShowScreen() {
    ScreenBaseProject::OnShowScreen();
    if (_fadeToBlackCanvas) _fadeToBlackCanvas->SetAlpha(0);
    RefreshBalances();
    RefreshCafeCount();
    HideCafePanels();
    SwitchState(EScreenState::MAP);
    Elements::SetActive(_splashScreen, true);
    _loadingScreenStartShowTime = 0;
}

void ScreenMap::OnExitScreen() {
    ScreenBaseProject::OnExitScreen();
    _sequence.FinishSilently();
}

void ScreenMap::OnUpdate() {
    ScreenBaseProject::OnUpdate();
    // A café that was won joins the list without a purchase.
    if (_numOfCafesShown != GameController::_pNumOfCafesUnlocked()) RefreshCafeCount();
    if (!_pIsShowingSplash()) return;
    TurnSpinner(_spinner);
    _loadingScreenStartShowTime += Clock::Delta();
    if (_loadingScreenStartShowTime >= LOADING_SCREEN_DISPLAY_TIME) Elements::SetActive(_splashScreen, false);
}

bool ScreenMap::_pIsShowingSplash() const { return _splashScreen && _splashScreen->IsActiveInScene(); }

// ---- panels

void ScreenMap::SwitchState(EScreenState state) {
    _state = state;
    Elements::SetActive(_mapPanel, state == EScreenState::MAP);
    if (state == EScreenState::MAP) CafeAwnings::Use(GameController::_pCurrentCafe());
}

void ScreenMap::HideMapPanel() { Elements::SetActive(_mapPanel, false); }
void ScreenMap::ShowPurchasePanel() { Elements::SetActive(_cafeOnMapPurchasePanel, true); }
void ScreenMap::ShowIsComingSoon() { Elements::SetActive(_cafeOnMapComingSoonPanel, true); }
void ScreenMap::ShowPlayToUnlock() { Elements::SetActive(_cafeOnMapPlayToUnlockPanel, true); }

void ScreenMap::ShowCafePanel() { Elements::SetActive(_cafeOnMapInfoPanel, true); }

void ScreenMap::ShowPurchasePanel(double purchaseMoneyCost, double purchaseGoldCost) {
    _purchaseMoneyCost = purchaseMoneyCost;
    _purchaseGoldCost = purchaseGoldCost;
    ShowPurchasePanel();
    Elements::SetText(_purchaseCostMoneyText, AmountText(purchaseMoneyCost));
    Elements::SetText(_purchaseCostGoldText, AmountText(purchaseGoldCost));
    RefreshPurchaseButtons();
}

void ScreenMap::HideCafePanels() {
    for (const Ref<SceneObject>& panel :
         {_cafeOnMapInfoPanel, _cafeOnMapPurchasePanel, _cafeOnMapComingSoonPanel, _cafeOnMapPlayToUnlockPanel})
        Elements::SetActive(panel, false);
}

void ScreenMap::RefreshBalances() {
    const Ref<CurrencyController> currency = CurrencyController::_pInstance();
    if (!currency) return;
    Elements::SetText(_moneyText, MoneyText(currency->GetTotalMoney()));
    Elements::SetText(_goldText, GoldText(currency->_pGold()));
    // Gold can be bought while the prices show.
    RefreshPurchaseButtons();
}

void ScreenMap::RefreshPurchaseButtons() {
    const Ref<CurrencyController> currency = CurrencyController::_pInstance();
    const bool hasMoney = currency && currency->HasTotalMoney(_purchaseMoneyCost);
    const bool hasGold = currency && currency->HasGold(_purchaseGoldCost);
    SetUsable(_purchaseMoneyButton, hasMoney, UIData::GetButtonSpriteUpgrade());
    SetUsable(_purchaseGoldButton, hasGold, UIData::GetButtonSpritePurchase());
    Elements::SetSprite(_moneyIcon, UIData::GetMoneySprite(hasMoney));
    Elements::SetSprite(_coinIcon, UIData::GetCoinSprite(hasGold));
}

void ScreenMap::RefreshCafeCount() {
    _numOfCafesShown = GameController::_pNumOfCafesUnlocked();
    Elements::SetText(_numOfCafesUnlockedText, std::to_string(_numOfCafesShown));
    if (_cafesUnlockedRect) _cafesUnlockedRect->RebuildLayout();
}

// ---- buttons

void ScreenMap::BtnEnterCafe() { MapController::LoadFocusedCafeDataAndScene(); }

void ScreenMap::BtnOnPurchaseMoney() {
    if (MapController::TryCafePurchase(/*isMoneyPurchase=*/true)) PurchaseCafe();
}

void ScreenMap::BtnOnPurchaseGold() {
    if (MapController::TryCafePurchase(/*isMoneyPurchase=*/false)) PurchaseCafe();
}

void ScreenMap::PurchaseCafe() {
    Elements::SetActive(_cafeOnMapPurchasePanel, false);
    RefreshBalances();
    RefreshCafeCount();
}

void ScreenMap::BtnOnBack() {
    if (FtueController::_pIsFtueModuleActive() || _disableBackButton) return;
    if (_state == EScreenState::MAP) return MapController::LoadCafeDataAndScene(CafeToReturnTo());
    HideCafePanels();
    MapController::RestoreOrbitCamera();
}

void ScreenMap::BtnOnCoinPressed() {
    if (FtueController::_pIsFtueModuleActive()) return;
    if (TryShowOverlay<ScreenOverlayPremiumShop>()) {
        ScreenOverlayPremiumShop::_pInstance()->SnapToGoldBundles();
        PlaySound("INTERACT");
    }
    CameraController::OnUIButtonPressed();
}

void ScreenMap::PlayHapticAndAudio() {
    HapticManager::DoHaptic(eHapticType::SELECTION);
    PlaySound("INTERACT");
}

void ScreenMap::FadeToBlack() {
    if (!_fadeToBlackCanvas) return;
    _sequence.Kill();
    _sequence = Sequence()
                    .Wait(FADE_TO_BLACK_DELAY)
                    .Append(Tween::To<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(*_fadeToBlackCanvas, 1,
                                                                                   FADE_TO_BLACK_DURATION));
}
