#pragma once

#include <string_view>

#include "platform/object/Component.h"

class Customer;

/// One place in the queue before the café.
class QueuePoint final : public Component {
public:
    static constexpr std::string_view DEBUG_LOG_PREFIX = "[QueuePoint] ";

    Vec3 _pPosition() const { return Position(); }
    /// None while the place is free.
    Ref<Customer> _pCustomer() const { return _customer; }
    void _pCustomer(Ref<Customer> customer) { _customer = customer; }

private:
    Ref<Customer> _customer;

    FIELDS(Component)
};
