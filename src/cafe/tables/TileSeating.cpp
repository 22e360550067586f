/*
 * Puts a table of the chosen style on the tile and seats guests at it. A change of style is saved,
 * the old table goes back to where it came from, the new one is installed, and the tile's guests
 * move to the nearest free seats. Guest, seat and the tile's list of guests refer to one another,
 * and AllocateSeatAndTileToCustomer brings all three up to date. The same method seats the guests
 * who are already ordering when the café opens.
 */
#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "cafe/CafeController.h"
#include "cafe/SavedValues.h"
#include "cafe/people/Customer.h"
#include "cafe/tables/Seat.h"
#include "cafe/tables/Table.h"
#include "cafe/tables/TableItem.h"
#include "cafe/tables/Tile.h"
#include "core/collections/CollectionExtensions.h"
#include "flow/GameController.h"
#include "gamedata/CafeData.h"
#include "persistence/SaveManager.h"
#include "platform/base/Random.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/walking/PathfindingAgent.h"
#include "services/ads/InterstitialAdController.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

namespace {

/// When the café opens, at most so many of a table's seats are free.
constexpr int MOST_FREE_SEATS_AT_OPENING = 2;

/// The first of equally near ones; none when all are taken.
std::shared_ptr<Seat> NearestFreeSeat(const Table::Seats& seats, Vec3 position) {
    std::shared_ptr<Seat> nearest;
    float shortest = std::numeric_limits<float>::max();
    for (const auto& seat : seats) {
        if (seat->_pCustomer()) continue;
        const float distance = glm::distance(seat->_pTransform()->Position(), position);
        if (distance >= shortest) continue;
        shortest = distance;
        nearest = seat;
    }
    return nearest;
}

}  // namespace

// ---- the table's style

std::string Tile::TableItemKey() const {
    // The key contains the current café, so a tile's style must be loaded and saved while its own
    // café is the current one.
    return fmt::format("{}{}_TCTII", EnumText(GameController::_pCurrentCafe()), _tileIndex);
}

GameDefines::EInventoryItem Tile::LoadTileCurrentTableInventoryItem() const {
    constexpr auto BASIC = GameDefines::EInventoryItem::TABLE_BASIC;
    const GameDefines::EInventoryItem item = SavedValues::LoadItem(TableItemKey(), BASIC);
    // A style that no café knows would leave the place without a table for good.
    return GameController::_pInstance()->GetTablePrefabFromAnyCafeData(item) ? item : BASIC;
}

void Tile::SaveTileCurrentTableInventoryItem() const {
    SaveManager::SaveField(TableItemKey(), EnumText(_currentTableItem));
    OnApplicationPauseManager::RequestSave();
}

// The style is stored before any table is touched, so it is kept even if SetupTable stops early
// because the café is not ready.
void Tile::AssignTablePrefab(GameDefines::EInventoryItem item) {
    _currentTableItem = item;
    SaveTileCurrentTableInventoryItem();
    // Must come before SetupTable, which replaces both the style data and the table: the old table
    // has to go back through the style that handed it out.
    ReturnTable();
    SetupTable();
}

void Tile::SetupTable() {
    if (!InstallTable(true)) return;
    ReseatCustomers();
    if (const Ref<InterstitialAdController> adverts = InterstitialAdController::_pInstance()) {
        adverts->TryShowInterstitial();
    }
}

// True means that the café was ready, not that a table now stands here; hence the separate check
// of the table.
bool Tile::InstallTable(bool playSpinAnimation) {
    const Ref<CafeController> cafe = CafeController::_pInstance();
    if (!GameController::_pInstance() || !cafe || !cafe->_pCafeData()) return false;
    SetTablePrefab();
    if (_table) {
        // Set before SetupTable reseats the guests, who choose from this table's seats.
        _table->SetTableSeatLayout(_seatLevel);
        if (playSpinAnimation) PlayPunchAnimation();
    }
    return true;
}

// If the style is not found, the one used before stays in place. If no table can be had, the
// tile's table is left unchanged.
void Tile::SetTablePrefab() {
    if (const Ref<TableItem> style = GameController::_pInstance()->GetTablePrefabFromAnyCafeData(_currentTableItem)) {
        _tablePrefabData = style;
    }
    const Ref<Table> table = _tablePrefabData ? _tablePrefabData->GetTable() : Ref<Table>();
    if (!table) return;
    _table = table;
    SceneObject& object = table->Object();
    // The parent comes first, because the local position, rotation and scale below are relative to
    // it.
    object.SetParent(_tableTrans.Get());
    // It may have gone back to its pool in the middle of a twirl or a pop.
    object.SetLocalPosition(Vec3(0));
    object.SetLocalEuler(Vec3(0));
    object.SetLocalScale(Vec3(1));
}

void Tile::ReturnTable() {
    if (_table && _tablePrefabData) _tablePrefabData->ReturnTable(_table->Object());
    _table = {};
}

// ---- seats

bool Tile::IsSeatAvailableOnTable(std::shared_ptr<Seat>& seat) const {
    seat = nullptr;
    if (!_table) return false;
    const Table::Seats& seats = _table->_pSeats();
    const auto free = std::ranges::find_if(seats, [](const auto& candidate) { return !candidate->_pCustomer(); });
    if (free != seats.end()) seat = *free;
    return seat != nullptr;
}

// Guests still on their way count too, since a seat is marked as taken when it is allotted, not
// when the guest arrives.
int Tile::NumOfSeatedCustomers() const {
    if (!_table) return 0;
    const auto isTaken = [](const auto& seat) { return static_cast<bool>(seat->_pCustomer()); };
    return static_cast<int>(std::ranges::count_if(_table->_pSeats(), isTaken));
}

// Reseating a guest comes through here again, so a guest already listed must not be added twice.
void Tile::AllocateCustomer(Ref<Customer> customer) {
    CollectionExtensions::AddOnce(_customersAllocatedTile, customer);
}

void Tile::RemoveAllocatedCustomer(Ref<Customer> customer) {
    // The parameter is a copy, so a caller may pass an entry of this very list without it changing
    // during the erasure.
    std::erase(_customersAllocatedTile, customer);
    // What the last guests have ordered would look like the dish of the next ones.
    const bool isAnybodySeated = std::ranges::any_of(_customersAllocatedTile, [](const Ref<Customer>& other) {
        return other && other->_pState() != Character::EState::WALK_TO_TABLE;
    });
    if (_foodImage && !isAnybodySeated) _foodImage->Object().SetActive(false);
}

// The old seat is released before the new one is recorded, and only if it still holds this guest;
// one that has since gone to somebody else keeps its new guest. The seat must not be null.
void Tile::AllocateSeatAndTileToCustomer(Customer& customer, const std::shared_ptr<Seat>& seat) {
    // The old seat may still be in use, or come into use again.
    if (const auto& old = customer._pSeat(); old && old->_pCustomer() == Ref<Customer>(customer)) old->_pCustomer({});
    customer.SetTileAndSeat(*this, seat);
    seat->_pCustomer(customer);
    AllocateCustomer(customer);
    if (customer._pState() == Character::EState::WALK_TO_TABLE) {
        const Vec3 chair = seat->_pTransform()->Position();
        // Takes the chair's place on the floor plan but the tile's height.
        customer.SetDestination({chair.x, Position().y, chair.z});
    } else {
        customer.MoveToNewSeatPosition(*seat);
    }
}

void Tile::ReseatCustomers() {
    if (!_table) return;
    // Walks through a copy, so that changes to the list during a move cannot upset the loop. Each
    // move takes its seat before the next guest chooses, and a guest who finds none free is left
    // as before.
    for (const Ref<Customer>& customer : Customers(_customersAllocatedTile)) {
        if (!customer) continue;
        if (const auto seat = NearestFreeSeat(_table->_pSeats(), customer->Position())) {
            AllocateSeatAndTileToCustomer(*customer, seat);
        }
    }
}

// ---- guests who are there when the café opens

void Tile::AddRandomAmountOfCustomersToTable() {
    const int seats = _table ? static_cast<int>(_table->_pSeats().size()) : 0;
    if (seats == 0) return;
    // For four seats the bounds are 2 and 5. For a single seat the lower one would be -1, so it is
    // raised to 1.
    SeatCustomersAndSetOrderingState(Random::Range(std::max(1, seats - MOST_FREE_SEATS_AT_OPENING), seats + 1));
}

// Needs a table, which the caller has checked. An amount below 1 or above the number of seats
// seats nobody.
void Tile::SeatCustomersAndSetOrderingState(int amount) {
    const Table::Seats& seats = _table->_pSeats();
    if (amount < 1 || amount > std::ssize(seats)) return;
    // Covers the first seats in order. A taken one is skipped, not made up for: an amount of 3
    // with one of those seats taken brings at most two new guests.
    for (const auto& seat : Table::Seats(seats.begin(), seats.begin() + amount)) {
        if (seat->_pCustomer()) continue;
        const Ref<Customer> customer = Customer::TakeFromPool();
        if (!customer) continue;
        const Vec3 chair = seat->_pTransform()->Position();
        customer->Initialise();
        // Position, walking agent and destination all have to agree on the chair, or the guest
        // could set off from it or towards another place.
        customer->SetPosition(chair);
        if (customer->_pAgent()) customer->_pAgent()->Teleport(chair);
        customer->_pDestination(chair);
        AllocateSeatAndTileToCustomer(*customer, seat);
        // Seat and tile are already set at this point, so whatever reacts to the new state finds
        // them.
        customer->SwitchState(Character::EState::ORDERING);
        AddOrderingCustomer(customer);
    }
}
