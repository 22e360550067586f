/*
 * Reads, copies, merges and writes Json trees whose shape the caller does not know beforehand. The
 * Value functions convert one node, answering false and storing a zero or empty value when they
 * cannot; the ChildValue functions pick a child and pass it to them. A Json passed by value still
 * stands for the caller's node, so functions that take one that way change the caller's tree.
 * BeginJson and EndJson share a single open document, which SafeToJson borrows too, while
 * PrettyPrint has a writer of its own.
 */
#include "core/json/JsonExtensions.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

#include "core/json/JsonMapperLite.h"
#include "platform/base/Log.h"
#include "platform/base/Maths.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"

namespace Extensions {
namespace {

// _jsonWriter is null while no document is open. _jsonIsBeginObject tells EndJson whether it has
// an object to close.
struct OpenDocument {
    std::shared_ptr<JsonWriter> _jsonWriter;
    bool _jsonIsBeginObject = false;
};
PerRun<OpenDocument> document;

template <class T>
bool Give(T& result, const std::optional<T>& value) {
    // The result is written on failure too, so a default that the caller put there beforehand does
    // not survive.
    result = value.value_or(T());
    return value.has_value();
}

std::optional<bool> ReadWord(std::string_view text) {
    const std::string_view word = Text::Trim(text);
    if (Text::IsSameWord(word, "true")) return true;
    // Any other word gives nullopt rather than false, so that TryGetBoolValue can go on and try it
    // as a number.
    return Text::IsSameWord(word, "false") ? std::optional(false) : std::nullopt;
}

/// What the whole-number types have in common. The bounds are those of doubles that may be cut off to the type.
template <class T>
std::optional<T> ReadWhole(const Json& data, double from, double to, std::optional<T> (*read)(std::string_view),
                           bool allowDouble, bool allowString, bool allowBool) {
    // Long has no case here, as the callers deal with it before they come here.
    switch (data.Kind()) {
        case JsonKind::Int:
            return static_cast<T>(data.AsInt());
        case JsonKind::Double: {
            const double value = data.AsDouble();
            // NaN compares false with both bounds and so counts as unreadable.
            return allowDouble && value >= from && value <= to ? std::optional(SaturatingCast<T>(value)) : std::nullopt;
        }
        case JsonKind::String:
            return allowString ? read(data.AsText()) : std::nullopt;
        case JsonKind::Boolean:
            return allowBool ? std::optional<T>(data.AsBool() ? 1 : 0) : std::nullopt;
        default:
            return {};
    }
}

Json ChildOf(const Json& parentData, std::string_view childKey) {
    // A parent of another kind gives an empty Json, so the ChildValue functions need no check of
    // their own.
    return parentData.IsObject() ? parentData[childKey] : Json();
}

void DebugJson(const Json& obj, std::string& sw) {
    // One line per node with its kind, set to the right in 14 columns, then its children, depth
    // first. Keys, values and depth do not show.
    sw += fmt::format("{:>14}\n", EnumText(obj.Kind()));
    for (const Json& element : obj.Elements()) DebugJson(element, sw);
    for (const Json::Member& member : obj.Members()) DebugJson(member.value, sw);
}

}  // namespace

Json LoadJson(std::string_view json) {
    if (json.empty()) return {};
    JsonReader reader(json);
    return JsonMapperLite::ToObject(reader);
}

Json JsonAtPath(const Json& root, std::string_view path) {
    // A local copy that must outlive the walk, as the nodes are views into it. Both signs part the
    // nodes: "a.b/c" is walked as a, b, c. A key that holds a dot or a slash itself can be reached
    // through the overload that takes the nodes ready split.
    std::string slashed(path);
    std::ranges::replace(slashed, '.', '/');
    return JsonAtPath(root, Text::Split(slashed, '/'), 0);
}

Json JsonAtPath(const Json& root, std::span<const std::string_view> nodes, int startIndex) {
    Json node = root;
    // Ends at the first node that is missing, which makes the answer empty. With a startIndex past
    // the last node the root itself comes back.
    for (auto i = static_cast<std::size_t>(startIndex); node && i < nodes.size(); ++i) node = TryGet(node, nodes[i]);
    return node;
}

Json TryGet(const Json& data, std::string_view key) { return data.HoldsKey(key) ? data[key] : Json(); }

Json TryGet(const Json& data, std::string_view key, JsonKind type) {
    const Json child = TryGet(data, key);
    // The kind must match exactly, with no conversion. TryGetInt therefore gives its default for a
    // value held as Long, and TryGetDouble gives its default for a 3 held as Int; the Value
    // functions are the ones that convert.
    return child.Kind() == type ? child : Json();
}

std::string TryGetString(const Json& data, std::string_view key, std::string_view defaultValue) {
    return TryGet(data, key, JsonKind::String).AsText(defaultValue);
}
int TryGetInt(const Json& data, std::string_view key, int defaultValue) {
    return TryGet(data, key, JsonKind::Int).AsInt(defaultValue);
}
double TryGetDouble(const Json& data, std::string_view key, double defaultValue) {
    return TryGet(data, key, JsonKind::Double).AsDouble(defaultValue);
}
bool TryGetBool(const Json& data, std::string_view key, bool defaultValue) {
    return TryGet(data, key, JsonKind::Boolean).AsBool(defaultValue);
}

bool TryGetStringValue(const Json& data, std::string& result, bool allowNonString) {
    // Text is accepted whatever the flag says; with allowNonString any node that is not null will
    // do. As a refusal stores "", only the return value tells it from an empty text.
    const bool isReadable = data.IsText() || (data && allowNonString);
    result = isReadable ? data.ToText() : "";
    return isReadable;
}

bool TryGetBoolValue(const Json& data, bool& result, bool allowString, bool allowInt) {
    std::optional<bool> value;
    if (data.IsBool()) {
        value = data.AsBool();
    } else if (data.IsWholeNumber() && allowInt) {
        value = data.AsLong() != 0;
    } else if (data.IsText() && allowString) {
        value = ReadWord(data.AsText());
        // A number in a text needs both flags: "0" then gives false and "2" gives true, while with
        // allowString alone both are refused.
        if (!value && allowInt) {
            if (const auto number = NumberText::ToLong(data.AsText())) value = *number != 0;
        }
    }
    return Give(result, value);
}

bool TryGetIntValue(const Json& data, int& result, bool allowDouble, bool allowString, bool allowBool) {
    if (data.Kind() == JsonKind::Long) {
        const long long value = data.AsLong();
        // Needs no flag, but must fit: 3000000000 is above 2147483647, so the result is 0 and the
        // answer false.
        return Give(result, std::in_range<int>(value) ? std::optional(static_cast<int>(value)) : std::nullopt);
    }
    return Give(result, ReadWhole(data, -0x1p31, 0x1p31 - 1, NumberText::ToInt, allowDouble, allowString, allowBool));
}

bool TryGetLongValue(const Json& data, long long& result, bool allowDouble, bool allowString, bool allowBool) {
    if (data.Kind() == JsonKind::Long) return Give(result, std::optional(data.AsLong()));
    // The upper bound is 2^63 although the greatest long long is 2^63 - 1, as that number has no
    // exact double. A double of just 2^63 is let through and left to SaturatingCast. The unsigned
    // version below does the same with 2^64, whereas the greatest int is exact as a double.
    return Give(result, ReadWhole(data, -0x1p63, 0x1p63, NumberText::ToLong, allowDouble, allowString, allowBool));
}

bool TryGetULongValue(const Json& data, unsigned long long& result, bool allowDouble, bool allowString,
                      bool allowBool) {
    if (data.Kind() == JsonKind::Long)
        return Give(result, std::optional(static_cast<unsigned long long>(data.AsLong())));
    return Give(result, ReadWhole(data, 0, 0x1p64, NumberText::ToULong, allowDouble, allowString, allowBool));
}

bool TryGetFloatValue(const Json& data, float& result, bool allowString) {
    constexpr double MOST = std::numeric_limits<float>::max();
    double value = 0;
    // The double serves to tell whether there is a number and whether it fits: 1e39 lies beyond
    // the greatest float, about 3.4e38, and is refused, as is NaN.
    const bool isRead = TryGetDoubleValue(data, value, allowString) && value >= -MOST && value <= MOST;
    // Texts and whole numbers go straight to the nearest float: a stop at a double would round them twice.
    result = !isRead                ? 0.0f
             : data.IsText()        ? NumberText::ToFloat(data.AsText()).value_or(0)
             : data.IsWholeNumber() ? static_cast<float>(data.AsLong())
                                    : static_cast<float>(value);
    return isRead;
}

bool TryGetDoubleValue(const Json& data, double& result, bool allowString) {
    if (data.IsNumber()) return Give(result, std::optional(data.AsDouble()));
    return Give(result, data.IsText() && allowString ? NumberText::ToDouble(data.AsText()) : std::nullopt);
}

bool TryGetStringChildValue(const Json& parentData, std::string_view childKey, std::string& result,
                            bool allowNonString) {
    return TryGetStringValue(ChildOf(parentData, childKey), result, allowNonString);
}
bool TryGetBoolChildValue(const Json& parentData, std::string_view childKey, bool& result, bool allowString,
                          bool allowInt) {
    return TryGetBoolValue(ChildOf(parentData, childKey), result, allowString, allowInt);
}
bool TryGetIntChildValue(const Json& parentData, std::string_view childKey, int& result, bool allowDouble,
                         bool allowString, bool allowBool) {
    return TryGetIntValue(ChildOf(parentData, childKey), result, allowDouble, allowString, allowBool);
}
bool TryGetLongChildValue(const Json& parentData, std::string_view childKey, long long& result, bool allowDouble,
                          bool allowString, bool allowBool) {
    return TryGetLongValue(ChildOf(parentData, childKey), result, allowDouble, allowString, allowBool);
}
bool TryGetULongChildValue(const Json& parentData, std::string_view childKey, unsigned long long& result,
                           bool allowDouble, bool allowString, bool allowBool) {
    return TryGetULongValue(ChildOf(parentData, childKey), result, allowDouble, allowString, allowBool);
}
bool TryGetFloatChildValue(const Json& parentData, std::string_view childKey, float& result, bool allowString) {
    return TryGetFloatValue(ChildOf(parentData, childKey), result, allowString);
}
bool TryGetDoubleChildValue(const Json& parentData, std::string_view childKey, double& result, bool allowString) {
    return TryGetDoubleValue(ChildOf(parentData, childKey), result, allowString);
}

void Enumerate(const Json& data, const std::function<void(const std::string& key, const Json& child)>& action) {
    if (!data.IsObject()) return;
    for (int i = 0; i < data.Size(); ++i) {
        // Goes by index and copies the member, as the action may change the object: a reference or
        // an iterator could then dangle. The size is read anew in each round for the same reason.
        // An action that removes the present member makes the loop miss the one that moves into
        // its place.
        const Json::Member member = data.Members()[i];
        action(member.key, member.value);
    }
}

void AddChildren(Json data, const Json& root) {
    // Passes the child on as it is, where MergeJsonObjectChildren passes a deep copy.
    Enumerate(root, [&](const std::string& key, const Json& child) { data.Set(key, child); });
}

Json DeepCopyJson(const Json& src) {
    // An empty Json and a node of the kind None are different things: the first stays empty, the
    // second becomes a new node without a kind.
    if (!src) return {};
    Json copy = Json::None();
    switch (src.Kind()) {
        case JsonKind::None:
            break;
        case JsonKind::Object:
            // Set before the loop, so that an object without members still comes out as an object;
            // the same goes for arrays.
            copy.Become(JsonKind::Object);
            for (const auto& [key, value] : src.Members()) copy.Set(key, DeepCopyJson(value));
            break;
        case JsonKind::Array:
            copy.Become(JsonKind::Array);
            for (const Json& element : src.Elements()) copy.Add(DeepCopyJson(element));
            break;
        case JsonKind::String:
            return src.AsText();
        case JsonKind::Int:
            return src.AsInt();
        case JsonKind::Long:
            return src.AsLong();
        case JsonKind::Double:
            return src.AsDouble();
        case JsonKind::Boolean:
            return src.AsBool();
    }
    return copy;
}

Json MergeJsonObjects(const Json& objA, const Json& objB) {
    // The answer is an object whatever comes in: a copy of objB when only that is one, or a new
    // empty object when neither is.
    if (!objA.IsObject()) return objB.IsObject() ? DeepCopyJson(objB) : Json::Object();
    Json merged = DeepCopyJson(objA);
    MergeJsonObjectChildren(merged, objB);
    return merged;
}

bool MergeJsonObjectChildren(Json objA, const Json& objB) {
    if (!objA.IsObject() || !objB.IsObject()) return false;
    Enumerate(objB, [&](const std::string& key, const Json& value) {
        // Where both sides hold an object, the two are merged in place; otherwise the value of
        // objB wins. {"a": {"x": 1}, "b": 2} with {"a": {"y": 3}, "b": 4} becomes {"a": {"x": 1,
        // "y": 3}, "b": 4}. Arrays are not joined but replaced whole. The copy keeps later changes
        // to objA out of objB.
        if (!MergeJsonObjectChildren(objA[key], value)) objA.Set(key, DeepCopyJson(value));
    });
    return true;
}

void TryRemove(Json thisData, std::string_view key) { thisData.Remove(key); }

void RemoveNode(Json thisData, const Json& childData) {
    for (int i = 0; i < thisData.Size(); ++i) {
        const Json child = thisData.IsObject() ? thisData.Members()[i].value : thisData[i];
        // Leaves at the first match, as the removal shifts the children behind it.
        if (child.IsSame(childData)) return thisData.RemoveAt(i);
    }
}

std::shared_ptr<JsonWriter> BeginJson(bool isBeginObject, bool isWantValidate) {
    // An open document is left untouched and the caller gets a null pointer. Every successful call
    // needs its EndJson, or the next BeginJson is refused.
    if (document->_jsonWriter) {
        Log::Error("BeginJson: need to EndJson() first!");
        return {};
    }
    document->_jsonWriter = std::make_shared<JsonWriter>(
        JsonWriter::Layout::COMPACT, isWantValidate ? JsonWriter::Order::CHECKED : JsonWriter::Order::TRUSTED);
    document->_jsonIsBeginObject = isBeginObject;
    if (isBeginObject) document->_jsonWriter->WriteObjectStart();
    return document->_jsonWriter;
}

std::optional<std::string> EndJson() {
    // Closed first: the writer may refuse to end the object.
    const std::shared_ptr<JsonWriter> writer = std::exchange(document->_jsonWriter, nullptr);
    if (!writer) {
        Log::Error("EndJson: need to BeginJson() first!");
        return {};
    }
    // Closes just the object that BeginJson opened. Whatever the caller opened inside it must be
    // closed by then.
    if (document->_jsonIsBeginObject) writer->WriteObjectEnd();
    return writer->Text();
}

void WriteValue(JsonWriter& writer, std::string_view propertyName, const JsonValue& obj) {
    writer.WritePropertyName(propertyName);
    std::visit(
        [&](const auto& value) {
            if constexpr (std::same_as<std::decay_t<decltype(value)>, float>) {
                // Formatted while still a float: widened to a double, 0.1f would read
                // 0.10000000149011612.
                writer.Write(NumberText::Of(value));
            } else {
                writer.Write(value);
            }
        },
        obj);
}

bool WriteJsonData(JsonWriter& writer, const Json& jd,
                   const std::function<bool(const Json& node, std::string_view message)>& errorHandler) {
    const auto report = [&](std::string_view message) { return errorHandler && errorHandler(jd, message); };
    if (!jd) return report("The JSON node is null");
    switch (jd.Kind()) {
        case JsonKind::None:
            return report("The JSON node is invalid: it has no kind");
        case JsonKind::Object:
            writer.WriteObjectStart();
            for (const auto& [key, value] : jd.Members()) {
                // Comes before the name is written, so that no name stands without a value. The
                // handler gets the object, not the missing child.
                if (!value) return report("Null or invalid object value");
                writer.WritePropertyName(key);
                // A false goes up through all levels at once and leaves the objects and arrays
                // begun so far open in the writer. The caller has to drop the text then, as
                // SafeToJson does.
                if (!WriteJsonData(writer, value, errorHandler)) return false;
            }
            writer.WriteObjectEnd();
            return true;
        case JsonKind::Array:
            writer.WriteArrayStart();
            for (const Json& element : jd.Elements()) {
                if (!element) return report("Null array element");
                if (!WriteJsonData(writer, element, errorHandler)) return false;
            }
            writer.WriteArrayEnd();
            return true;
        default:
            writer.Write(jd);
            return true;
    }
}

std::string SafeToJson(const Json& jd, const std::function<void(std::string_view message)>& errorHandler) {
    // Null is no error here: the handler hears nothing.
    if (!jd) return "";
    const auto report = [&](std::string_view message) {
        if (errorHandler) errorHandler(message);
        // The handler is only told and cannot let the writing go on, so the first problem ends it.
        // It then hears twice: the cause, and the general message at the end.
        return false;
    };
    // Between a caller's BeginJson and EndJson this gets no writer and the answer is an empty
    // text. No object is begun, as WriteJsonData opens the root itself.
    const std::shared_ptr<JsonWriter> writer = BeginJson(false, false);
    if (!writer) {
        report("Cannot write json");
        return "";
    }
    bool isWritten = false;
    try {
        isWritten = WriteJsonData(*writer, jd, [&](const Json&, std::string_view message) { return report(message); });
    } catch (...) {
        EndJson();  // or the shared document would stay open for good
        throw;
    }
    // Closed before the outcome is looked at, so that a failed write frees the shared document
    // too.
    const std::string text = EndJson().value_or("");
    if (isWritten) return text;
    report("Failed to write json");
    return "";
}

std::string PrettyPrint(const Json& data) {
    // A writer of its own, so this also works while a document is open.
    JsonWriter writer(JsonWriter::Layout::PRETTY, JsonWriter::Order::CHECKED);
    writer.Write(data);
    return writer.Text();
}

std::string ToDebug(const Json& data, std::string_view title) {
    std::string text = title.empty() ? "" : fmt::format("{}:\n", title);
    DebugJson(data, text);
    return text;
}

}  // namespace Extensions
