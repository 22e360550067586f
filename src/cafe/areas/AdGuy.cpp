#include "cafe/areas/AdGuy.h"

#include <algorithm>

#include "cafe/CafeController.h"
#include "cafe/CafeSound.h"
#include "cafe/areas/QueuePoint.h"
#include "cafe/bubbles/DialogueData.h"
#include "cafe/people/CharacterController.h"
#include "cafe/people/Customer.h"
#include "core/collections/CollectionExtensions.h"
#include "economy/buffs/CafeSpeedController.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/walking/PathfindingAgent.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tutorial/FtueController.h"
#include "ui/haptics/HapticManager.h"

REGISTER(AdGuy)

namespace {
constexpr float QUOTE_HEIGHT = 0.8f;
}  // namespace

void AdGuy::Initialise() {
    CafeAreaBase::Initialise();
    AddRandomCustomersInQueue();
    _isInitialised = true;
}

// ---- the queue

void AdGuy::AddRandomCustomersInQueue() {
    if (_queuePoints.empty() || FtueController::IsAnyRemainingModulesBlockAutoQueue()) return;
    const int count = Random::Range(1, static_cast<int>(_queuePoints.size()));
    for (int i = 0; i < count; ++i) {
        const Ref<Customer> customer = Customer::TakeFromPool();
        if (!customer) continue;
        const Ref<QueuePoint> point = GetQueuePointAtIndex(i);
        customer->SetPosition(point->_pPosition());
        point->_pCustomer(customer);
        customer->Initialise();
        customer->SetQueuePoint(point);
        customer->SwitchState(Character::EState::QUEUING);
        customer->_pDestination(point->_pPosition());
        if (const auto agent = customer->_pAgent()) agent->Teleport(point->_pPosition());
    }
}

int AdGuy::GetQueuePointIndex(Ref<QueuePoint> point) const {
    return CollectionExtensions::IndexOf(_queuePoints, point);
}

Ref<QueuePoint> AdGuy::GetQueuePointAtIndex(int index) const {
    return _queuePoints.at(static_cast<std::size_t>(index));
}

bool AdGuy::_pIsAnySpaceInQueue() const {
    const auto people = CharacterController::_pInstance();
    return people && people->_pCustomersInQueue().size() < _queuePoints.size();
}

int AdGuy::_pNumCustomersInQueue() const {
    const auto isHeld = [](const Ref<QueuePoint>& point) { return static_cast<bool>(point->_pCustomer()); };
    return static_cast<int>(std::ranges::count_if(_queuePoints, isHeld));
}

Ref<Customer> AdGuy::CustomerAtFront() const {
    return _queuePoints.empty() ? Ref<Customer>() : _queuePoints.front()->_pCustomer();
}

Ref<Customer> AdGuy::GetCustomerFromFrontOfQueue() const {
    const Ref<Customer> customer = CustomerAtFront();
    return customer && customer->_pIsAtDestination() ? customer : Ref<Customer>();
}

bool AdGuy::IsCustomerAtEndOfQueue() { return _pInstance() && _pInstance()->GetCustomerFromFrontOfQueue(); }

Vec3 AdGuy::_pCustomerInQueuePosition() {
    const Ref<Customer> customer = _pInstance() ? _pInstance()->CustomerAtFront() : Ref<Customer>();
    return customer ? customer->_pPosition() : Vec3(0);
}

// ---- attracting

void AdGuy::SetAttractJobTime(float seconds) {
    _jobTime = seconds;
    _currentJobTime = std::min(_currentJobTime, seconds);
    if (CurrencyController::_pExists()) CurrencyController::SetCafeIdleIncome(GameController::_pCurrentCafe());
}

void AdGuy::OnUpdate() {
    CafeAreaBase::OnUpdate();
    if (!CafeController::_pExists()) return;
    _isTapAreaActive = _pIsAnySpaceInQueue() && _jobTime > 0 && !_isAutoQueue &&
                       !FtueController::IsSet(&FtueModuleBase::_pBlockAttractTap);
    ToggleTapHere(_isTapAreaActive);
    if (_isInitialised && !FtueController::_pBlockAutoAttractCustomers() && !GameController::_pIsScanningNav())
        UpdateAttractCustomer();
}

void AdGuy::ToggleTapHere(bool isShown) {
    if (_tapHereText && _tapHereText->IsActive() != isShown) _tapHereText->SetActive(isShown);
}

void AdGuy::OnPressed() {
    if (!_isTapAreaActive || Pointers::HasMoved()) return;
    if (_tapAnimation) _tapAnimation->Play();
    _currentJobTime = 0;
    UpdateAttractCustomer();
    PlayCafeSound("INTERACT");
    HapticManager::DoHaptic(eHapticType::LIGHT_IMPACT);
    _OnAttractCustomer->Raise();
}

void AdGuy::UpdateAttractCustomer() {
    if (!CafeController::_pExists() || !GameController::_pInstance() || !CharacterController::_pInstance() ||
        !CafeSpeedController::_pInstance())
        return;
    // With a full queue it runs on below zero, so that the first free place is filled at once.
    _currentJobTime -= Clock::Delta();
    if (!_pIsAnySpaceInQueue() || (_currentJobTime > 0 && !_isAutoQueue)) return;
    AttractCustomer();
    _currentJobTime = _jobTime;
}

void AdGuy::AttractCustomer() {
    const QueuePoint& back = *_queuePoints.back();
    if (back._pCustomer()) return;
    const Ref<Customer> customer = CharacterController::_pInstance()->GetClosestCustomerToAdGuy(back._pPosition());
    if (!customer) return;
    customer->SwitchState(Character::EState::WALK_TO_END_OF_QUEUE);
    SayQuote();
    _OnCustomerEnter->Raise();
}

void AdGuy::SayQuote() const {
    const auto screen = ScreenCafeRoot::_pInstance();
    const auto lines = GameController::_pInstance()->_pDialogeData();
    if (!screen || !lines || FtueController::_pIsFtueModuleActive()) return;
    if (const auto quote = lines->GetRandomPromoterQuote())
        screen->DisplayDialogueAtWorldPosition(*quote, Position() + UP * QUOTE_HEIGHT);
}
