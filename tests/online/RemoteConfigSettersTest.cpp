/*
 * Checks the helpers that copy values from JSON into fields. A setter answers true when it changed
 * the field; a value of the wrong kind, out of range or missing leaves the field as it was. The
 * last test walks arrays of elements and passes their data to a callback.
 */
#include "online/RemoteConfigSetters.h"

#include <gmock/gmock.h>

#include "core/json/JsonExtensions.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Config = TovixEngine::BaaS::RemoteConfigSetters;

namespace {

TEST(RemoteConfigSettersTest, SetsWhatFitsAndKeepsTheRest) {
    // An expected value equal to the starting one (false, 3 or "old") also means that the setter
    // must answer false. 5.9 loses its fraction as an integer, and -5 wraps to 2^64 - 5 as an
    // unsigned one. 3000000000 is more than an int holds and 1e39 more than a float holds, so
    // those fields keep their 3.
    const struct {
        const char* json;
        bool asBool;
        int asInt;
        unsigned long long asULong;
        float asFloat;
        std::string asText;
    } cases[] = {
        // Fields begin with these values, and keep them.
        {R"(["7"])", false, 3, 3, 3, "7"},
        {"[true]", true, 3, 3, 3, "old"},
        {"[5.9]", false, 5, 5, 5.9f, "old"},
        {"[-5]", false, -5, 18446744073709551611ull, -5, "old"},
        {"[3000000000]", false, 3, 3000000000, 3e9f, "old"},
        {"[1e39]", false, 3, 3, 3, "old"},
        {"[[1]]", false, 3, 3, 3, "old"},
    };
    LogCapture log;
    for (const auto& c : cases) {
        const Json value = Json::Parse(c.json)[0];
        bool asBool = false;
        int asInt = 3;
        unsigned long long asULong = 3;
        float asFloat = 3;
        std::string asText = "old";
        EXPECT_EQ(Config::SetBoolHelper("b", asBool, value), c.asBool) << c.json;
        EXPECT_EQ(Config::SetIntHelper("i", asInt, value), c.asInt != 3) << c.json;
        EXPECT_EQ(Config::SetULongHelper("u", asULong, value), c.asULong != 3) << c.json;
        EXPECT_EQ(Config::SetFloatHelper("f", asFloat, value), c.asFloat != 3) << c.json;
        EXPECT_EQ(Config::SetStringHelper("s", asText, value), c.asText != "old") << c.json;
        EXPECT_EQ(asInt, c.asInt) << c.json;
        EXPECT_EQ(asULong, c.asULong) << c.json;
        EXPECT_EQ(asFloat, c.asFloat) << c.json;
        EXPECT_EQ(asText, c.asText) << c.json;
    }
    // A value that does not fit is passed over without a log line.
    EXPECT_THAT(log.Problems(), IsEmpty());

    std::string text;
    // The last argument lets a number be taken as text; without it, 5.9 left the text alone above.
    EXPECT_TRUE(Config::SetStringHelper("s", text, Json(3), {}, true));
    EXPECT_EQ(text, "3");
}

TEST(RemoteConfigSettersTest, RefusesValuesOutOfBounds) {
    LogCapture log;
    const Json data = Json::Parse(R"({"count": 12, "share": 0.25})");
    int count = 4;
    float share = 1;
    EXPECT_FALSE(Config::SetIntHelper("_count", count, data, "count", 0, 10));
    EXPECT_FALSE(Config::SetFloatHelper("_share", share, data, "share", 0.5f, 1));
    // A missing key and null data are refused silently: the log checked below has lines for the
    // two values out of bounds and no more.
    EXPECT_FALSE(Config::SetIntHelper("_count", count, data, "missing", 0, 10));
    EXPECT_FALSE(Config::SetIntHelper("_count", count, Json(), "count", 0, 10));
    EXPECT_EQ(count, 4);
    EXPECT_EQ(log.Problems(),
              "[RemoteConfigFacade] Invalid value: var='_count', max=10, new=12\n"
              "[RemoteConfigFacade] Invalid value: var='_share', min=0.5, new=0.25\n");
    // The upper bound is inclusive, so 12 passes. The second call answers false because the field
    // already holds 12.
    EXPECT_TRUE(Config::SetIntHelper("_count", count, data, "count", 0, 12));
    EXPECT_FALSE(Config::SetIntHelper("_count", count, data, "count", 0, 12));

    log.Clear();
    // Looking up a key in something that is no object is logged, with the kind that was found.
    EXPECT_FALSE(Config::SetIntHelper("_count", count, Json::Parse("[1]"), "count", 0, 10));
    EXPECT_THAT(log.Problems(), HasSubstr("Array"));
}

TEST(RemoteConfigSettersTest, WalksListsOfKeysAndValues) {
    LogCapture log;
    // A and C are the elements with both a key and a value. The other four do not reach the
    // callback, and the log gets two lines for them.
    const Json list = Extensions::LoadJson(
        R"([{"Key": "A", "Value": 1}, {"Value": 2}, 5, {"Key": "B"}, {}, {"Key": "C", "Value": 3}])");
    std::vector<std::string> seen;
    const auto see = [&](const std::string& id, const Json& data) {
        seen.push_back(id + data.ToText());
        return id == "A";
    };
    // One true answer makes the whole result true, and the walk goes on after it: C is still
    // visited and its false does not undo A's true.
    EXPECT_TRUE(Config::ProcessArrayHelper(list, "Key", "Value", see));
    EXPECT_THAT(seen, ElementsAre("A1", "C3"));
    EXPECT_EQ(log.Problems(),
              "[RemoteConfigFacade] [IterateArrayHelper] Null or empty elementId\n"
              "[RemoteConfigFacade] [IterateArrayHelper] Failed to find elementDataKey: Value\n");
    int count = 0;
    // This form visits all six elements, whatever they contain. The callback answers true for an
    // index out of step, so a false result means that they came in order from 0.
    EXPECT_FALSE(Config::ProcessArrayHelper(list, [&](int index, const Json&) { return index != count++; }));
    EXPECT_EQ(count, list.Size());
    EXPECT_FALSE(Config::ProcessArrayHelper(Json(), "Key", "Value", see));
}

}  // namespace
