#pragma once

#include <memory>

#include "platform/object/Component.h"

class Image;
class Order;
class RichText;

/// A slip that shows an order's dish, and how many guests wait for it.
class OrderTicket final : public Component {
public:
    const std::shared_ptr<Order>& _pOrder() const { return _order; }

    void Setup(const std::shared_ptr<Order>& order);
    void SetColourIsRed(bool isRed);

private:
    Ref<Image> _ticketImage, _itemImage;
    Ref<RichText> _amountText;
    std::shared_ptr<Order> _order;

    FIELDS(Component, _ticketImage, _itemImage, _amountText)
};
