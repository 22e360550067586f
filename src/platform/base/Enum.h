#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// The members of an enumeration with their texts, in the order written.
class EnumTable {
public:
    struct Member {
        std::string_view text;
        long long value;
    };

    EnumTable(std::string_view name, std::string_view list);

    std::string_view Name() const { return _name; }
    std::span<const Member> Members() const { return _members; }
    /// The text of the first member with the value; empty when there is none.
    std::string_view Text(long long value) const;
    std::optional<long long> Value(std::string_view text) const;

private:
    std::string_view _name;
    std::vector<Member> _members;
};

/// An enumeration whose values are saved, sent and looked up by text: ENUM(ECafe, NULL_ = -1, VARI_REREDAR, ...).
/// A value may be a number or an earlier member. NULL is a macro in C++, so that member is NULL_; its text is "NULL".
#define ENUM(Name, ...) ENUM_OF(Name, int, __VA_ARGS__)
#define ENUM_OF(Name, Type, ...)                           \
    enum class Name : Type { __VA_ARGS__ };                \
    inline const EnumTable& EnumTableOf(const Name*) {     \
        static const EnumTable table(#Name, #__VA_ARGS__); \
        return table;                                      \
    }
/// The same inside a class.
#define MEMBER_ENUM(Name, ...)                             \
    enum class Name : int { __VA_ARGS__ };                 \
    friend const EnumTable& EnumTableOf(const Name*) {     \
        static const EnumTable table(#Name, #__VA_ARGS__); \
        return table;                                      \
    }

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(const E* e) {
    { EnumTableOf(e) } -> std::same_as<const EnumTable&>;
};

template <NamedEnum E>
const EnumTable& TableOf() {
    return EnumTableOf(static_cast<const E*>(nullptr));
}

/// The member's text; a value without a member reads as its number.
template <NamedEnum E>
std::string EnumText(E value) {
    const std::string_view text = TableOf<E>().Text(static_cast<long long>(value));
    return text.empty() ? std::to_string(static_cast<long long>(value)) : std::string(text);
}
template <NamedEnum E>
std::optional<E> EnumFromText(std::string_view text) {
    const auto value = TableOf<E>().Value(text);
    return value ? std::optional(static_cast<E>(*value)) : std::nullopt;
}
