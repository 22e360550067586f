#pragma once

#include "core/singletons/WithInstance.h"
#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Tween.h"
#include "screens/ScreenBaseProject.h"

class Image;
class RichText;

/// The interface over the globe. The map's controller and the cafés' markers decide what it shows.
class ScreenMap final : public WithInstance<ScreenMap, ScreenBaseProject> {
public:
    MEMBER_ENUM(EScreenState, MAP = 0, CAFE = 1)

    /// While the camera flies.
    static bool _pDisableBackButton() { return _disableBackButton; }
    static void _pDisableBackButton(bool value) { _disableBackButton = value; }
    Ref<UiRect> _pButtonEnterRect() const { return _buttonEnterRect; }
    bool _pIsShowingSplash() const;

    // ---- panels

    void SwitchState(EScreenState state);
    void HideMapPanel();
    void ShowCafePanel();
    void ShowPurchasePanel(double purchaseMoneyCost, double purchaseGoldCost);
    /// With the prices that it had.
    void ShowPurchasePanel();
    void ShowIsComingSoon();
    void ShowComingSoonPanel() { ShowIsComingSoon(); }
    void ShowPlayToUnlock();

    // ---- buttons

    void BtnEnterCafe();
    void BtnOnPurchaseMoney();
    void BtnOnPurchaseGold();
    void BtnOnBack();
    void BtnOnCoinPressed();
    void PlayHapticAndAudio();
    void FadeToBlack();

    void OnCreate() override;
    void OnUpdate() override;

protected:
    void OnShowScreen() override;
    void OnExitScreen() override;

private:
    void PurchaseCafe();
    void HideCafePanels();
    void RefreshBalances();
    void RefreshPurchaseButtons();
    void RefreshCafeCount();

    static inline PerRun<bool> _disableBackButton;

    Ref<SceneObject> _mapPanel, _cafeOnMapInfoPanel, _cafeOnMapPurchasePanel, _cafeOnMapComingSoonPanel,
        _cafeOnMapPlayToUnlockPanel;
    Ref<Button> _purchaseMoneyButton, _purchaseGoldButton;
    Ref<Image> _moneyIcon, _coinIcon;
    Ref<RichText> _moneyText, _goldText, _purchaseCostMoneyText, _purchaseCostGoldText, _numOfCafesUnlockedText;
    Ref<UiRect> _cafesUnlockedRect, _buttonEnterRect;
    Ref<SceneObject> _splashScreen, _spinner;
    Ref<Image> _imgLogo, _imgLoadingBg;
    Ref<CanvasGroup> _fadeToBlackCanvas;

    Tween _sequence;
    EScreenState _state = EScreenState::MAP;
    float _loadingScreenStartShowTime = 0;
    int _numOfCafesShown = 0;
    double _purchaseMoneyCost = 0, _purchaseGoldCost = 0;

    FIELDS(ScreenBaseProject, _mapPanel, _cafeOnMapInfoPanel, _cafeOnMapPurchasePanel, _cafeOnMapComingSoonPanel,
           _cafeOnMapPlayToUnlockPanel, _purchaseMoneyButton, _purchaseGoldButton, _moneyIcon, _coinIcon, _moneyText,
           _goldText, _purchaseCostMoneyText, _purchaseCostGoldText, _numOfCafesUnlockedText, _cafesUnlockedRect,
           _buttonEnterRect, _splashScreen, _spinner, _imgLogo, _imgLoadingBg, _fadeToBlackCanvas)
    HANDLERS(BtnEnterCafe, BtnOnPurchaseMoney, BtnOnPurchaseGold, BtnOnBack, BtnOnCoinPressed, PlayHapticAndAudio,
             FadeToBlack, ShowComingSoonPanel)
};
