/*
 * Matches tickets to orders by pointer and recolours the whole strip after every addition or
 * removal, since either can cross the limit at which all tickets turn red.
 */
#include "cafe/kitchen/OrderUIManager.h"

#include <algorithm>

#include "cafe/kitchen/OrderTicket.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(OrderUIManager)

void OrderUIManager::AddOrderTicket(const std::shared_ptr<Order>& order) {
    if (!IsFull() && _prefab) {
        OrderTicket& ticket = SceneObject::CopyOf(*_prefab, _root.Get());
        ticket.Setup(order);
        _orderTickets.emplace_back(ticket);
    }
    UpdateColourOfTickets();
}

void OrderUIManager::RemoveOrderTicket(const std::shared_ptr<Order>& order) {
    const auto ticket =
        std::ranges::find_if(_orderTickets, [&](const auto& shown) { return shown->_pOrder() == order; });
    // Finding no ticket is normal: the order may have come while the strip was full.
    if (ticket != _orderTickets.end()) {
        SceneObject::Destroy((*ticket)->Object());
        _orderTickets.erase(ticket);
    }
    UpdateColourOfTickets();
}

void OrderUIManager::UpdateColourOfTickets() {
    for (const Ref<OrderTicket>& ticket : _orderTickets) ticket->SetColourIsRed(IsFull());
}
