/*
 * Keeps the register of the café's people and calls their updates once a frame, beside two lists
 * of who strolls by and who queues. Removals are only noted and are carried out after the pass, so
 * that the register does not shrink under the loop. Passers-by come out of the pool, first in a
 * batch that fills the street, then on a timer. The queue is kept as ids and the street as
 * references; customers enter and leave both lists through the calls here as their state changes.
 */
#include "cafe/people/CharacterController.h"

#include <algorithm>
#include <limits>

#include "cafe/CafeController.h"
#include "cafe/people/Customer.h"
#include "core/collections/CollectionExtensions.h"
#include "core/pools/ObjectPoolProject.h"
#include "platform/base/Random.h"
#include "platform/frame/Timer.h"
#include "platform/object/Registration.h"

REGISTER(CharacterController)

namespace {
/// Keeps the passers-by of the opening apart.
constexpr float EMPTY_SHARE_OF_STRETCH = 0.5f;
}  // namespace

void CharacterController::OnCreate() {
    WithInstance::OnCreate();
    Timer::Every(SPAWN_INTERVAL, Callback<>::To<&CharacterController::OnSpawnTimer>(*this));
}

void CharacterController::OnDestroy() {
    WithInstance::OnDestroy();
    // The member is emptied before the first return to the pool, so nothing that a return sets off
    // can change the list under this loop.
    for (const CharacterRefData& person : std::exchange(_characterRefData, {})) {
        const bool isStaying = person._gameObject && !person._gameObject->IsMarkedForDestruction();
        if (isStaying && person._characterType == GameDefines::ECharacter::CUSTOMER)
            ObjectPoolProject::ReturnObjectToPool(ePooledObjects::CUSTOMER, person._gameObject);
    }
}

void CharacterController::RunStartUpJob() {
    if (!CafeController::_pExists()) return;
    // Each somewhere in a stretch of its own. The farthest first, since a passer-by takes its pace from those in front.
    for (int stretch = START_CUSTOMERS - 1; stretch >= 0; --stretch) {
        // Stretch 19 gives a share from 0.975 to 1 and stretch 18 one from 0.925 to 0.95, so
        // neighbours start at least 0.025 of the street apart.
        const float share =
            (static_cast<float>(stretch) + Random::Range(EMPTY_SHARE_OF_STRETCH, 1.0f)) / START_CUSTOMERS;
        if (const Ref<Customer> customer = SpawnCustomer()) customer->SkipAhead(share);
    }
}

void CharacterController::OnSpawnTimer() {
    // The timer runs from the first frame, while the pools are still being filled.
    if (_pInitialisationState() == InitialisationState::FINISHED) SpawnCustomer();
}

// ---- the pass

void CharacterController::AddCharacter(int id, SceneObject& object, Callback<> update, GameDefines::ECharacter type) {
    // A customer that begins to stroll asks for its removal and one that joins the queue registers
    // again. When both happen before the removals are carried out, the old request must not win.
    std::erase(_charactersToRemove, id);
    if (std::ranges::find(_characterRefData, id, &CharacterRefData::_id) == _characterRefData.end())
        _characterRefData.push_back({id, std::move(update), object, type});
}

void CharacterController::RemoveCharacter(int id) { CollectionExtensions::AddOnce(_charactersToRemove, id); }

void CharacterController::OnUpdate() {
    // By index: an update may set off something that registers another person.
    for (std::size_t i = 0, count = _characterRefData.size(); i < count; ++i) {
        // The count was taken before the first call, so whoever registers during the pass gets a
        // first update in the next one.
        const CharacterRefData& person = _characterRefData[i];
        // Who is switched off, or back in the pool, must not take jobs or seats.
        if (person._gameObject && person._gameObject->IsActiveInScene()) person._updateAction.CallGuarded();
    }
    if (_charactersToRemove.empty()) return;
    std::erase_if(_characterRefData, [this](const CharacterRefData& person) {
        return CollectionExtensions::Contains(_charactersToRemove, person._id);
    });
    _charactersToRemove.clear();
}

// ---- the street and the queue

Ref<Customer> CharacterController::SpawnCustomer() {
    const Ref<Customer> customer = Customer::TakeFromPool();
    if (!customer) return {};
    // Initialise comes first because it kills the object's tweens, and the stroll that the state
    // starts is one.
    customer->Initialise();
    customer->SwitchState(Character::EState::WANDERING);
    return customer;
}

void CharacterController::AddCustomerInQueue(int id) { CollectionExtensions::AddOnce(_customersInQueue, id); }

void CharacterController::RemoveCustomerInQueue(int id) { std::erase(_customersInQueue, id); }

void CharacterController::AddCustomerWandering(Customer& customer) {
    CollectionExtensions::AddOnce(_customersWandering, Ref(customer));
}

void CharacterController::RemoveCustomerWandering(Customer& customer) {
    std::erase(_customersWandering, Ref(customer));
}

Ref<Customer> CharacterController::GetClosestCustomerToAdGuy(Vec3 position) const {
    Ref<Customer> closest;
    float closestSquared = std::numeric_limits<float>::infinity();
    for (const Ref<Customer>& customer : _customersWandering) {
        if (!customer) continue;
        const Vec3 way = customer->_pPosition() - position;
        const float squared = glm::dot(way, way);
        // Seen from x = 0, a passer-by at x = 1 is left out, and one at -2 beats one at -3, since
        // 4 is less than 9. Squares order distances as well as roots do.
        if (way.x > 0 || squared >= closestSquared) continue;
        closest = customer;
        closestSquared = squared;
    }
    return closest;
}

Ref<Customer> CharacterController::GetWanderingCustomer() const {
    return CollectionExtensions::GetRandom(_customersWandering);
}
