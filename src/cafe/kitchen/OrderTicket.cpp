/*
 * Copies an order's dish icon and guest count onto the slip when it is set up, so later changes to
 * the order do not show until the next setup.
 */
#include "cafe/kitchen/OrderTicket.h"

#include <string>

#include "cafe/jobs/Order.h"
#include "gamedata/CafeMenuItem.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"

REGISTER(OrderTicket)

void OrderTicket::Setup(const std::shared_ptr<Order>& order) {
    // Kept so that the strip can find this slip again by its order.
    _order = order;
    if (_itemImage && order->_pItem()) _itemImage->SetSprite(order->_pItem()->_pIcon());
    if (_amountText) _amountText->SetText(std::to_string(order->_pCustomers().size()));
}

void OrderTicket::SetColourIsRed(bool isRed) {
    if (_ticketImage) _ticketImage->SetColour(isRed ? Colour{1, 0, 0, 1} : Colour{1, 1, 1, 1});
}
