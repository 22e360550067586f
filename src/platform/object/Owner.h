#pragma once

#include <memory>
#include <stdexcept>
#include <type_traits>

#include "platform/object/Referable.h"

/// Whose life a listener or a callback shares: a component (or object, or asset), or a plain object held by
/// std::shared_ptr. Without an owner it lives until it is removed.
class Owner {
public:
    Owner() = default;
    template<class T>
        requires(!std::is_same_v<std::remove_cv_t<T>, Owner>)
    Owner(T& owner) : _address(const_cast<void*>(static_cast<const void*>(&owner))) {
        if constexpr (std::is_base_of_v<Referable, T>) {
            _slot = owner.Slot();
            _generation = owner.Generation();
        } else if constexpr (requires { owner.weak_from_this(); }) {
            _weak = owner.weak_from_this();
            if (_weak.expired()) throw std::logic_error("subscribe after construction, when a shared pointer holds the object");
            _isShared = true;
        } else {
            const auto* referable = dynamic_cast<const Referable*>(&owner);
            if (!referable) throw std::logic_error("an owner is a component or an object held by a shared pointer");
            _slot = referable->Slot();
            _generation = referable->Generation();
        }
    }

    bool IsAlive() const {
        if (_slot) return Referable::IsThere(_slot, _generation);
        return !_isShared || !_weak.expired();
    }
    void* Address() const { return _address; }
    bool operator==(const Owner& other) const {
        return _address == other._address && _slot == other._slot && _generation == other._generation;
    }

private:
    void* _address = nullptr;
    std::uint32_t _slot = 0;
    std::uint32_t _generation = 0;
    bool _isShared = false;
    std::weak_ptr<const void> _weak;
};
