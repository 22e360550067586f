#pragma once

#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "toolbox/reflection/ReflectedType.h"

/// An object, or a value of any type that can be a field, or none.
///
/// Made from a variable it is a view: writing through it changes the variable, and it is good for as long as that
/// stays where it is. Made from a constant or a temporary it holds a copy. A reference counts as what it points to. An
/// object, and a view into one, is none once the object has gone.
class ReflectedValue {
public:
    ReflectedValue() = default;
    ReflectedValue(const char* text) : ReflectedValue(std::string(text)) {}
    template <class T, class Plain = std::remove_cvref_t<T>>
    requires(!std::is_same_v<Plain, ReflectedValue> && !std::is_same_v<Plain, ReflectedType> &&
             !std::is_array_v<Plain> && !std::is_pointer_v<Plain>) ReflectedValue(T&& value) {
        if constexpr (std::is_base_of_v<Referable, Plain>) {
            *this = OfObject(&value);
        } else if constexpr (std::is_same_v<T, Plain&>) {
            *this = At(ValueTypeOf<Plain>(), &value);
        } else {
            const auto copy = std::make_shared<Plain>(std::forward<T>(value));
            *this = At(ValueTypeOf<Plain>(), copy.get());
            if (_valueType) _copy = copy;
        }
    }
    /// A default value of its own; none for a class of objects.
    static ReflectedValue New(const ReflectedType& type);

    explicit operator bool() const { return _address && (!_holder || *_holder); }
    /// What it really is, not what it was declared as.
    ReflectedType Type() const;
    /// Null when it is something else.
    template <class T>
    T* As() const {
        if constexpr (std::is_polymorphic_v<T>) {
            return dynamic_cast<T*>(Object());
        } else {
            return Type() == ReflectedType::Of<T>() ? static_cast<T*>(_address) : nullptr;
        }
    }
    std::string ToString() const;
    /// Writing to it reaches nobody else.
    bool IsCopy() const { return _copy != nullptr; }

    // A value fits a place of exactly its type, and an object a reference to any of its bases. None fits everywhere,
    // and leaves the default. What does not fit changes nothing, and the answer is false.

    bool Assign(const ReflectedValue& value) const;
    /// The field must be one of this value's type.
    ReflectedValue Field(const FieldInfo& field) const;
    bool SetField(const FieldInfo& field, const ReflectedValue& value) const;

    /// Of an array or a list; anything else is empty.
    int Count() const;
    /// None outside the list.
    ReflectedValue Element(int index) const;
    bool SetElement(int index, const ReflectedValue& value) const;
    /// The elements of this array or list in a new one of that type; none when they do not fit.
    ReflectedValue ConvertedTo(const ReflectedType& arrayOrList) const;

private:
    static ReflectedValue OfObject(const Referable* object);
    static ReflectedValue At(const ValueType& type, void* address);
    static ReflectedValue New(const ValueType& type);
    Referable* Object() const { return *this && !_valueType ? static_cast<Referable*>(_address) : nullptr; }
    /// Something inside this value, which shares its life.
    ReflectedValue Part(const ValueType& type, const void* address) const;
    std::vector<ValuePart> Places() const;
    std::vector<ReflectedValue> Elements() const;
    bool Store(const ValueType& type, const void* address, const ReflectedValue& value) const;

    /// None for an object.
    const ValueType* _valueType = nullptr;
    void* _address = nullptr;
    /// The object that it is, or lies in.
    std::optional<Ref<Referable>> _holder;
    std::shared_ptr<void> _copy;
};
