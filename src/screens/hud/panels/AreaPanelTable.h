#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "economy/goals/Goal.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Routine.h"
#include "platform/object/Event.h"
#include "platform/ui/Sprite.h"
#include "screens/hud/panels/AreaPanelBase.h"

class AdButton;
class AreaUpgradeTab;
class CafeAreaUpgrade;
class Image;
class ParticleEffect;
class Tile;
class UiRect;

/// The page of a table. It sells a free place; of a bought table, its levels, the steps of its five tracks, a tab for
/// each, and on a sixth tab the premium tables of interior design.
class AreaPanelTable final : public WithInstance<AreaPanelTable, AreaPanelBase, KeepInstance::LAST> {
public:
    /// A step of a track was bought with money, or taken as a lesson's gift.
    static inline PerRun<Event<>> _OnUpgradePressed;
    static inline PerRun<Event<>> _OnPremiumUpgradeClaimed;

    /// The same for all tables. NULL_ while the premium tab is open.
    static EAreaUpgradeType _pSelectedUpgradeType() { return _selectedUpgradeType; }
    static void ForceTabSelectionFromGoalScreen(Goal::EGoalType goalType);
    static void ToggleShowPremiumUpgrade(bool isShow);

    // ---- for the lessons

    Ref<Button> _pPurchaseBtn() const { return _purchaseBtn; }
    Ref<Button> _pAssignMenuItemBtn() const { return _assignMenuItemBtn; }
    static Ref<Button> GetUpgradeSeatingTabButton();
    /// The money button of the selected track.
    static Ref<Button> GetUpgradeButton();
    static void ToggleUpgradeFree(bool isFree);

    // ---- buttons

    void BtnUpgradeMoneyPressed();
    void BtnUpgradeGoldPressed();
    void BtnPremiumGoldPressed();
    void BtnPremiumWatchAdPressed();
    /// Opens the list of table styles.
    void BtnOnAssignMenuItem();
    void BtnOnUpgradeBoost();
    void OnNavRight() override;
    void OnNavLeft() override;

    void Refresh() override;
    void SetMegaUpgradeSprite(const Sprite& sprite);

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    void Setup() override;
    void DoPurchase() override;
    void DoUpgrade() override;
    void UpdatePurchaseAndUpgradeButtonInteractable() override;
    void SetPurchaseAndUpgradeButtonCost() override;
    void DoMegaUpgradePfx() override {}

private:
    static constexpr std::string_view LOCALISED_NODE_TABLE_PREF = "AREAS_TABLES_TABLE_TITLE";
    static constexpr std::string_view LOCALISED_NODE_INCOME = "UI_UPGRADE_SLOT_INCOME";
    static constexpr std::string_view LOCALISED_NODE_PURCHASE = "SHARED_BTN_PURCHASE";
    static constexpr std::string_view LOCALISED_NODE_UPGRADE = "SHARED_UPGRADE";

    static inline PerRun<EAreaUpgradeType> _selectedUpgradeType;
    static inline PerRun<bool> _isUpgradeFree;
    static inline PerRun<std::size_t> _upgradeSeatingTabIndex;

    // The table itself (AreaPanelTable.cpp)
    /// For callers from outside: a hidden page has no table, and is drawn when it is next shown.
    static void RefreshIfShowing();
    void OnMenuItemAssigned() { Refresh(); }
    void ShowStyle();
    void ShowIncome();
    /// How long its guests take to order and to eat: what a level shortens.
    void ShowTimes();
    void OnBoostIncomeAdButton();
    void OnBoostIncomeAdFinished(Ref<Tile> tile, bool giveReward);
    /// "120 +35" behind a note; without the second part when nothing more is to come. That is what the table's bill
    /// will grow by, with all buffs.
    std::string IncomeText(double income, double nextIncome) const;

    // Its tracks (AreaPanelTableTracks.cpp)
    void BindTabs();
    void BtnUpgrade_OnPressed(EAreaUpgradeType upgradeType);
    void ShowSelectedTrack();
    void ShowTrackLevel(const CafeAreaUpgrade& upgrade);
    void ShowTotalProgress();
    void RebuildPriceTags();
    Routine RebuildPriceTagsAtEndOfFrame();
    void UpdateTrackButtons();
    void ShowUpgradeAsFree(bool isFree);
    bool IsSelectedTrackForSale() const;

    // Premium tables (AreaPanelTablePremium.cpp)
    void ShowPremiumTable();
    void UpdatePremiumButtons();
    void OnPremiumAdFinished(bool giveReward);
    static void ClaimPremiumTable();

    /// The first is for a place that is still for sale.
    Ref<SceneObject> _purchasedPanel, _upgradePanel;
    Ref<RichText> _txtTableNamePurchase, _txtTablePrefabNamePurchase, _txtIncomePurchase, _txtPurchaseCost;
    Ref<Image> _tableImagePurchase;
    Ref<Button> _purchaseBtn;

    Ref<RichText> _txtTableName, _txtTablePrefabName, _txtServiceIncome, _txtIncome, _txtTimes;
    Ref<Image> _tableImage;
    Ref<Button> _assignMenuItemBtn;
    Ref<ClipPlayer> _assignMenuItemButtonAnimation, _animEarningsText;
    Ref<ParticleEffect> _particleSystemEarningsText;
    Ref<AdButton> _boostIncomeAdButton;

    /// In the order of a table's tracks.
    std::vector<Ref<AreaUpgradeTab>> _areaUpgradeTabs;
    Ref<SceneObject> _upgradeObj, _maxTxtUpgrade, _upgradeBtnFree;
    Ref<ClipPlayer> _upgradePanelAnim;
    Ref<Image> _upgradeImage;
    Ref<RichText> _upgradeTitleText, _upgradeDescText, _upgradeIncomeText;
    Ref<Button> _upgradeBtnMoney, _upgradeBtnGold;
    Ref<UiRect> _upgradeButtonContentRect, _upgradeButtonGoldContentRect;
    Ref<RichText> _upgradeButtonCostText, _upgradeButtonGoldCostText;
    std::vector<Ref<RichText>> _upgradeButtonsHeaderText;
    Ref<Slider> _progressBar;
    Ref<RichText> _txtProgress;

    Ref<SceneObject> _premiumUpgradeObj, _premiumTabSelectedObj, _nextTableTextObj, _maxTxtPremium;
    Ref<Button> _premiumUpgradeBtn, _premiumAdBtn, _premiumGoldBtn;
    Ref<Image> _premiumImage;
    Ref<RichText> _txtPremiumIncome, _premiumGoldCostText;
    Ref<UiRect> _premiumGoldCostRect;

    Ref<Tile> _tile;
    /// The selected track has been bought at least once.
    bool _isUpgradePurchased = false;

    FIELDS(AreaPanelBase, _purchasedPanel, _upgradePanel, _txtTableNamePurchase, _txtTablePrefabNamePurchase,
           _txtIncomePurchase, _txtPurchaseCost, _tableImagePurchase, _purchaseBtn, _txtTableName, _txtTablePrefabName,
           _txtServiceIncome, _txtIncome, _txtTimes, _tableImage, _assignMenuItemBtn, _assignMenuItemButtonAnimation,
           _animEarningsText, _particleSystemEarningsText, _boostIncomeAdButton, _areaUpgradeTabs, _upgradeObj,
           _maxTxtUpgrade, _upgradeBtnFree, _upgradePanelAnim, _upgradeImage, _upgradeTitleText, _upgradeDescText,
           _upgradeIncomeText, _upgradeBtnMoney, _upgradeBtnGold, _upgradeButtonContentRect,
           _upgradeButtonGoldContentRect, _upgradeButtonCostText, _upgradeButtonGoldCostText, _upgradeButtonsHeaderText,
           _progressBar, _txtProgress, _premiumUpgradeObj, _premiumTabSelectedObj, _nextTableTextObj, _maxTxtPremium,
           _premiumUpgradeBtn, _premiumAdBtn, _premiumGoldBtn, _premiumImage, _txtPremiumIncome, _premiumGoldCostText,
           _premiumGoldCostRect)
    HANDLERS(BtnUpgradeMoneyPressed, BtnUpgradeGoldPressed, BtnPremiumGoldPressed, BtnPremiumWatchAdPressed,
             BtnOnAssignMenuItem, BtnOnUpgradeBoost)
};
