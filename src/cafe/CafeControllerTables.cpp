#include <algorithm>
#include <iterator>

#include "cafe/CafeController.h"
#include "cafe/areas/AdGuy.h"
#include "cafe/tables/TableZone.h"
#include "cafe/tables/Tile.h"
#include "core/collections/CollectionExtensions.h"
#include "core/maths/MathHelper.h"
#include "economy/offers/IAPBundleController.h"
#include "flow/GameController.h"
#include "flow/camera/CameraController.h"
#include "screens/ScreenQueries.h"
#include "screens/hud/panels/CafeUpgradePanel.h"
#include "screens/hud/panels/ScreenOverlayAreas.h"

namespace {

void FocusCameraOn(Ref<CafeAreaBase> area) {
    if (const Ref<CameraController> camera = CameraController::_pInstance()) camera->FocusCameraOnArea(area);
}

bool IsLocked(const Ref<TableZone>& zone) { return zone && !zone->_pIsUnlocked(); }

}  // namespace

// ---- the selected area

void CafeController::SetCurrentCafeArea(Ref<CafeAreaBase> area) {
    const Ref<ScreenOverlayAreas> panels = ScreenOverlayAreas::_pInstance();
    if (!panels || panels->_pIsPlayingAnimation()) return;
    _currentCafeArea = area;
    FocusCameraOn(area);
    TryShowOverlay<ScreenOverlayAreas>();
    _OnSetCareArea->Raise(_currentCafeArea);
}

void CafeController::SetCurrentAreaByType(GameDefines::EAreaType type) {
    using enum GameDefines::EAreaType;
    switch (type) {
        case KITCHEN:
            SetCurrentCafeArea(_areaKitchen);
            break;
        case BAR:
            SetCurrentCafeArea(_areaBar);
            break;
        case MANAGEMENT:
            SetCurrentCafeArea(_areaManagement);
            break;
        case AD_GUY:
            SetCurrentCafeArea(_areaAdGuy);
            break;
        case FRONT_OF_HOUSE:
            SetCurrentCafeArea(_areaFrontOfHouse);
            break;
        default:
            break;
    }
}

void CafeController::SetNextTable() { StepToTable(true); }

void CafeController::SetPreviousTable() { StepToTable(false); }

void CafeController::StepToTable(bool isForwards) {
    if (!_currentCafeArea) return;
    if (const Ref<Tile> current = _currentCafeArea.As<Tile>()) {
        std::vector<Ref<Tile>> tables = SortedTileList();
        if (!isForwards) std::ranges::reverse(tables);
        const int number = current->_pTableNumber();
        auto next = std::ranges::find_if(tables, [=](const Ref<Tile>& table) {
            return isForwards ? table->_pTableNumber() > number : table->_pTableNumber() < number;
        });
        if (next == tables.end()) next = tables.begin();
        _currentCafeArea = tables.empty() ? Ref<Tile>() : *next;
    }
    FocusCameraOn(_currentCafeArea);
}

// ---- tables

void CafeController::AddTableZoneTile(Ref<Tile> tile) { CollectionExtensions::AddOnce(_tileList, tile); }

int CafeController::GetTileSaveIndex(const Tile& tile) const {
    int index = 0;
    for (const Ref<TableZone>& zone : _tableZones) {
        if (!zone) continue;
        for (const Ref<Tile>& place : zone->Tiles()) {
            if (place.Get() == &tile) return index;
            ++index;
        }
    }
    return index;
}

std::vector<Ref<Tile>> CafeController::PurchasedTiles() const {
    std::vector<Ref<Tile>> tiles;
    std::ranges::copy_if(_tileList, std::back_inserter(tiles), &Tile::IsBought);
    return tiles;
}

std::vector<Ref<Tile>> CafeController::SortedTileList() const {
    std::vector<Ref<Tile>> tiles = PurchasedTiles();
    std::ranges::stable_sort(tiles, {}, &Tile::_pTableNumber);
    return tiles;
}

int CafeController::NumOfTablesPurchased() {
    return _pExists() ? static_cast<int>(std::ranges::count_if(_pInstance()->_tileList, &Tile::IsBought)) : 0;
}

bool CafeController::TryGetFreeSeat(std::shared_ptr<Seat>& seat, Ref<Tile>& tile) const {
    seat = nullptr;
    tile = nullptr;
    for (const Ref<Tile>& candidate : _tileList) {
        if (!candidate->IsSeatAvailableOnTable(seat)) continue;
        tile = candidate;
        return true;
    }
    return false;
}

bool CafeController::IsAnyCustomerInQueueAndFreeSeat() const {
    const Ref<AdGuy> promoter = AdGuy::_pInstance();
    std::shared_ptr<Seat> seat;
    Ref<Tile> tile;
    return promoter && promoter->_pNumCustomersInQueue() > 0 && TryGetFreeSeat(seat, tile);
}

Ref<Tile> CafeController::FindTileWithActivelyUnhappyCustomers() const {
    const auto found = std::ranges::find_if(_tileList, &Tile::HasActivelyUnhappyCustomers);
    return found == _tileList.end() ? Ref<Tile>() : *found;
}

double CafeController::GetTotalTableIncome() const {
    double total = 0;
    for (const Ref<Tile>& tile : PurchasedTiles()) total += tile->GetTableIncome();
    return MathHelper::RoundToPrecision(total, 2);
}

// ---- zones

std::vector<Ref<TableZone>> CafeController::UnlockedZones() const {
    std::vector<Ref<TableZone>> zones;
    std::ranges::copy_if(_tableZones, std::back_inserter(zones),
                         [](const Ref<TableZone>& zone) { return zone && zone->_pIsUnlocked(); });
    return zones;
}

void CafeController::UnlockTableZoneFromBundle() {
    const auto zone = std::ranges::find_if(_tableZones, IsLocked);
    if (zone == _tableZones.end()) return;
    (*zone)->Unlock();
    // It may be on offer at this moment.
    if (const Ref<CafeUpgradePanel> offer = CafeUpgradePanel::_pInstance()) offer->ClosePanel();
}

void CafeController::CheckCafeExpansionBundleIsStillValid() const {
    const Ref<IAPBundleController> offers = IAPBundleController::_pInstance();
    if (GameController::_pCurrentCafe() != ECafe::VARI_REREDAR || !offers) return;
    if (_tableZones.empty() || std::ranges::any_of(_tableZones, IsLocked)) return;
    offers->ExpireBundleOffer(PurchaseFacadeBridge::EPurchaseItemId::BUNDLE_CAFE_EXPANSION);
}
