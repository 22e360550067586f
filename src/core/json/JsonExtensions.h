#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <ranges>
#include <span>
#include <string>
#include <string_view>
#include <variant>

#include "platform/io/Json.h"

/// Reading, merging and writing JSON that comes from outside. Nodes are shared with the tree they come from, and no
/// node is a fair argument everywhere. Asking an array or a single value for a key throws JsonError, unless stated
/// otherwise.
namespace Extensions {

/// None for an empty text, and whatever JsonMapperLite finds empty. Throws JsonError for malformed text.
Json LoadJson(std::string_view json);

/// Walks down by keys, "a.b/c" being a, then b, then c. None as soon as one is missing.
Json JsonAtPath(const Json& root, std::string_view path);
Json JsonAtPath(const Json& root, std::span<const std::string_view> nodes, int startIndex);

Json TryGet(const Json& data, std::string_view key);
/// Only when it is of that kind.
Json TryGet(const Json& data, std::string_view key, JsonKind type);

/// Exactly of that kind: a number written as 5 is no double.
std::string TryGetString(const Json& data, std::string_view key, std::string_view defaultValue);
int TryGetInt(const Json& data, std::string_view key, int defaultValue);
double TryGetDouble(const Json& data, std::string_view key, double defaultValue);
bool TryGetBool(const Json& data, std::string_view key, bool defaultValue);

// Whether the node can be read as that type, being of the same kind or of one that is allowed. The result becomes zero
// when it cannot. Numbers must fit; fractions are cut off.

bool TryGetStringValue(const Json& data, std::string& result, bool allowNonString);
bool TryGetBoolValue(const Json& data, bool& result, bool allowString, bool allowInt);
bool TryGetIntValue(const Json& data, int& result, bool allowDouble, bool allowString, bool allowBool);
bool TryGetLongValue(const Json& data, long long& result, bool allowDouble, bool allowString, bool allowBool);
/// Negative whole numbers keep their bits: -1 is the largest value.
bool TryGetULongValue(const Json& data, unsigned long long& result, bool allowDouble, bool allowString, bool allowBool);
bool TryGetFloatValue(const Json& data, float& result, bool allowString);
bool TryGetDoubleValue(const Json& data, double& result, bool allowString);

// The same for a member; false, too, when the parent is no object.

bool TryGetStringChildValue(const Json& parentData, std::string_view childKey, std::string& result,
                            bool allowNonString);
bool TryGetBoolChildValue(const Json& parentData, std::string_view childKey, bool& result, bool allowString,
                          bool allowInt);
bool TryGetIntChildValue(const Json& parentData, std::string_view childKey, int& result, bool allowDouble,
                         bool allowString, bool allowBool);
bool TryGetLongChildValue(const Json& parentData, std::string_view childKey, long long& result, bool allowDouble,
                          bool allowString, bool allowBool);
bool TryGetULongChildValue(const Json& parentData, std::string_view childKey, unsigned long long& result,
                           bool allowDouble, bool allowString, bool allowBool);
bool TryGetFloatChildValue(const Json& parentData, std::string_view childKey, float& result, bool allowString);
bool TryGetDoubleChildValue(const Json& parentData, std::string_view childKey, double& result, bool allowString);

/// The action may change the object.
void Enumerate(const Json& data, const std::function<void(const std::string& key, const Json& child)>& action);
/// Sets every member of the root into the data. The children are shared, not copied.
void AddChildren(Json data, const Json& root);

Json DeepCopyJson(const Json& src);
/// A new object with the members of both. B wins, but objects on both sides are merged member by member.
Json MergeJsonObjects(const Json& objA, const Json& objB);
/// Merges B into A; false, and nothing changed, unless both are objects.
bool MergeJsonObjectChildren(Json objA, const Json& objB);

void TryRemove(Json thisData, std::string_view key);
void RemoveNode(Json thisData, const Json& childData);
/// Removes this very node from an array or object; equal ones stay.
void TryRemove(Json thisData, const std::same_as<Json> auto& childData) { RemoveNode(std::move(thisData), childData); }

/// Opens the one shared document, and an object in it when wanted. None, and an error line, while it is open already.
std::shared_ptr<JsonWriter> BeginJson(bool isBeginObject, bool isWantValidate);
/// Closes it and answers its text; none, and an error line, when it is not open.
std::optional<std::string> EndJson();

using JsonValue = std::variant<bool, int, long long, unsigned long long, double, float, std::string>;
/// A value whose type is known only at run time. A float is written as text.
void WriteValue(JsonWriter& writer, std::string_view propertyName, const JsonValue& obj);
template <class T>
requires(!std::same_as<T, JsonValue>) void WriteValue(JsonWriter& writer, std::string_view propertyName,
                                                      const T& value) {
    writer.WritePropertyName(propertyName);
    writer.Write(value);
}
template <std::ranges::range List>
void WriteArray(JsonWriter& writer, std::string_view propertyName, const List& array) {
    writer.WritePropertyName(propertyName);
    writer.WriteArrayStart();
    // A list of bools has no bools to refer to.
    for (auto&& element : array) writer.Write(static_cast<const std::ranges::range_value_t<List>&>(element));
    writer.WriteArrayEnd();
}
template <std::ranges::range List>
void WriteList(JsonWriter& writer, std::string_view propertyName, const List& list) {
    WriteArray(writer, propertyName, list);
}

/// Writes a whole tree. Where a node is missing or None it stops, with brackets left open, and answers what the handler
/// answers (false without one).
bool WriteJsonData(JsonWriter& writer, const Json& jd,
                   const std::function<bool(const Json& node, std::string_view message)>& errorHandler);
/// The tree in one line; empty when it cannot be written or while the shared document is open.
std::string SafeToJson(const Json& jd, const std::function<void(std::string_view message)>& errorHandler);

/// For developers: the tree with indentation, and the kinds of its nodes, one a line.
std::string PrettyPrint(const Json& data);
std::string ToDebug(const Json& data, std::string_view title = {});

}  // namespace Extensions
