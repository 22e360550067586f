#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/object/Ref.h"
#include "platform/object/ValueType.h"

/// An object, or a value somewhere inside its registered fields. It keeps the way there rather than an address, so it
/// notices when the object has gone or a list has become shorter.
class InspectedValue {
public:
    /// A field, or, without a name, an element of a list.
    struct Part;

    explicit InspectedValue(Ref<Referable> object) : _object(object) {}

    bool IsThere() const { return _object && (_way.empty() || Find()); }
    /// None for a value inside one.
    Ref<Referable> AsObject() const { return _way.empty() ? _object : Ref<Referable>(); }
    /// "null" when it is not there.
    std::string Text() const;
    /// A reference stands for what it points to.
    std::vector<Part> Parts() const;

private:
    std::vector<ValuePart> Fields() const;
    std::optional<ValuePart> Find() const;

    Ref<Referable> _object;
    /// Which field, which part of that, and so on.
    std::vector<std::size_t> _way;
};

struct InspectedValue::Part {
    std::string name;
    std::string type;
    InspectedValue value;
};
