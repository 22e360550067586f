/*
 * Runs the tabs of a table's tracks and the sale of their steps. BindTabs pairs tabs with the
 * tile's upgrades by index. A pressed tab or a goal writes the shared selection, which
 * ShowSelectedTrack, UpdateTrackButtons and both buying handlers read. Each handler checks that a
 * step is left, takes the payment and only then upgrades the tile. Lessons can turn the money step
 * into a gift through ToggleUpgradeFree, and find their buttons through the static getters.
 */
#include <fmt/format.h>

#include <cmath>
#include <map>

#include "cafe/areas/CafeAreaUpgrade.h"
#include "cafe/tables/Tile.h"
#include "platform/base/Log.h"
#include "platform/ui/Button.h"
#include "platform/ui/RichText.h"
#include "platform/ui/Slider.h"
#include "platform/ui/UiRect.h"
#include "screens/Elements.h"
#include "screens/hud/panels/AreaPanelTable.h"
#include "screens/hud/panels/AreaUpgradeTab.h"
#include "screens/hud/panels/PanelParts.h"
#include "screens/hud/panels/PanelPayments.h"
#include "tutorial/FtueController.h"
#include "ui/AmountTexts.h"
#include "ui/UIData.h"

namespace {
using ETrack = GameDefines::EAreaUpgradeType;

// Titles, descriptions and payment reasons are read with at(), so a new track needs an entry in
// all three maps; without one, drawing or buying it throws.
const std::map<ETrack, std::string_view> LOCALISED_TITLE_LOOKUP = {{ETrack::CONDIMENT, "UI_UPGRADE_SLOT_CUTLERY"},
                                                                   {ETrack::LIGHTING, "UI_UPGRADE_SLOT_LIGHTING"},
                                                                   {ETrack::SEAT, "UI_UPGRADE_SLOT_SEATING"},
                                                                   {ETrack::DECOR, "UI_UPGRADE_SLOT_DECOR"},
                                                                   {ETrack::PLANTS, "UI_UPGRADE_SLOT_PLANTS"}};

const std::map<ETrack, std::string_view> LOCALISED_DESC_LOOKUP = {{ETrack::CONDIMENT, "AREA_UPGRADE_CUTLERY_DESC"},
                                                                  {ETrack::LIGHTING, "AREA_UPGRADE_LIGHTING_DESC"},
                                                                  {ETrack::SEAT, "AREA_UPGRADE_SEAT_DESC"},
                                                                  {ETrack::DECOR, "AREA_UPGRADE_DECOR_DESC"},
                                                                  {ETrack::PLANTS, "AREA_UPGRADE_PLANTS_DESC"}};

const std::map<ETrack, GameDefines::EDeductCurrencyReason> DEDUCT_CURRENCY_REASON = {
    {ETrack::CONDIMENT, GameDefines::EDeductCurrencyReason::AREA_UPGRADE_CUTLERY},
    {ETrack::LIGHTING, GameDefines::EDeductCurrencyReason::AREA_UPGRADE_LIGHTING},
    {ETrack::SEAT, GameDefines::EDeductCurrencyReason::AREA_UPGRADE_EXTRA_SEAT},
    {ETrack::DECOR, GameDefines::EDeductCurrencyReason::AREA_UPGRADE_DECOR},
    {ETrack::PLANTS, GameDefines::EDeductCurrencyReason::AREA_UPGRADE_PLANTS}};

// Goals that are not listed here, interior design among them, leave the selection to
// ToggleShowPremiumUpgrade.
const std::map<Goal::EGoalType, ETrack> TRACK_OF_GOAL = {{Goal::EGoalType::UPGRADE_CUTLERY, ETrack::CONDIMENT},
                                                         {Goal::EGoalType::UPGRADE_LIGHTING, ETrack::LIGHTING},
                                                         {Goal::EGoalType::UPGRADE_SEATING, ETrack::SEAT},
                                                         {Goal::EGoalType::UPGRADE_DECOR, ETrack::DECOR},
                                                         {Goal::EGoalType::UPGRADE_PLANTS, ETrack::PLANTS}};
}  // namespace

// ---- tabs

void AreaPanelTable::BindTabs() {
    const auto& upgrades = _tile->_pUpgrades();
    // With too few tabs none is bound, as the loop would run past their end. Spare tabs are left
    // as they are.
    if (_areaUpgradeTabs.size() < upgrades.size()) {
        Log::Error(fmt::format("[AreaPanelTable] The template has {} tab buttons, too few for {} upgrades",
                               _areaUpgradeTabs.size(), upgrades.size()));
        return;
    }
    for (std::size_t i = 0; i < upgrades.size(); ++i) {
        if (_areaUpgradeTabs[i]) _areaUpgradeTabs[i]->Setup(upgrades[i]);
        // Remembered for GetUpgradeSeatingTabButton, since the position follows the order of the
        // tile's upgrades.
        if (upgrades[i]->_pUpgradeType() == EAreaUpgradeType::SEAT) _upgradeSeatingTabIndex = i;
    }
}

void AreaPanelTable::BtnUpgrade_OnPressed(EAreaUpgradeType upgradeType) {
    // Set before the toggle, which then finds no NULL_ to replace with DECOR, so the pressed track
    // stands.
    _selectedUpgradeType = upgradeType;
    Panels::PlayPressSound();
    Elements::Play(_upgradePanelAnim);
    ToggleShowPremiumUpgrade(false);
    // Closing the premium page does not redraw by itself.
    Refresh();
}

void AreaPanelTable::ForceTabSelectionFromGoalScreen(Goal::EGoalType goalType) {
    // UPGRADE_SEATING selects SEAT and closes the premium tab; UPGRADE_INTERIOR_DESIGN finds no
    // track here and opens it. The selection is static, so it holds even when there is no page
    // yet.
    if (const auto track = TRACK_OF_GOAL.find(goalType); track != TRACK_OF_GOAL.end())
        _selectedUpgradeType = track->second;
    ToggleShowPremiumUpgrade(goalType == Goal::EGoalType::UPGRADE_INTERIOR_DESIGN);
    RefreshIfShowing();
}

// ---- the selected track

void AreaPanelTable::ShowSelectedTrack() {
    const EAreaUpgradeType track = _selectedUpgradeType;
    Elements::SetSprite(_upgradeImage, UIData::GetUpgradeIcon(track));
    Elements::SetText(_upgradeButtonCostText, AmountText(_tile->GetAreaItemUpgradeCostMoney(track)));
    Elements::SetText(_upgradeButtonGoldCostText, AmountText(_tile->GetAreaItemUpgradeCostGold(track)));
    // Follows both prices, as the tags are laid out around their texts.
    RebuildPriceTags();
    // Must run before the header is chosen below: it sets _isUpgradePurchased, and a stale value
    // would put the previous track's wording on the buttons.
    if (const auto upgrade = _tile->GetAreaUpgrade(track)) ShowTrackLevel(*upgrade);

    Elements::SetText(_upgradeTitleText, Elements::Localised(LOCALISED_TITLE_LOOKUP.at(track)));
    Elements::SetText(_upgradeDescText, Elements::Localised(LOCALISED_DESC_LOOKUP.at(track)));
    const std::string header =
        Elements::Localised(_isUpgradePurchased ? LOCALISED_NODE_UPGRADE : LOCALISED_NODE_PURCHASE);
    for (const Ref<RichText>& text : _upgradeButtonsHeaderText) Elements::SetText(text, header);
}

void AreaPanelTable::ShowTrackLevel(const CafeAreaUpgrade& upgrade) {
    // With no step left, both buttons give way to the text for the maximum.
    const bool isForSale = IsSelectedTrackForSale();
    Elements::SetActive(_upgradeBtnMoney, isForSale);
    Elements::SetActive(_upgradeBtnGold, isForSale);
    Elements::SetActive(_maxTxtUpgrade, !isForSale);
    Elements::SetText(_upgradeIncomeText, IncomeText(upgrade.GetUpgradeIncome(), upgrade.GetNextUpgradeIncome()));
    // A track at NOT_BOUGHT is offered as a purchase, and from its first level on as an upgrade.
    _isUpgradePurchased = upgrade._pLevel() != CafeAreaBase::NOT_BOUGHT;
}

void AreaPanelTable::ShowTotalProgress() {
    if (!_progressBar || !_txtProgress) return;
    const float progress = _tile->GetTotalProgressNormalised();
    _progressBar->SetValue(progress);
    // Rounded to a whole percent: 0.456 shows 46. In the default rounding mode halves go to the
    // even number, so 0.125 shows 12.
    _txtProgress->SetText(DisplayLocale::Current().Percent(NumberText::Of(std::nearbyint(progress * 100))));
}

void AreaPanelTable::RebuildPriceTags() {
    for (const Ref<UiRect>& tag : {_upgradeButtonContentRect, _upgradeButtonGoldContentRect}) {
        if (tag) tag->RebuildLayout();
    }
}

Routine AreaPanelTable::RebuildPriceTagsAtEndOfFrame() {
    // A second pass after the one in ShowSelectedTrack, once the rest of the frame has run.
    co_await EndOfFrame();
    RebuildPriceTags();
}

void AreaPanelTable::UpdateTrackButtons() {
    const bool isInLesson = FtueController::_pIsFtueModuleActive();
    const bool isSeatingLesson = FtueController::IsModuleRunning(FtueModuleBase::EModuleType::UPGRADE_SEATING);
    // It takes both the running seating lesson and the free flag; with only one of them the normal
    // price is shown.
    const bool isGift = isSeatingLesson && _isUpgradeFree;
    ShowUpgradeAsFree(isGift);

    const bool hasMoney = PanelPayments::HasMoney(_tile->GetAreaItemUpgradeCostMoney(_selectedUpgradeType));
    // The face and the lock are set apart: a gift lights the button without money, while whether
    // it can be pressed is decided below.
    Panels::SetFace(_upgradeBtnMoney, Panels::Price::MONEY, hasMoney || isGift);
    // That lesson locks and unlocks the money button itself.
    if (_upgradeBtnMoney && !isSeatingLesson) _upgradeBtnMoney->SetInteractable(hasMoney && !isInLesson);

    const bool hasGold = PanelPayments::HasGold(_tile->GetAreaItemUpgradeCostGold(_selectedUpgradeType));
    Panels::SetFace(_upgradeBtnGold, Panels::Price::GOLD, hasGold);
    // Locked during a lesson even with enough gold, and with no exception for the seating lesson.
    if (_upgradeBtnGold) _upgradeBtnGold->SetInteractable(hasGold && !isInLesson);
}

// ---- buying a step

bool AreaPanelTable::IsSelectedTrackForSale() const {
    const auto upgrade = _tile ? _tile->GetAreaUpgrade(_selectedUpgradeType) : nullptr;
    // Levels count from 0, so the last one is the maximum less 1: with a maximum of 5, level 3 can
    // still rise and level 4 cannot. A selection without an upgrade is not for sale.
    return upgrade && upgrade->_pLevel() < upgrade->_pMaxLevel() - 1;
}

void AreaPanelTable::BtnUpgradeMoneyPressed() {
    if (!IsSelectedTrackForSale()) return;
    // Read once, so that price, reason and upgraded track agree even if the shared selection
    // changes during the payment.
    const EAreaUpgradeType track = _selectedUpgradeType;
    const bool isPaid =
        _isUpgradeFree ? PanelPayments::TryTakeGift()
                       : PanelPayments::TryPayMoney(_tile->GetAreaItemUpgradeCostMoney(track),
                                                    DEDUCT_CURRENCY_REASON.at(track), PanelPayments::Report::AT_ONCE);
    if (!isPaid) return;
    _tile->UpgradeAreaItem(track);
    Elements::Play(_animEarningsText);
    // Raised after the upgrade, so that listeners find the new level in place.
    _OnUpgradePressed->Raise();
}

void AreaPanelTable::BtnUpgradeGoldPressed() {
    if (!IsSelectedTrackForSale()) return;
    const EAreaUpgradeType track = _selectedUpgradeType;
    // Same order as with money, but the free flag plays no part and _OnUpgradePressed is not
    // raised.
    if (!PanelPayments::TryPayGold(_tile->GetAreaItemUpgradeCostGold(track), DEDUCT_CURRENCY_REASON.at(track),
                                   PanelPayments::Report::AT_ONCE))
        return;
    _tile->UpgradeAreaItem(track);
    Elements::Play(_animEarningsText);
}

// ---- for the lessons

void AreaPanelTable::ToggleUpgradeFree(bool isFree) {
    // The flag is kept even without a page. An existing page shows it at once, but
    // UpdateTrackButtons decides again every frame, so outside the seating lesson the price comes
    // back.
    _isUpgradeFree = isFree;
    if (const Ref<AreaPanelTable> panel = _pInstance()) panel->ShowUpgradeAsFree(isFree);
}

void AreaPanelTable::ShowUpgradeAsFree(bool isFree) {
    // Without a free label the price stays visible; hiding it would leave the button with neither.
    if (!_upgradeBtnFree) return;
    _upgradeBtnFree->SetActive(isFree);
    Elements::SetActive(_upgradeButtonContentRect, !isFree);
}

Ref<Button> AreaPanelTable::GetUpgradeSeatingTabButton() {
    const Ref<AreaPanelTable> panel = _pInstance();
    // The index is shared and may not fit this page's tabs, so it is checked against them. Callers
    // must expect an empty reference.
    if (!panel || *_upgradeSeatingTabIndex >= panel->_areaUpgradeTabs.size()) return {};
    return panel->_areaUpgradeTabs[_upgradeSeatingTabIndex]->_pButton();
}

Ref<Button> AreaPanelTable::GetUpgradeButton() {
    const Ref<AreaPanelTable> panel = _pInstance();
    return panel ? panel->_upgradeBtnMoney : Ref<Button>();
}
