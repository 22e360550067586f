#pragma once

#include <utility>
#include <vector>

#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "gamedata/GameDefines.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"

class Customer;

/// Sends passers-by down the street and updates all people of the café in one pass.
class CharacterController final : public WithInstance<CharacterController>, public InstantJob {
public:
    static constexpr float SPAWN_INTERVAL = 0.75f;
    static constexpr int START_CUSTOMERS = 20;

    /// An id that is registered stays as it is, but a removal that was asked for it is called off.
    void AddCharacter(int id, SceneObject& object, Callback<> update, GameDefines::ECharacter type);
    /// Takes effect at the end of the next pass.
    void RemoveCharacter(int id);

    /// Ids of those who walk to the queue or stand in it.
    const std::vector<int>& _pCustomersInQueue() const { return _customersInQueue; }
    void _pCustomersInQueue(std::vector<int> ids) { _customersInQueue = std::move(ids); }
    void AddCustomerInQueue(int id);
    void RemoveCustomerInQueue(int id);

    const std::vector<Ref<Customer>>& CustomersWandering() const { return _customersWandering; }
    void AddCustomerWandering(Customer& customer);
    void RemoveCustomerWandering(Customer& customer);
    /// The nearest passer-by whose x is not greater than the position's.
    Ref<Customer> GetClosestCustomerToAdGuy(Vec3 position) const;
    Ref<Customer> GetWanderingCustomer() const;
    /// A new passer-by; none when the pool gives none.
    Ref<Customer> SpawnCustomer();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    struct CharacterRefData {
        int _id;
        Callback<> _updateAction;
        Ref<SceneObject> _gameObject;
        GameDefines::ECharacter _characterType;
    };

    /// Fills the street, so that the café does not open on an empty one.
    void RunStartUpJob() override;
    void OnSpawnTimer();

    /// In the order of registration, so that equal runs behave equally.
    std::vector<CharacterRefData> _characterRefData;
    std::vector<int> _customersInQueue;
    std::vector<Ref<Customer>> _customersWandering;
    std::vector<int> _charactersToRemove;

    FIELDS(Component)
};
