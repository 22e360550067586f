#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <variant>

#include "platform/base/Enum.h"
#include "platform/io/DateTime.h"
#include "platform/io/Json.h"

namespace TovixEngine::Analytics {

/// The value of one parameter of an event, or none. Two are equal only when they are of one kind: 1 is not 1.0.
class EventValue {
public:
    EventValue() = default;
    EventValue(std::string text) : _value(std::move(text)) {}
    EventValue(const char* text) : _value(std::string(text)) {}
    EventValue(int number) : _value(number) {}
    EventValue(double number) : _value(number) {}
    EventValue(bool flag) : _value(flag) {}
    EventValue(TimeSpan span) : _value(span) {}
    template <NamedEnum E>
    EventValue(E member) : _value(EnumMember{TableOf<E>().Name(), EnumText(member)}) {}

    bool HasValue() const { return !std::holds_alternative<std::monostate>(_value); }
    bool operator==(const EventValue&) const = default;

    /// Empty for none.
    std::string ToString() const { return HasValue() ? ToJson().ToText() : std::string(); }
    /// As the backends send it: a member of an enumeration by its name, a time span in seconds.
    Json ToJson() const;

private:
    struct EnumMember {
        std::string_view enumeration;
        std::string name;
        bool operator==(const EnumMember&) const = default;
    };

    std::variant<std::monostate, std::string, int, double, bool, TimeSpan, EnumMember> _value;
};

}  // namespace TovixEngine::Analytics
