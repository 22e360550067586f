/*
 * Runs a countdown that sends guests from the queue to free seats. Each update shows or hides the
 * tap hint and then, once Initialise is through and neither a lesson nor a navigation scan holds
 * it up, counts down and tries to seat one guest. SeatCustomer brings together a seat from
 * CafeController and a guest from AdGuy. The area's level sets the length of the countdown, while
 * the ATTRACT track sets AdGuy's job time.
 */
#include "cafe/areas/FrontOfHouse.h"

#include <memory>

#include "cafe/CafeController.h"
#include "cafe/areas/AdGuy.h"
#include "cafe/people/Customer.h"
#include "cafe/tables/Seat.h"
#include "cafe/tables/Tile.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "gamedata/GlobalDefines.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "tutorial/FtueController.h"

REGISTER(FrontOfHouse)

namespace {
bool IsSeatingTapBlocked() { return FtueController::IsSet(&FtueModuleBase::_pBlockSeatingTap); }
}  // namespace

void FrontOfHouse::Initialise() {
    CafeAreaBase::Initialise();
    _maxLevel = GlobalDefines::MAX_FRONTOFHOUSE_LEVEL;
    _saveKey = MakeSaveKey();
    Load();
    AddUpgrade(EAreaUpgradeType::ATTRACT);
    SetAreaUpgradeObjs();
    ReadSeatingSpeed();
    _isInitialised = true;
}

void FrontOfHouse::OnPressed() {
    if (!IsSeatingTapBlocked()) CafeAreaBase::OnPressed();
}

// ---- upgrades

void FrontOfHouse::RestoreAreaUpgrade(EAreaUpgradeType upgradeType, int level) {
    CafeAreaBase::RestoreAreaUpgrade(upgradeType, level);
    // A loaded level has to reach the promoter just as a bought one does.
    ProcessAreaUpgrade(upgradeType, level);
}

void FrontOfHouse::ProcessAreaUpgrade(EAreaUpgradeType upgradeType, int level) {
    CafeAreaBase::ProcessAreaUpgrade(upgradeType, level);
    const auto promoter = AdGuy::_pInstance();
    const auto& intervals = GameController::_pGameData()->_pAttractIntervals();
    // With 4 intervals, levels 0 to 3 set the time; -1, for not bought, leaves it as it is.
    if (promoter && upgradeType == EAreaUpgradeType::ATTRACT && level >= 0 && level < std::ssize(intervals))
        promoter->SetAttractJobTime(intervals[static_cast<std::size_t>(level)]);
}

void FrontOfHouse::OnLevelUp() {
    CafeAreaBase::OnLevelUp();
    ReadSeatingSpeed();
}

void FrontOfHouse::ReadSeatingSpeed() {
    _jobTime = static_cast<float>(GameController::_pGameData()->GetFrontOfHouseSeatingSpeed(_level));
}

double FrontOfHouse::GetAreaUpgradeCost() const {
    const Ref<GameData> balance = GameController::_pGameData();
    return LevelUpCost(balance->_pFrontOfHouseBaseUpgradeCost(), balance->_pFrontOfHouseUpgradeCostMultiplier(),
                       balance->_pFrontOfHouseUpgradeMegaUpgradeMultiplier());
}

// ---- seating

void FrontOfHouse::OnUpdate() {
    CafeAreaBase::OnUpdate();
    const auto cafe = CafeController::_pInstance();
    if (!cafe) return;
    _isActive = _currentJobTime > 0 && !IsSeatingTapBlocked() && cafe->IsAnyCustomerInQueueAndFreeSeat();
    ToggleTapHere(_isActive);
    if (_isInitialised && !FtueController::_pBlockAutoSeatCustomers() && !GameController::_pIsScanningNav())
        UpdateSeatCustomer();
}

void FrontOfHouse::ToggleTapHere(bool isShown) {
    // Called on each update, so it acts only on a change.
    if (_tapHereText && _tapHereText->IsActive() != isShown) _tapHereText->SetActive(isShown);
}

void FrontOfHouse::UpdateSeatCustomer() {
    _currentJobTime -= Clock::Delta();
    if (_currentJobTime > 0) return;
    // Starts over before the attempt, so one that fails also waits the full time.
    _currentJobTime = _jobTime;
    SeatCustomer();
}

void FrontOfHouse::SeatCustomer() {
    const auto promoter = AdGuy::_pInstance();
    const auto cafe = CafeController::_pInstance();
    std::shared_ptr<Seat> seat;
    Ref<Tile> tile;
    // The seat comes first: without a free one the queue is not touched.
    if (!promoter || !cafe || !cafe->TryGetFreeSeat(seat, tile)) return;
    const Ref<Customer> customer = promoter->GetCustomerFromFrontOfQueue();
    if (!customer) return;
    customer->SetTileAndSeat(*tile, seat);
    seat->_pCustomer(customer);
    tile->AllocateCustomer(customer);
    // The walk starts last, when guest, seat and tile have been told of each other.
    customer->SwitchState(Character::EState::WALK_TO_TABLE);
}
