/*
 * Turns the reader's tokens into a tree by recursive descent. ToObject takes the outermost tokens
 * and hands each start to ParseObject or parseArray, which call each other for nested parts and
 * use up the matching end before they return. They all advance the same reader, so a caller goes
 * on right behind the nested part. Storing an object member sets a shared flag, which ToObject
 * clears first and reads last to decide whether there is a tree to give back.
 */
#include "core/json/JsonMapperLite.h"

#include <fmt/format.h>

#include "platform/base/Log.h"

namespace {
// Null is left out, so each parser deals with it in its own way.
bool IsValue(JsonToken token) {
    return token == JsonToken::Int || token == JsonToken::Long || token == JsonToken::Double ||
           token == JsonToken::String || token == JsonToken::Boolean;
}
}  // namespace

Json JsonMapperLite::ToObject(JsonReader& reader) {
    _loadedAnything = false;
    Json root;
    while (reader.Read()) {
        const JsonToken token = reader.Token();
        if (token == JsonToken::ObjectEnd) continue;
        if (token != JsonToken::ObjectStart && token != JsonToken::ArrayStart) {
            Log::Error("JsonMapperLite: Unexpected token while reading: " + EnumText(token));
            return {};
        }
        const bool isObject = token == JsonToken::ObjectStart;
        if (!root) Debug(fmt::format("Json checked and started with a {}.", isObject ? "Object" : "Array"));
        if (isObject) {
            root = ParseObject(reader, false);
        } else {
            parseArray(reader, root);
        }
    }
    // Array elements alone do not set the flag: [1, 2] gives none, while [{"a": 1}] and {"a": []}
    // give their trees.
    return _loadedAnything ? root : Json();
}

Json JsonMapperLite::ParseObject(JsonReader& reader, [[maybe_unused]] bool isRoot) {
    Json object = Json::None();
    // Kept per call, so names read inside a nested object do not replace the one its result is
    // stored under.
    std::string name;
    const auto store = [&](Json value) {
        object.Set(name, std::move(value));
        _loadedAnything = true;
    };
    while (reader.Read()) {
        const JsonToken token = reader.Token();
        if (token == JsonToken::PropertyName) {
            name = reader.Text();
            Debug("Property name found [" + name + "]");
        } else if (token == JsonToken::ObjectStart) {
            Debug("Object Started");
            store(ParseObject(reader));
        } else if (token == JsonToken::ArrayStart) {
            Json array;
            parseArray(reader, array);
            store(array);
        } else if (IsValue(token)) {
            DebugValue(EnumText(token), reader.Value());
            store(reader.Value());
        } else if (token == JsonToken::Null) {
            DebugValue("String", "Null");
            store("Null");
        } else if (token == JsonToken::ObjectEnd) {
            Debug("Object Ended");
            break;
        } else {
            Log::Warning("Unhandled Token: " + EnumText(token));
        }
    }
    return object;
}

void JsonMapperLite::parseArray(JsonReader& reader, Json& arrayRoot) {
    Debug("Array Started");
    // Done before any element is read, so an empty array is still an array.
    arrayRoot.Become(JsonKind::Array);
    // Tokens without a branch, such as null, are passed over: [1, null, 2] ends with 2 at index 1.
    while (reader.Read()) {
        const JsonToken token = reader.Token();
        if (token == JsonToken::ObjectStart) {
            Debug("Array Object Started");
            arrayRoot.Add(ParseObject(reader));
        } else if (token == JsonToken::ArrayStart) {
            Json inner;
            parseArray(reader, inner);
            arrayRoot.Add(inner);
        } else if (IsValue(token)) {
            const std::string_view kind = token == JsonToken::Int      ? "int"
                                          : token == JsonToken::Long   ? "long"
                                          : token == JsonToken::Double ? "double"
                                          : token == JsonToken::String ? "string"
                                                                       : "bool";
            DebugValue(fmt::format("Array {}", kind), reader.Value());
            arrayRoot.Add(reader.Value());
        } else if (token == JsonToken::ArrayEnd) {
            Debug("Array Ended");
            return;
        }
    }
}

void JsonMapperLite::Debug(std::string_view text) {
    if (DO_DEBUG) Log::Info(fmt::format("JsonMapperLite: {}", text));
}

// Checks the switch ahead of Debug, so values are not turned into text when nothing is logged.
void JsonMapperLite::DebugValue(std::string_view kind, const Json& value) {
    if (DO_DEBUG) Debug(fmt::format("{} found [{}]", kind, value.ToText()));
}
