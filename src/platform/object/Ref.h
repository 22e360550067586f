#pragma once

#include <concepts>
#include <cstddef>
#include <functional>
#include <stdexcept>
#include <type_traits>

#include "platform/object/Referable.h"

/// Thrown by a reference that is used empty. The frame loop logs it and goes on.
class EmptyReference : public std::runtime_error {
public:
    EmptyReference() : std::runtime_error("a reference was used empty") {}
};

namespace detail {
template <class T>
const Referable* ReferableOf(const T* target) {
    if constexpr (std::is_base_of_v<Referable, T>) {
        return target;
    } else {  // an interface: what implements it is an object, a component or an asset
        const auto* referable = dynamic_cast<const Referable*>(target);
        if (!referable)
            throw std::logic_error("a Ref points to an object, a component or an asset, not to a plain object");
        return referable;
    }
}
}  // namespace detail

/// A reference to an object, a component, a data asset or an interface of one: false once that is gone.
/// For every field, static, result and captured callback; plain pointers are for parameters only.
template <class T>
class Ref {
public:
    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target) {
        if (!target) return;
        const Referable* referable = detail::ReferableOf(target);
        _slot = referable->Slot();
        _generation = referable->Generation();
    }
    Ref(T& target) : Ref(&target) {}
    template <class U>
    requires(!std::same_as<U, T> && std::convertible_to<U*, T*>) Ref(const Ref<U>& other)
        : _target(other._target), _slot(other._slot), _generation(other._generation) {}

    explicit operator bool() const { return Referable::IsThere(_slot, _generation); }
    /// The target, or null when it is gone.
    T* Get() const { return *this ? _target : nullptr; }
    T& operator*() const {
        if (!*this) throw EmptyReference();
        return *_target;
    }
    T* operator->() const { return &**this; }

    /// The same target as another type; empty when it is not of that type.
    template <class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Get()));
    }

    /// Whether both mean the same target, there or gone. Ask "if (!ref)" whether it is gone.
    friend bool operator==(const Ref& a, const Ref& b) { return a._slot == b._slot && a._generation == b._generation; }
    friend bool operator==(const Ref&, std::nullptr_t) = delete;

    std::size_t Hash() const { return (std::size_t(_generation) << 32) | _slot; }

private:
    template <class U>
    friend class Ref;

    T* _target = nullptr;
    std::uint32_t _slot = 0;
    std::uint32_t _generation = 0;
};

template <class T>
struct std::hash<Ref<T>> {
    std::size_t operator()(const Ref<T>& ref) const { return ref.Hash(); }
};
