/*
 * Draws and sells a table's page, and runs its income boost for an advert. Setup takes the Tile
 * out of the base panel's _area and fills in names, style and tabs; Refresh draws incomes, times
 * and either the selected track or the premium page, as the shared selection says. OnUpdate asks
 * for prices and balances every frame, so the buttons follow the money without an event. Purchases
 * and levels are paid first and only then passed to the base class.
 */
#include "screens/hud/panels/AreaPanelTable.h"

#include <fmt/format.h>

#include "cafe/CafeController.h"
#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/tables/TableItem.h"
#include "cafe/tables/Tile.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/object/Registration.h"
#include "platform/ui/Button.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/UiRect.h"
#include "platform/world/ParticleEffect.h"
#include "screens/Elements.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/panels/AreaUpgradeTab.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/PanelPayments.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"
#include "screens/hud/panels/ScreenOverlayAssignTable.h"
#include "screens/hud/panels/TableAssignButton.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "services/lifecycle/OnApplicationPauseManager.h"
#include "ui/AmountTexts.h"
#include "ui/UIData.h"
#include "ui/widgets/AdButton.h"

REGISTER(AreaPanelTable)

namespace {
std::string BillText(double income) { return AmountText(BuffModifierController::GetPayout(income)); }

/// A place counts its tracks only once it is bought.
double IncomeOnceBought(const Tile& place) {
    // Adds the tracks by hand: a place at 100 with tracks of 10 and 20 gives 130, which BillText
    // then turns into the payout.
    double income = place._pIncome();
    for (const auto& upgrade : place._pUpgrades()) income += upgrade->GetUpgradeIncome();
    return income;
}
}  // namespace

void AreaPanelTable::OnCreate() {
    WithInstance::OnCreate();
    // Bound for the page's whole life, unlike the events in OnEnable; OnDestroy takes the handler
    // off again.
    if (_boostIncomeAdButton) _boostIncomeAdButton->_OnPressed.Add<&AreaPanelTable::OnBoostIncomeAdButton>(*this);
    // Starts on a real track, since NULL_ would open the premium page.
    _selectedUpgradeType = EAreaUpgradeType::DECOR;
    ToggleUpgradeFree(false);
}

void AreaPanelTable::OnDestroy() {
    if (_boostIncomeAdButton) _boostIncomeAdButton->_OnPressed.RemoveAll(*this);
    WithInstance::OnDestroy();
}

void AreaPanelTable::OnEnable() {
    AreaPanelBase::OnEnable();
    // These events belong to other classes and not to this page. OnDisable must remove each one,
    // or a hidden page would go on redrawing and the next OnEnable would add its handlers again.
    TableAssignButton::_OnAssigned->Add<&AreaPanelTable::OnMenuItemAssigned>(*this);
    Tile::_OnAreaUpgrade->Add<&AreaPanelTable::Refresh>(*this);
    AreaUpgradeTab::_OnPressed->Add<&AreaPanelTable::BtnUpgrade_OnPressed>(*this);
}

void AreaPanelTable::OnDisable() {
    TableAssignButton::_OnAssigned->RemoveAll(*this);
    Tile::_OnAreaUpgrade->RemoveAll(*this);
    AreaUpgradeTab::_OnPressed->RemoveAll(*this);
    AreaPanelBase::OnDisable();
}

void AreaPanelTable::OnUpdate() {
    AreaPanelBase::OnUpdate();
    // Without a tile there is no price to ask for, and without the currency controller no balance
    // to hold against it.
    if (!_area || !_tile || !CurrencyController::_pExists()) return;
    UpdateTrackButtons();
    UpdatePremiumButtons();
}

// ---- drawing

void AreaPanelTable::RefreshIfShowing() {
    const Ref<AreaPanelTable> panel = _pInstance();
    if (panel && panel->IsActiveAndEnabled()) panel->Refresh();
}

void AreaPanelTable::Refresh() {
    AreaPanelBase::Refresh();
    // All drawing below reads _tile unchecked.
    if (!_area || !_tile) return;
    Elements::SetActive(_purchasedPanel, !_isPurchased);
    Elements::SetActive(_upgradePanel, _isPurchased);
    ShowIncome();
    ShowTimes();
    // NULL_ has to go to the premium page: the tracks' title and description maps hold no entry
    // for it, and their at() would throw.
    if (_pSelectedUpgradeType() == EAreaUpgradeType::NULL_) {
        ShowPremiumTable();
    } else {
        ShowSelectedTrack();
    }
    ShowTotalProgress();
    StartRoutine(RebuildPriceTagsAtEndOfFrame());
}

void AreaPanelTable::Setup() {
    _maxLevel = GlobalDefines::MAX_TABLE_LEVEL;
    // Must come before ShowStyle and BindTabs, which both read _tile.
    _tile = _area.As<Tile>();
    if (!_tile) return;
    ShowStyle();
    const int numTables = CafeController::NumOfTablesPurchased();
    // A place without a table takes the next number: with 3 tables bought it is number 4.
    const std::string name = _tile->_pTable()
                                 ? _tile->_pName()
                                 : fmt::format("{} {}", Elements::Localised(LOCALISED_NODE_TABLE_PREF), numTables + 1);
    Elements::SetText(_txtTableName, name);
    Elements::SetText(_txtTableNamePurchase, name);
    if (_txtServiceIncome) {
        // The multiplier is a fraction: 0.5 becomes 50 and reads as a gain of 50 percent.
        const float percent = GameController::_pGameData()->_pServiceUnlockMultiplier() * 100;
        _txtServiceIncome->SetText(fmt::format("+{0} {1}", DisplayLocale::Current().Percent(NumberText::Of(percent)),
                                               Elements::Localised(LOCALISED_NODE_INCOME)));
    }
    BindTabs();
    // The arrows need a second bought table to lead to.
    ScreenOverlayAreas::_pInstance()->ToggleNavButtons(_isPurchased && numTables > 1);
}

void AreaPanelTable::ShowStyle() {
    // A place for sale, or a table with no style set, shows the cafe's default. If that is missing
    // too, the earlier pictures and names stay.
    const Ref<TableItem> style = _isPurchased && _tile->_pTablePrefabData()
                                     ? _tile->_pTablePrefabData()
                                     : InventoryController::GetDefaultTableData(GameController::_pCurrentCafe());
    if (!style) return;
    Elements::SetSprite(_tableImage, style->_pIcon());
    Elements::SetSprite(_tableImagePurchase, style->_pIcon());
    const std::string name = style->GetLocalisedMenuItemName();
    Elements::SetText(_txtTablePrefabName, name);
    Elements::SetText(_txtTablePrefabNamePurchase, name);
}

void AreaPanelTable::ShowTimes() {
    Elements::SetText(_txtTimes,
                      fmt::format("<sprite ordering> {} <sprite eating> {}",
                                  GlobalDefines::DoubleToFormattedString(_tile->_pJobTime(), Colour(), false, true),
                                  SecondsText(_tile->_pEatingTime())));
}

void AreaPanelTable::ShowIncome() {
    Elements::SetText(_txtIncome, BillText(_tile->_pIncome()));
    if (!_isPurchased) Elements::SetText(_txtIncomePurchase, BillText(IncomeOnceBought(*_tile)));
}

std::string AreaPanelTable::IncomeText(double income, double nextIncome) const {
    // The gain is the difference between two payouts of the whole table, not the payout of the
    // step alone, so it holds even where buffs do not scale evenly. If buffs doubled everything, a
    // table at 100 and a step of 10 would give 220 - 200 = 20.
    const double rise = BuffModifierController::GetPayout(_tile->_pIncome() + nextIncome) -
                        BuffModifierController::GetPayout(_tile->_pIncome());
    const std::string gain =
        nextIncome > 0 ? fmt::format(" {0}+{1}</color>", ColourFormatted(UIData::_pMoneyPrefix()), AmountText(rise))
                       : std::string();
    return fmt::format("<sprite=0> {0}{1}", BillText(income), gain);
}

void AreaPanelTable::SetMegaUpgradeSprite(const Sprite& sprite) { Elements::SetSprite(_tableImage, sprite); }

void AreaPanelTable::SetPurchaseAndUpgradeButtonCost() {
    AreaPanelBase::SetPurchaseAndUpgradeButtonCost();
    Elements::SetText(_txtPurchaseCost, AmountText(_purchaseCost));
}

void AreaPanelTable::UpdatePurchaseAndUpgradeButtonInteractable() {
    AreaPanelBase::UpdatePurchaseAndUpgradeButtonInteractable();
    // A free purchase lights the button whatever the balance.
    Panels::SetAffordable(_purchaseBtn, Panels::Price::MONEY, _isFree || PanelPayments::HasMoney(_purchaseCost));
}

// ---- the table and its levels

void AreaPanelTable::DoPurchase() {
    using enum GameDefines::EDeductCurrencyReason;
    // A refused payment leaves the place unsold. The spend event waits until the base class has
    // made the purchase.
    if (!PanelPayments::TryPayMoneyUnlessFree(_isFree, _purchaseCost, TABLE_PURCHASE)) return;
    AreaPanelBase::DoPurchase();
    PanelPayments::SendSpendEvent();
}

void AreaPanelTable::DoUpgrade() {
    using enum GameDefines::EDeductCurrencyReason;
    if (!PanelPayments::TryPayMoneyUnlessFree(_isFree, _upgradeCost, TABLE_UPGRADE)) return;
    // Played only once the level is paid for.
    Elements::Play(_animEarningsText);
    if (_particleSystemEarningsText) _particleSystemEarningsText->Play();
    AreaPanelBase::DoUpgrade();
    PanelPayments::SendSpendEvent();
}

void AreaPanelTable::OnNavLeft() {
    // The current table has to change before Refresh, which would otherwise draw the old one
    // again.
    CafeController::_pInstance()->SetPreviousTable();
    Refresh();
}

void AreaPanelTable::OnNavRight() {
    CafeController::_pInstance()->SetNextTable();
    Refresh();
}

void AreaPanelTable::BtnOnAssignMenuItem() {
    Elements::Play(_assignMenuItemButtonAnimation);
    TryShowOverlay<ScreenOverlayAssignTable>();
    Panels::PlayPressSound();
}

// ---- boosts for adverts

void AreaPanelTable::BtnOnUpgradeBoost() { ScreenOverlayAreas::_pInstance()->BtnOnUpgradeBoost(); }

void AreaPanelTable::OnBoostIncomeAdButton() {
    const Ref<Tile> tile = _area.As<Tile>();
    // One advert at a time, and none while this table's boost is still running.
    if (_isAdShowing || !tile || tile->IsBoostIncomeEventTimerActive()) return;
    _isAdShowing = true;
    // The callback keeps its own reference to the tile, because _tile may be another table when
    // the advert ends; the reward belongs to the one it was started for.
    const Callback<bool> onFinished(*this,
                                    [this, tile](bool giveReward) { OnBoostIncomeAdFinished(tile, giveReward); });
    if (ProjectAdFacade::ShowRewardVideo("TableIncomeBoost", onFinished)) return;
    Log::Error("[AreaPanelTable] BtnOnWatchAdBoost: Failed to show ad");
    // With no advert to wait for, the finish is run by hand and without a reward. Otherwise
    // _isAdShowing would stay set and block later adverts.
    OnBoostIncomeAdFinished(tile, false);
}

void AreaPanelTable::OnBoostIncomeAdFinished(Ref<Tile> tile, bool giveReward) {
    // Cleared before the reward is looked at, so an advert broken off also frees the button.
    _isAdShowing = false;
    if (!giveReward) return;
    ProjectAnalyticsFacade::OnRewardAdRewarded(ProjectAnalyticsFacade::EAdPlacement::TABLE_EARNINGS_BOOST,
                                               ProjectAnalyticsFacade::EAdBoostType::DOUBLE, 0);
    // Set before the save is requested, so that the save can include the running boost.
    tile->SetBoostIncomeEventTimer();
    OnApplicationPauseManager::RequestSave();
    RefreshIfShowing();
}
