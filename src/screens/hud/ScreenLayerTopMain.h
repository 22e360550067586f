#pragma once

#include <vector>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Event.h"
#include "screens/ScreenBaseProject.h"

class CafeData;
class Canvas;
class HappinessBar;
class Image;
class ParticleEffect;
class PaymentUI;
class RichText;

/// The bar along the top of a café: money and gold, the café's name, its happiness, and the way to the world map.
/// Notes, coins and faces fly to it.
class ScreenLayerTopMain final : public WithInstance<ScreenLayerTopMain, ScreenBaseProject> {
public:
    /// While somebody listens, the map button raises this instead of leaving the café.
    static inline PerRun<Event<>> _OnMapBackButtonPressed;

    Ref<HappinessBar> _pHappinessBar() const;
    Ref<Button> _pMapButton() const;

    // Where things land.

    Vec3 _pMoneyUiPosition() const { return PositionOf(_cashDestinationRect); }
    Vec3 _pCoinUiPosition() const { return PositionOf(_coinDestinationRect); }
    Vec3 _pHappinessUiPosition() const { return PositionOf(_happinessDestinationRect); }

    // One icon flies to its counter. False when none can fly: the callback is then never called.

    bool DoCashExplosionFx(Vec3 uiStartPosition, Callback<> onReached, float scale);
    bool DoCoinExplosionFx(Vec3 uiStartPosition, Callback<> onReached);
    bool DoHappyExplosionFx(Vec3 uiStartPosition, Callback<> onReached);
    bool DoUnHappyExplosionFx(Vec3 uiStartPosition, Callback<> onReached);
    bool DoExplosionFx(Vec3 uiStartPosition, Vec3 destination, ePooledObjects objectPool, Callback<> onReached,
                       float scale, bool isFromCafe = false);

    // An amount of cash rises from a place.

    void MovePaymentUIFromWorldPosition(double amount, Vec3 worldPosition, Callback<> onComplete = {});
    void MovePaymentUIFromUIPosition(double amount, Vec3 uiPosition, Callback<> onReached = {});

    // Its look.

    void SetCafeNameAndFlag();
    void PlayGoldPfx();
    /// The icon of the counter that this pool's icons fly to gives a little.
    void PunchCounter(ePooledObjects pool);
    void ChangeMapButtonToBack();
    void ResetMapTextAndIcon();
    /// It stays above the overlays while any screen asks for that. Screens ask through LiftTopBar.
    void RequestOnTop(ScreenBase& screen, bool wantOnTop);
    void MoveScreenLayerToTop();
    void ResetScreenLayer();

    // Its buttons.

    void OnBackMapButtonPressed();
    void BtnOnCafeNamePressed();
    void BtnOnPurchaseGold();

    void OnCreate() override;
    void OnUpdate() override;

protected:
    void OnShowScreen() override;
    void OnExitScreen() override;

private:
    static constexpr const char* LOCALISED_NODE_WORLD_MAP_TEXT = "SHARED_WORLD_MAP";
    static constexpr const char* LOCALISE_NODE_BACK_TEXT = "SHARED_BTN_BACK";

    void CurrencyController_OnMoneyValueChanged();
    void CurrencyController_OnGoldValueChanged();
    void OnTextRefresh();
    void ShowMapButtonAs(bool isBack);
    void CheckShouldPulseMapButton();
    void StartMapButtonPulse();
    void StopMapButtonPulse();
    static void ReturnToCafe();
    Vec3 PositionOf(const Ref<UiRect>& landing) const;
    static Ref<PaymentUI> BorrowPaymentUI(ePooledObjects pool, float scale);

    Ref<Canvas> _mainCanvas;
    Ref<RichText> _moneyText, _goldText, _cafeNameText, _mapButtonText;
    /// The second is worn by the note: each café has a purse of its own.
    Ref<Image> _flagImage, _moneyFlagImage;
    Ref<UiRect> _cafeNameFlagRect, _mapButtonRect;
    Ref<SceneObject> _mapIcon, _backIcon;
    Ref<UiRect> _cashDestinationRect, _coinDestinationRect, _happinessDestinationRect;
    Ref<ParticleEffect> _goldPfx;
    Ref<Button> _buyGoldButton;

    bool _isPulsingMapButton = false;
    bool _isMapButtonBack = false;
    Ref<CafeData> _cafeData;
    std::vector<Ref<ScreenBase>> _wantedOnTopBy;

    FIELDS(ScreenBaseProject, _mainCanvas, _moneyText, _goldText, _cafeNameText, _flagImage, _moneyFlagImage,
           _cafeNameFlagRect, _mapButtonRect, _mapButtonText, _mapIcon, _backIcon, _cashDestinationRect,
           _coinDestinationRect, _happinessDestinationRect, _goldPfx, _buyGoldButton)
    HANDLERS(OnBackMapButtonPressed, BtnOnCafeNamePressed, BtnOnPurchaseGold)
};
