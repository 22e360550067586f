#pragma once

#include <memory>
#include <vector>

#include "platform/object/Component.h"

class Order;
class OrderTicket;

/// The strip of tickets on the pass of a kitchen or bar: one for each order that is not cooked yet.
class OrderUIManager final : public Component {
public:
    /// An order that finds the strip full never gets a ticket.
    void AddOrderTicket(const std::shared_ptr<Order>& order);
    void RemoveOrderTicket(const std::shared_ptr<Order>& order);

private:
    static constexpr std::size_t MAX_NUM_TICKETS = 10;

    bool IsFull() const { return _orderTickets.size() >= MAX_NUM_TICKETS; }
    void UpdateColourOfTickets();

    Ref<OrderTicket> _prefab;
    Ref<SceneObject> _root;
    std::vector<Ref<OrderTicket>> _orderTickets;

    FIELDS(Component, _prefab, _root)
};
