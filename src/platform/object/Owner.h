#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <type_traits>

#include "platform/object/Referable.h"
#include "platform/object/TypeName.h"

/// Whose life a listener or a callback shares: a component (or object, or asset), or a plain object held by
/// std::shared_ptr. Without an owner it lives until it is removed.
class Owner {
public:
    Owner() = default;
    template <class T>
    requires(!std::is_same_v<std::remove_cv_t<T>, Owner>) Owner(T& owner)
        : _address(const_cast<void*>(static_cast<const void*>(&owner))), _describe(&Describe<T>) {
        if constexpr (std::is_base_of_v<Referable, T>) {
            _slot = owner.Slot();
            _generation = owner.Generation();
        } else if constexpr (requires { owner.weak_from_this(); }) {
            _weak = owner.weak_from_this();
            if (_weak.expired())
                throw std::logic_error("subscribe after construction, when a shared pointer holds the object");
        } else {
            const auto* referable = dynamic_cast<const Referable*>(&owner);
            if (!referable) throw std::logic_error("an owner is a component or an object held by a shared pointer");
            _slot = referable->Slot();
            _generation = referable->Generation();
        }
    }

    bool IsAlive() const {
        if (_slot) return Referable::IsThere(_slot, _generation);
        return !_address || !_weak.expired();
    }
    /// Keeps a plain object alive for as long as the answer is kept: a call into it may drop its last shared pointer.
    [[nodiscard]] std::shared_ptr<const void> Hold() const { return _weak.lock(); }
    void* Address() const { return _address; }
    /// "Door/Doorbell", or the name of the class: for log lines.
    std::string Description() const {
        return !_address ? "nobody" : IsAlive() ? _describe(_address) : "one that has gone";
    }

private:
    template <class T>
    static std::string Describe(const void* address) {
        if constexpr (requires(const T& owner) { owner.Description(); }) {
            return static_cast<const T*>(address)->Description();
        } else {
            return ShortTypeName(typeid(T));
        }
    }

    void* _address = nullptr;
    std::string (*_describe)(const void* address) = nullptr;
    std::uint32_t _slot = 0;
    std::uint32_t _generation = 0;
    std::weak_ptr<const void> _weak;
};
