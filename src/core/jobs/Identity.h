#pragma once

#include <concepts>
#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "platform/object/Ref.h"

/// Which object is meant, whether it is still there or not; or a text that serves as a name. Never an address alone,
/// as a new object may get the one of an old object.
class Identity {
public:
    /// Nothing.
    Identity() = default;
    Identity(std::nullptr_t) {}
    template <class T>
    Identity(const Ref<T>& ref) : _referable(ref.Hash()) {}
    /// A component, an object, an asset, or an interface of one.
    template <class T>
    requires(std::derived_from<T, Referable> || std::is_polymorphic_v<T>) &&
        (!requires(const T& plain) { plain.weak_from_this(); })Identity(const T& object)
        : _referable(NumberOf(dynamic_cast<const Referable*>(&object))) {}
    /// An object held by a shared pointer.
    template <class T>
    Identity(const std::shared_ptr<T>& object) : _plain(object), _isPlain(object != nullptr) {}
    /// The same by the object itself, which still works in its destructor.
    template <class T>
    requires requires(const T& plain) { plain.weak_from_this(); }
    Identity(const T& object) : _plain(object.weak_from_this()), _isPlain(true) {
        const bool wasEverShared = std::weak_ptr<const void>().owner_before(_plain);
        if (!wasEverShared) throw std::logic_error("an object is told apart only once a shared pointer holds it");
    }
    template <class T>
    requires std::convertible_to<const T&, std::string_view> Identity(const T& text) : _text(std::string_view(text)) {}

    /// Whether this means anything at all, there or gone.
    explicit operator bool() const { return _referable != 0 || _isPlain || !_text.empty(); }
    bool operator==(const Identity& other) const {
        return _referable == other._referable && _text == other._text && !_plain.owner_before(other._plain) &&
               !other._plain.owner_before(_plain);
    }

private:
    static std::uint64_t NumberOf(const Referable* object) {
        if (!object) throw std::logic_error("an object is told apart as a component or by its shared pointer");
        return Ref<const Referable>(object).Hash();
    }

    std::uint64_t _referable = 0;
    // Keeps the pointer's control block, not the object: no other object can have the same one meanwhile.
    std::weak_ptr<const void> _plain;
    bool _isPlain = false;
    std::string _text;
};
