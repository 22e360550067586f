#pragma once

// Makes std::shared_ptr<T> a field type, for records that others keep hold of. For the .cpp that registers the class.

#include <memory>
#include <string>
#include <vector>

#include "platform/object/ValueType.h"

namespace detail {

/// Written in files like the record itself. A copy gets a record of its own.
template <class T>
class SharedValue final : public TypedValue<std::shared_ptr<T>> {
    std::string Name() const override { return ValueTypeOf<T>().Name(); }
    void ReadAs(std::shared_ptr<T>& value, const Json& json, FieldReader& reader) const override {
        value = std::make_shared<T>();
        ValueTypeOf<T>().Read(value.get(), json, reader);
    }
    void CopyAs(std::shared_ptr<T>& to, const std::shared_ptr<T>& from, const CopyMap& copies) const override {
        to = from ? std::make_shared<T>() : nullptr;
        if (from) ValueTypeOf<T>().Copy(to.get(), from.get(), copies);
    }
    std::vector<ValuePart> Parts(const void* value) const override {
        const auto& held = *static_cast<const std::shared_ptr<T>*>(value);
        return held ? ValueTypeOf<T>().Parts(held.get()) : std::vector<ValuePart>();
    }
    std::string TextAs(const std::shared_ptr<T>& value) const override {
        return value ? ValueTypeOf<T>().Text(value.get()) : "none";
    }
};

template <class T>
struct Unwrap<std::shared_ptr<T>> : std::true_type {
    using Value = SharedValue<T>;
};

}  // namespace detail
