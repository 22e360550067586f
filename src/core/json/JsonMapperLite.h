#pragma once

#include "platform/base/PerRun.h"
#include "platform/io/Json.h"

/// Builds the trees of everything that comes from outside: configuration, texts, profiles. Its rules are stricter about
/// what counts as content than Json::Parse: a null in an object reads as the text "Null" and in an array not at all, {}
/// is a None node, and a document without a single member gives no tree.
class JsonMapperLite {
public:
    /// Logs every token.
    static inline PerRun<bool> DO_DEBUG;

    /// The whole document; none when there is nothing in it, or only a single value (which is an error line). Text that
    /// stops between two tokens gives what was read so far. Throws JsonError for malformed text.
    static Json ToObject(JsonReader& reader);
    /// Reads on after the start of an object, to its end.
    static Json ParseObject(JsonReader& reader, bool isRoot = false);
    /// Reads on after the start of an array, to its end. The node is emptied first, or made when there is none.
    static void parseArray(JsonReader& reader, Json& arrayRoot);

private:
    static void Debug(std::string_view text);
    static void DebugValue(std::string_view kind, const Json& value);

    static inline PerRun<bool> _loadedAnything;
};
