#pragma once

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class Button;
class Camera;
class Image;
class PressReceiver;
class RichText;
class UiRect;

/// Floats over a zone of tables that is for sale, and takes its price in money or in gold.
class CafeUpgradePanel final : public WithInstance<CafeUpgradePanel> {
public:
    static inline PerRun<Event<>> _OnOpened;

    /// Ignored while it opens or closes. The callback is told whether it was paid with money.
    void Show(double costMoney, double costGold, Vec3 worldPosition, Callback<bool> onPurchased);
    /// Also when it is not open.
    void ClosePanel();

    void BtnOnPurchaseMoney() { Purchase(true); }
    void BtnOnPurchaseGold() { Purchase(false); }
    void BtnOnClose();

    void OnCreate() override;
    void OnLateUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;

    /// After the camera has moved.
    static constexpr int LATE_ORDER = 100;

private:
    static constexpr float OPEN_SECONDS = 0.25f, CLOSE_SECONDS = 0.15f;

    void ShowPrices();
    void FollowWorldPosition();
    void UpdateButtons();
    void Purchase(bool isWithMoney);
    void OnExitCafe(GameDefines::ECafe) { ClosePanel(); }

    /// The part that grows and shrinks.
    Ref<UiRect> _contents;
    Ref<Button> _btnUpgradeMoney, _btnUpgradeGold;
    Ref<RichText> _txtCostMoney, _txtCostGold;
    Ref<Image> _imgButtonMoney, _imgButtonGold, _imgIconMoney, _imgIconGold;
    Ref<PressReceiver> _raycaster;

    double _costMoney = 0, _costGold = 0;
    bool _isPanelAnimating = false;
    /// It is open, and follows its point.
    bool _isEnabled = false;
    Vec3 _worldPosition{0};
    Ref<Camera> _camera;
    Callback<bool> _onPurchased;

    FIELDS(Component, _contents, _btnUpgradeMoney, _btnUpgradeGold, _txtCostMoney, _txtCostGold, _imgButtonMoney,
           _imgButtonGold, _imgIconMoney, _imgIconGold, _raycaster)
    HANDLERS(BtnOnPurchaseMoney, BtnOnPurchaseGold, BtnOnClose)
};
