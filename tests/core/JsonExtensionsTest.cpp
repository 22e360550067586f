/*
 * Checks how JSON text is read into a tree, how values are found, converted, merged and removed in
 * it, and how it is written out again. Most tests turn the result back into text and compare that,
 * which covers content and property order at once. The tree's nodes are shared handles, so several
 * tests check that a change reaches the intended node and no other. Writing goes through one
 * document shared by the whole program, which must be closed before it can be opened again.
 */
#include <fmt/format.h>

#include "core/json/JsonExtensions.h"

#include <gmock/gmock.h>

#include <limits>

#include "core/json/JsonMapperLite.h"
#include "platform/base/Log.h"

namespace {
using namespace Extensions;

// Text that was read and written back, or "none" when the loader found no content.
std::string Loaded(std::string_view text) {
    const Json json = LoadJson(text);
    return json ? json.ToJson() : "none";
}

TEST(JsonMapperLiteTest, HasRulesOfItsOwnForWhatIsContent) {
    LogCapture log;
    // Without a single property in it, a document counts as empty, so even [1,2,[3]] yields
    // nothing. A null property turns into the text "Null", while a null array element is dropped.
    // A repeated name keeps its first place and its last value, and text that breaks off is closed
    // at its end.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"", "none"},
        {" ", "none"},
        {"{}", "none"},
        {"[]", "none"},
        {"[1,2,[3]]", "none"},
        {"[{}]", "none"},
        {R"([{"k":1}])", R"([{"k":1}])"},
        {R"([[{"k":[]}],null])", R"([[{"k":[]}]])"},
        {R"({"a":null,"b":[1,null,2]})", R"({"a":"Null","b":[1,2]})"},
        {R"({"a":1,"b":5,"a":2})", R"({"a":2,"b":5})"},
        {R"({"a":{"b":1},"c":[1,)", R"({"a":{"b":1},"c":[1]})"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(Loaded(text), expected) << text;
    // The rule holds inside a document too: an empty object as a value reads as null.
    EXPECT_TRUE(LoadJson(R"({"a":{}})")["a"].IsNull());
    EXPECT_EQ(log.Problems(), "");
    // A bare number is no document and is logged as an error, whereas the empty cases above pass
    // silently.
    EXPECT_EQ(Loaded("5"), "none");
    EXPECT_EQ(log.Count(Log::Level::ERROR), 1);
    // Missing brackets at the end are forgiven, but the wrong closing bracket throws.
    EXPECT_THROW(LoadJson("{\"a\":1"
                          "]"),
                 JsonError);
}

TEST(JsonMapperLiteTest, TellsEachTokenWhenAsked) {
    LogCapture log;
    JsonMapperLite::DO_DEBUG = true;
    LoadJson(R"({"a":null,"b":[true,{"c":2.5}]})");
    // The switch is shared by all tests, so it goes off again before the lines are compared.
    JsonMapperLite::DO_DEBUG = false;
    std::string lines;
    for (const Log::Line& line : log.Lines())
        lines += line.text.substr(std::string_view("JsonMapperLite: ").size()) + "\n";
    EXPECT_EQ(
        lines,
        "Json checked and started with a Object.\nProperty name found [a]\nString found [Null]\nProperty name found "
        "[b]\n"
        "Array Started\nArray bool found [True]\nArray Object Started\nProperty name found [c]\nDouble found [2.5]\n"
        "Object Ended\nArray Ended\nObject Ended\n");
}

TEST(JsonExtensionsTest, FindsNodesByPath) {
    const Json root = LoadJson(R"({"a":{"b":{"c":5}},"":1,"list":[1]})");
    // Both the dot and the slash separate the steps of a path.
    EXPECT_EQ(JsonAtPath(root, "a.b/c").AsInt(), 5);
    // An empty path looks up the property with the empty name; it does not return the root.
    EXPECT_EQ(JsonAtPath(root, "").AsInt(), 1);
    EXPECT_FALSE(JsonAtPath(root, "a.x.c"));
    EXPECT_FALSE(JsonAtPath(nullptr, "a"));
    // A missing step yields an empty node, but asking an array for a name throws.
    EXPECT_THROW(JsonAtPath(root, "list.a"), JsonError);
    EXPECT_FALSE(TryGet(root, "a", JsonKind::Array));
    // c holds the integer 5, which this reader doesn't convert, so the fallback comes back.
    EXPECT_EQ(TryGetDouble(root["a"]["b"], "c", 7.5), 7.5);
    EXPECT_EQ(TryGetInt(nullptr, "c", 3), 3);
}

/// What a reader makes of a value, as text; "-" when it refuses. The result must be zero then.
template <class T, class Read>
std::string Outcome(const Json& data, Read read) {
    T result{};
    // Starts numbers at 1, so a reader that refuses without clearing the result fails the check
    // below.
    if constexpr (std::is_arithmetic_v<T>) result = 1;
    const bool isRead = read(data, result);
    EXPECT_TRUE(isRead || result == T{});
    return isRead ? fmt::format("{}", result) : "-";
}

TEST(JsonExtensionsTest, ReadsValuesOfAllowedKinds) {
    const auto asInt = [](bool isAllowed) {
        return [=](const Json& data, int& result) {
            return TryGetIntValue(data, result, isAllowed, isAllowed, isAllowed);
        };
    };
    const auto asULong = [](const Json& data, unsigned long long& result) {
        return TryGetULongValue(data, result, true, true, true);
    };
    const auto asLong = [](const Json& data, long long& result) {
        return TryGetLongValue(data, result, true, true, true);
    };
    const auto asFloat = [](const Json& data, float& result) { return TryGetFloatValue(data, result, true); };
    const auto asBool = [](bool isAllowed) {
        return [=](const Json& data, bool& result) { return TryGetBoolValue(data, result, isAllowed, isAllowed); };
    };
    const auto asText = [](bool isAllowed) {
        return [=](const Json& data, std::string& result) { return TryGetStringValue(data, result, isAllowed); };
    };

    EXPECT_EQ(Outcome<int>(5LL, asInt(false)), "5");
    // Refused because 3,000,000,000 is above the int maximum of 2,147,483,647; it must not wrap
    // around.
    EXPECT_EQ(Outcome<int>(3'000'000'000LL, asInt(true)), "-");
    // Fractions are cut off toward zero, so 2.9 gives 2 and -2.9 gives -2.
    EXPECT_EQ(Outcome<int>(2.9, asInt(true)), "2");
    EXPECT_EQ(Outcome<int>(-2.9, asInt(true)), "-2");
    EXPECT_EQ(Outcome<int>(2147483648.0, asInt(true)), "-");
    EXPECT_EQ(Outcome<int>(" -7 ", asInt(true)), "-7");
    // Text must have the form of an integer, even where a double would be accepted.
    EXPECT_EQ(Outcome<int>("7.0", asInt(true)), "-");
    EXPECT_EQ(Outcome<int>(true, asInt(true)), "1");
    for (const Json& other : {Json(1.0), Json("1"), Json(true), Json::Object(), Json::None(), Json()}) {
        EXPECT_EQ(Outcome<int>(other, asInt(false)), "-");
    }
    // A negative integer wraps around to the top of the unsigned range, but the negative double
    // below is refused.
    EXPECT_EQ(Outcome<unsigned long long>(-1, asULong), "18446744073709551615");
    // 2^64 is one above the largest value, which a double can't hold exactly and rounds to 2^64.
    // It is therefore accepted and becomes the maximum; 2^63 does the same for the signed type.
    EXPECT_EQ(Outcome<unsigned long long>(0x1p64, asULong), "18446744073709551615");
    EXPECT_EQ(Outcome<unsigned long long>(-1.0, asULong), "-");
    EXPECT_EQ(Outcome<long long>(0x1p63, asLong), "9223372036854775807");
    EXPECT_EQ(Outcome<long long>(std::numeric_limits<double>::quiet_NaN(), asLong), "-");
    // Above the largest float, about 3.4e38, so it is refused instead of becoming infinite.
    EXPECT_EQ(Outcome<float>(1e39, asFloat), "-");
    EXPECT_EQ(Outcome<float>("1e39", asFloat), "-");
    EXPECT_EQ(Outcome<float>("2.5", asFloat), "2.5");
    EXPECT_EQ(Outcome<float>(3, asFloat), "3");
    EXPECT_EQ(Outcome<bool>("2", asBool(true)), "true");
    EXPECT_EQ(Outcome<bool>(" TRUE", asBool(true)), "true");
    EXPECT_EQ(Outcome<bool>("yes", asBool(true)), "-");
    EXPECT_EQ(Outcome<bool>(0, asBool(true)), "false");
    // Integers and integer text can become a bool, a double can't, even with every conversion
    // allowed.
    EXPECT_EQ(Outcome<bool>(1.0, asBool(true)), "-");
    EXPECT_EQ(Outcome<bool>(1, asBool(false)), "-");
    EXPECT_EQ(Outcome<std::string>(true, asText(true)), "True");
    EXPECT_EQ(Outcome<std::string>(5, asText(false)), "-");

    int result = 1;
    // Asking an array for a named child is a refusal that clears the result, not an exception as
    // in JsonAtPath().
    EXPECT_FALSE(TryGetIntChildValue(LoadJson(R"([{"a":1}])"), "a", result, true, true, true));
    EXPECT_EQ(result, 0);
    EXPECT_TRUE(TryGetIntChildValue(LoadJson(R"({"a":1})"), "a", result, false, false, false));
    EXPECT_EQ(result, 1);
}

TEST(JsonExtensionsTest, MergesWithoutTouchingEitherSide) {
    const Json a = LoadJson(R"({"a":{"x":1,"y":2},"b":[1,2],"d":0,"e":{"z":1}})"),
               b = LoadJson(R"({"a":{"y":3},"b":[9],"c":true,"e":"Null"})");
    const std::string oldA = a.ToJson(), oldB = b.ToJson();
    Json merged = MergeJsonObjects(a, b);
    // Objects are merged property by property, so x comes from the first side and y from the
    // second. Anything else is replaced whole: the array isn't joined, and the object e gives way
    // to a string. New names go to the end.
    EXPECT_EQ(merged.ToJson(), R"({"a":{"x":1,"y":3},"b":[9],"d":0,"e":"Null","c":true})");
    // Nodes are handles, so these changes would show up in a or b if the merged tree had taken
    // over their nodes instead of copying them.
    merged["a"].Set("x", 5);
    merged["b"].Add(5);
    EXPECT_EQ(a.ToJson(), oldA);
    EXPECT_EQ(b.ToJson(), oldB);
    EXPECT_EQ(MergeJsonObjects(nullptr, nullptr).ToJson(), "{}");
    // A side that is no object counts as an empty one; MergeJsonObjectChildren() below returns an
    // empty result in that case.
    EXPECT_EQ(MergeJsonObjects(Json(1), b).ToJson(), oldB);
    EXPECT_EQ(MergeJsonObjects(a, Json::Array()).ToJson(), oldA);
    EXPECT_FALSE(MergeJsonObjectChildren(a, Json(1)));
}

TEST(JsonExtensionsTest, RemovesTheVeryNode) {
    Json list = LoadJson(R"([{"k":1},{"k":1},{"k":2}])");
    // Equal content isn't enough: this is another node, so nothing is removed. list[1] is a handle
    // to the entry itself and takes out just that one.
    TryRemove(list, LoadJson(R"({"k":1})"));
    TryRemove(list, list[1]);
    EXPECT_EQ(list.ToJson(), R"([{"k":1},{"k":2}])");
    TryRemove(list[0], list[0]["k"]);
    TryRemove(list[1], "k");
    // An array has no names, so this leaves it unchanged.
    TryRemove(list, "k");
    EXPECT_EQ(list.ToJson(), "[{},{}]");
}

TEST(JsonExtensionsTest, HasOneOpenDocument) {
    LogCapture log;
    const auto writer = BeginJson(true, true);
    ASSERT_TRUE(writer);
    EXPECT_FALSE(BeginJson(false, false));
    std::string problems;
    const auto note = [&](std::string_view message) { problems += std::string(message) + "\n"; };
    // SafeToJson() needs the same shared document, so while it is open the call returns empty text
    // and tells the handler why.
    EXPECT_EQ(SafeToJson(Json(1), note), "");
    // A float is written as text, a double as a number.
    WriteValue(*writer, "float", JsonValue(1.5f));
    WriteValue(*writer, "double", JsonValue(1.5));
    WriteValue(*writer, "text", "t");
    WriteArray(*writer, "array", std::vector<std::string>{"a", "b"});
    WriteList(*writer, "list", std::vector<bool>{true, false});
    EXPECT_EQ(EndJson(), R"({"float":"1.5","double":1.5,"text":"t","array":["a","b"],"list":[true,false]})");
    EXPECT_EQ(EndJson(), std::nullopt);
    EXPECT_EQ(log.Problems(),
              "BeginJson: need to EndJson() first!\nBeginJson: need to EndJson() first!\n"
              "EndJson: need to BeginJson() first!\n");
    EXPECT_EQ(problems, "Cannot write json\n");
}

TEST(JsonExtensionsTest, WritesTreesOrSaysWhyNot) {
    LogCapture log;
    std::string problems;
    const auto note = [&](std::string_view message) { problems += std::string(message) + "\n"; };
    EXPECT_EQ(SafeToJson(nullptr, note), "");
    EXPECT_EQ(SafeToJson(LoadJson(R"({"b":[1,2.0,"x"],"a":false})"), note), R"({"b":[1,2.0,"x"],"a":false})");
    EXPECT_EQ(problems, "");

    // Built by hand, because LoadJson() drops null elements. The handler first hears the reason,
    // then that writing failed.
    Json holed = Json::Array();
    holed.Add(nullptr);
    EXPECT_EQ(SafeToJson(holed, note), "");
    EXPECT_EQ(problems, "Null array element\nFailed to write json\n");
    // An exception from the handler reaches the caller, and even on that way out the document has
    // to be closed.
    EXPECT_THROW(SafeToJson(holed, [](std::string_view) { throw std::runtime_error("a handler fails"); }),
                 std::runtime_error);
    EXPECT_EQ(SafeToJson(Json(1), nullptr), "1");  // the shared document is closed again
    EXPECT_EQ(log.Problems(), "");
}

TEST(JsonExtensionsTest, OutlinesKinds) {
    // Each kind is right-aligned to 14 columns, not indented by depth: Object gets 8 spaces and
    // Int 11. Names and values are left out.
    EXPECT_EQ(ToDebug(LoadJson(R"({"a":"x","b":[1]})"), "T"),
              "T:\n        Object\n        String\n         Array\n           Int\n");
    EXPECT_EQ(PrettyPrint(LoadJson(R"({"a":"x","b":[1]})")),
              "{\n    \"a\" : \"x\",\n    \"b\" : [\n        1\n    ]\n}");
}
}  // namespace
