#pragma once

#include "platform/object/Ref.h"

class Customer;
class SceneObject;

/// One chair of a table. It is taken from the moment that a guest is sent to it until the guest gets up.
class Seat {
public:
    explicit Seat(Ref<SceneObject> transform) : _transform(transform) {}

    Ref<SceneObject> _pTransform() const { return _transform; }
    void _pTransform(Ref<SceneObject> transform) { _transform = transform; }
    /// None while the seat is free.
    Ref<Customer> _pCustomer() const { return _customer; }
    void _pCustomer(Ref<Customer> customer) { _customer = customer; }

private:
    Ref<SceneObject> _transform;
    Ref<Customer> _customer;
};
