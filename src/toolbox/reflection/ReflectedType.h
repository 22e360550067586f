#pragma once

#include <span>
#include <string>
#include <type_traits>
#include <typeindex>
#include <typeinfo>

#include "platform/object/ValueType.h"

/// A type at run time: a class of objects, or anything that can be a field. A reference counts as the class that it
/// points to. An empty one is no type, and answers every question with no.
class ReflectedType {
public:
    ReflectedType() = default;
    explicit ReflectedType(const std::type_info& objectClass) : _id(objectClass), _info(&objectClass) {}
    explicit ReflectedType(const ClassInfo& objectClass) : _id(objectClass.type) {}
    explicit ReflectedType(const ValueType& valueType);
    template <class T>
    static ReflectedType Of() {
        if constexpr (std::is_polymorphic_v<T>) {
            return ReflectedType(typeid(T));
        } else {
            return ReflectedType(ValueTypeOf<T>());
        }
    }

    explicit operator bool() const { return _id != typeid(void); }
    bool operator==(const ReflectedType& other) const { return _id == other._id; }
    std::type_index Id() const { return _id; }
    std::string FullName() const;

    /// The nearest registered base; records and plain values have none.
    ReflectedType Base() const;
    /// Without those of its bases.
    std::span<const FieldInfo> OwnFields() const;

    /// A std::array, whose length is part of its type.
    bool IsArray() const { return Layout().element && !IsList(); }
    /// A std::vector.
    bool IsList() const { return Layout().resize != nullptr; }
    /// Of an array or a list.
    ReflectedType Element() const;

private:
    friend class ReflectedValue;
    ValueType::Layout Layout() const { return _valueType ? _valueType->GetLayout() : ValueType::Layout(); }

    std::type_index _id = typeid(void);
    /// Tells the name, where no registration does.
    const std::type_info* _info = &typeid(void);
    /// None for classes of objects.
    const ValueType* _valueType = nullptr;
};
