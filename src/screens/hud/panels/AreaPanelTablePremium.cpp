/*
 * Shows and sells the premium tables on the tab beside the tracks. ToggleShowPremiumUpgrade swaps
 * the two pages and marks this one as open by setting the shared selection to NULL_, which leads
 * Refresh to ShowPremiumTable. Gold and adverts are two ways to pay, and both end in
 * ClaimPremiumTable. What comes next is asked of InteriorDesignController and not of the tile, so
 * it does not depend on the table being shown.
 */
#include "economy/inventory/InteriorDesignController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "gamedata/CafeData.h"
#include "gamedata/InventoryItemBase.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/ui/Button.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "screens/hud/panels/AreaUpgradeTab.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/PanelPayments.h"
#include "services/ads/AdFacade.h"
#include "services/ads/ProjectAdFacade.h"
#include "services/analytics/ProjectAnalyticsFacade.h"
#include "ui/UIData.h"

namespace {
bool IsPremiumTableLeft() { return InteriorDesignController::_pNextItem() != GameDefines::EInventoryItem::NULL_; }
}  // namespace

void AreaPanelTable::ToggleShowPremiumUpgrade(bool isShow) {
    const Ref<AreaPanelTable> panel = _pInstance();
    // The pages are swapped as a pair; if either is missing, the selection is left alone as well.
    if (!panel || !panel->_premiumUpgradeObj || !panel->_upgradeObj) return;
    panel->_premiumUpgradeObj->SetActive(isShow);
    panel->_upgradeObj->SetActive(!isShow);
    Elements::SetActive(panel->_premiumTabSelectedObj, isShow);
    if (panel->_premiumUpgradeBtn)
        panel->_premiumUpgradeBtn->Object().SetLocalScale(Vec3(isShow ? AreaUpgradeTab::SELECTED_SCALE : 1));
    if (isShow) {
        Elements::Play(panel->_upgradePanelAnim);
        // Has to be set before the refresh, which picks the page to draw by it.
        _selectedUpgradeType = EAreaUpgradeType::NULL_;
        RefreshIfShowing();
    } else if (_pSelectedUpgradeType() == EAreaUpgradeType::NULL_) {
        // A goal that names no track has closed the premium tab; the other page needs one to show.
        _selectedUpgradeType = EAreaUpgradeType::DECOR;
    }
}

void AreaPanelTable::ShowPremiumTable() {
    const bool isLeft = IsPremiumTableLeft();
    Elements::SetActive(_nextTableTextObj, isLeft);
    Elements::SetActive(_premiumGoldBtn, isLeft);
    Elements::SetActive(_premiumAdBtn, isLeft);
    Elements::SetActive(_maxTxtPremium, !isLeft);
    const CafeData& cafe = *GameController::_pCurrentCafeData();
    // With nothing left the next boost is 0, and IncomeText then leaves out the gain.
    Elements::SetText(_txtPremiumIncome, IncomeText(InteriorDesignController::GetIncome(),
                                                    isLeft ? cafe.GetPremiumTableIncomeBoost() : 0));
    // Once all are claimed, the general icon replaces the next table's, and no price is written.
    if (!isLeft) return Elements::SetSprite(_premiumImage, UIData::GetUpgradeIcon(EAreaUpgradeType::INTERIOR_DESIGN));

    if (const auto table = InventoryController::GetInventoryItemFromType(InteriorDesignController::_pNextItem()))
        Elements::SetSprite(_premiumImage, table->_pIcon());
    Elements::SetText(_premiumGoldCostText, NumberText::Of(cafe.GetPremiumTableGoldCost()));
    if (_premiumGoldCostRect) _premiumGoldCostRect->RebuildLayout();
}

void AreaPanelTable::UpdatePremiumButtons() {
    const auto adverts = TovixEngine::Ads::AdFacade::_pInstance();
    // Without the facade, or with no video ready, the advert counts as out of reach.
    Panels::SetAffordable(_premiumAdBtn, Panels::Price::ADVERT, adverts && adverts->_pRewardVideoReady());
    if (const Ref<CafeData> cafe = GameController::_pCurrentCafeData())
        Panels::SetAffordable(_premiumGoldBtn, Panels::Price::GOLD,
                              PanelPayments::HasGold(cafe->GetPremiumTableGoldCost()));
}

void AreaPanelTable::BtnPremiumGoldPressed() {
    const Ref<CafeData> cafe = GameController::_pCurrentCafeData();
    // Checked before paying, so that no gold is taken when there is no table left to give.
    if (!cafe || !IsPremiumTableLeft()) return;
    if (PanelPayments::TryPayGold(cafe->GetPremiumTableGoldCost(),
                                  GameDefines::EDeductCurrencyReason::AREA_UPGRADE_PREMIUM_TABLE,
                                  PanelPayments::Report::AT_ONCE))
        ClaimPremiumTable();
}

void AreaPanelTable::BtnPremiumWatchAdPressed() {
    // _isAdShowing covers this page's own adverts, the income boost included; the facade is asked
    // about any other under way.
    if (_isAdShowing || ProjectAdFacade::_pIsAdUnderWay() || !IsPremiumTableLeft()) return;
    CameraController::OnUIButtonPressed();
    _isAdShowing = true;
    if (ProjectAdFacade::ShowRewardVideo("TablePremiumUpgrade",
                                         Callback<bool>::To<&AreaPanelTable::OnPremiumAdFinished>(*this)))
        return;
    Log::Error("[AreaPanelTable] BtnPremiumWatchAdPressed: Failed to show ad");
    // Taken back by hand, or the failed start would block both advert buttons of this page.
    _isAdShowing = false;
}

void AreaPanelTable::OnPremiumAdFinished(bool giveReward) {
    _isAdShowing = false;
    if (!giveReward) return;
    ProjectAnalyticsFacade::OnRewardAdRewarded(ProjectAnalyticsFacade::EAdPlacement::INTERIOR_DESIGN,
                                               ProjectAnalyticsFacade::EAdBoostType::NULL_, 0);
    ClaimPremiumTable();
}

void AreaPanelTable::ClaimPremiumTable() {
    // The unlock comes first, because the redraw reads _pNextItem and so offers the table after
    // this one. The event comes last, when the selection and the page are up to date.
    InteriorDesignController::UnlockNextItem();
    ToggleShowPremiumUpgrade(true);
    _OnPremiumUpgradeClaimed->Raise();
}
