#include "platform/io/Json.h"

#include <gmock/gmock.h>

#include <cmath>
#include <cstdlib>
#include <limits>
#include <random>

#include "platform/base/Random.h"

namespace {
std::string Tokens(std::string_view text) {
    JsonReader reader(text);
    std::string all;
    while (reader.Read()) all += (all.empty() ? "" : " ") + EnumText(reader.Token());
    return all;
}

std::string ErrorOf(std::string_view text, JsonComments comments = JsonComments::REFUSED) {
    try {
        Json::Parse(text, comments);
    } catch (const JsonError& error) {
        return error.what();
    }
    return "no error";
}

TEST(JsonTest, TypesNumbersByTheirText) {
    const Json json =
        Json::Parse(R"([5, 5.0, 1e3, 2147483647, 2147483648, -9223372036854775808, 9223372036854775808, -0, 1e999])");
    std::string kinds;
    for (const Json& number : json.Elements()) kinds += EnumText(number.Kind())[0];
    EXPECT_EQ(kinds, "IDDILLDID");
    EXPECT_EQ(json[4].AsLong(), 2147483648);
    EXPECT_EQ(json[5].AsLong(), std::numeric_limits<long long>::min());
    EXPECT_EQ(json[6].AsDouble(), 9223372036854775808.0);
    EXPECT_EQ(json[8].AsDouble(), std::numeric_limits<double>::max());
}

TEST(JsonTest, TellsNullEmptyAndMissingApart) {
    const Json json = Json::Parse(R"({"nothing": null, "empty": {}})");
    EXPECT_TRUE(json["nothing"].IsNull());
    EXPECT_TRUE(json["empty"].IsObject());
    EXPECT_FALSE(json["missing"]);
    EXPECT_FALSE(json["missing"]["deeper"][3]);
    EXPECT_EQ(json["missing"].AsInt(7), 7);
    EXPECT_EQ(json.ToJson(), R"({"nothing":null,"empty":{}})");
}

TEST(JsonTest, ReadsTextsWithEveryEscape) {
    const Json json = Json::Parse(R"(["\"\\\/\b\f\n\r\t\u0041\u00e9\ud83c\udf70", "\ud83c\u0041"])");
    EXPECT_EQ(json[0].AsText(), "\"\\/\b\f\n\r\tA\u00e9\U0001F370");
    EXPECT_EQ(json[1].AsText(), "\uFFFDA");
    EXPECT_EQ(Json::Parse("\"a\xFF\xE2\x82\"").AsText(), "a\uFFFD\uFFFD\uFFFD");
    EXPECT_EQ(Json::Parse("\xEF\xBB\xBF\"mark before it\"").AsText(), "mark before it");
}

TEST(JsonTest, RefusesMalformedText) {
    for (const std::string_view text :
         {"",     " ",     "{",    "[1",         "{\"a\"",      "{\"a\":",   "[1,",   "{]",
          "[}",   "[1 2]", "[1,]", "{\"a\":1,}", "{a:1}",       "{\"a\" 1}", "[01]",  "[1.]",
          "[.5]", "[+1]",  "[-]",  "[1e]",       "[1e+]",       "tru",       "[nul]", "True",
          "NaN",  "\"a",   "\"\\", "\"\\x\"",    "\"\\u12g4\"", "\"a\nb\"",  "1 1",   "{}{}",
          "[1]]", "[1]x",  "'a'",  "// a\n1",    "1 /* a */",   "[,1]",      "{,}",   "\x01"}) {
        EXPECT_THAT(ErrorOf(text), testing::StartsWith("JSON, line ")) << text;
    }
    EXPECT_EQ(ErrorOf("{\n  \"\u00e9\": tru\n}"), "JSON, line 2, column 8: expected a value");
    EXPECT_THAT(ErrorOf(std::string(100'000, '[')), testing::HasSubstr("nested too deep"));
    const std::string deepest = std::string(JsonReader::MAX_DEPTH, '[') + std::string(JsonReader::MAX_DEPTH, ']');
    EXPECT_EQ(Json::Parse(deepest).ToJson(), deepest);
}

TEST(JsonTest, ReadsCommentsInOurOwnFilesOnly) {
    constexpr std::string_view TEXT = "// first\n{ /* a, \"b\" */ \"a\" /**/ : // \"x\"\n 1 }\n// last";
    EXPECT_EQ(Json::Parse(TEXT, JsonComments::ALLOWED).ToJson(), R"({"a":1})");
    EXPECT_THAT(ErrorOf("1 /* a", JsonComments::ALLOWED), testing::HasSubstr("comment"));
    EXPECT_THAT(ErrorOf("/ 1", JsonComments::ALLOWED), testing::HasSubstr("column 1"));
}

TEST(JsonTest, ReaderStopsQuietlyBetweenTokens) {
    EXPECT_EQ(
        Tokens(R"({"a":[1,null,true],"b":{}})"),
        "ObjectStart PropertyName ArrayStart Int Null Boolean ArrayEnd PropertyName ObjectStart ObjectEnd ObjectEnd");
    EXPECT_EQ(Tokens(R"({"a":[1,)"), "ObjectStart PropertyName ArrayStart Int");
    EXPECT_EQ(Tokens(R"({"a")"), "ObjectStart PropertyName");
    EXPECT_EQ(Tokens(""), "");
}

TEST(JsonTest, KeepsTheOrderOfMembers) {
    Json json = Json::Parse(R"({"z":1,"a":2,"z":3})");
    json.Set("b", "new");
    json.Set("a", nullptr);
    EXPECT_EQ(json.ToJson(), R"({"z":3,"a":null,"b":"new"})");
    json.Remove("a");
    json.Remove("a");
    json.RemoveAt(7);
    EXPECT_EQ(json.ToJson(), R"({"z":3,"b":"new"})");
}

TEST(JsonTest, FindsMembersOfLargeObjects) {
    Json json = Json::Object();
    for (int i = 0; i < 1000; ++i) {
        json.Set(std::to_string(i), i);
        ASSERT_EQ(json[std::to_string(i / 2)].AsInt(-1), i / 2);
    }
    for (int i = 0; i < 1000; i += 2) json.Remove(std::to_string(i));
    json.Set("501", -501);
    json.Set("last", 1);
    EXPECT_EQ(json.Size(), 501);
    for (int i = 0; i < 1000; ++i) {
        ASSERT_EQ(json[std::to_string(i)].AsInt(-1), i == 501 ? -501 : i % 2 ? i : -1);
    }
    EXPECT_EQ(json.Members()[250].value.AsInt(), -501);
    EXPECT_EQ(json.Members()[500].key, "last");
}

TEST(JsonTest, SharesNodes) {
    Json json = Json::Object(), child = Json::None();
    json.Set("a", child);
    json.Set("b", child);
    EXPECT_FALSE(child.HoldsKey("x"));  // makes an object of it
    child.Set("x", 1);
    EXPECT_EQ(json.ToJson(), R"({"a":{"x":1},"b":{"x":1}})");
    EXPECT_TRUE(json["a"].IsSame(json["b"]));
    EXPECT_FALSE(json["a"]["x"].IsSame(Json(1)));
    EXPECT_THROW(json["a"]["x"].HoldsKey("y"), JsonError);
    EXPECT_THROW(Json::Array().Set("y", 1), JsonError);
    EXPECT_THROW(json.Add(1), JsonError);
}

TEST(JsonTest, ConvertsNumbersWithinBounds) {
    EXPECT_EQ(Json(2.9).AsInt(), 2);
    EXPECT_EQ(Json(3e9).AsInt(), std::numeric_limits<int>::max());
    EXPECT_EQ(Json(5).AsFloat(), 5.0f);
    EXPECT_EQ(Json(1e300).AsFloat(), std::numeric_limits<float>::max());
    EXPECT_EQ(Json("5").AsInt(1), 1);
    EXPECT_EQ(Json(1).AsBool(), false);
    EXPECT_EQ(Json(5u).Kind(), JsonKind::Long);
    EXPECT_EQ(Json(true).ToText() + Json(0.1).ToText() + Json(-3).ToText(), "True0.1-3");
}

TEST(JsonTest, WritesWhatReadsBackTheSame) {
    const std::string text =
        R"({"a":[5.0,1E+15,0.30000000000000004,-7,4294967296,1.7976931348623157E+308],"q\"\\\n\u0001":"\r\té"})";
    EXPECT_EQ(Json::Parse(text).ToJson(), text);
    Json odd = Json::Array();
    odd.Add(INFINITY);
    odd.Add(NAN);
    EXPECT_EQ(odd.ToJson(), "[1.7976931348623157E+308,null]");
}

TEST(JsonTest, WritesForPeople) {
    EXPECT_EQ(Json::Parse(R"({"a":1,"b":[true,{}],"c":[]})").ToJson(true),
              "{\n    \"a\" : 1,\n    \"b\" : [\n        true,\n        {}\n    ],\n    \"c\" : []\n}");
}

TEST(JsonTest, CheckingWriterRefusesWrongOrder) {
    using Step = void (*)(JsonWriter&);
    const Step wrong[] = {
        [](JsonWriter& w) { w.WritePropertyName("a"); },
        [](JsonWriter& w) { w.WriteObjectStart(), w.Write(1); },
        [](JsonWriter& w) { w.WriteObjectStart(), w.WritePropertyName("a"), w.WritePropertyName("b"); },
        [](JsonWriter& w) { w.WriteObjectStart(), w.WritePropertyName("a"), w.WriteObjectEnd(); },
        [](JsonWriter& w) { w.WriteArrayStart(), w.WriteObjectEnd(); },
        [](JsonWriter& w) { w.WriteArrayEnd(); },
        [](JsonWriter& w) { w.Write(1), w.Write(2); },
    };
    for (const Step step : wrong) {
        JsonWriter checked(JsonWriter::Layout::COMPACT, JsonWriter::Order::CHECKED), trusting;
        EXPECT_THROW(step(checked), JsonError) << &step - wrong;
        EXPECT_NO_THROW(step(trusting));
    }
}

/// Whatever the reader accepts, it must write and read again as the same; all else must end in our own error.
void Feed(std::string_view text) {
    for (const JsonComments comments : {JsonComments::REFUSED, JsonComments::ALLOWED}) {
        try {
            const std::string written = Json::Parse(text, comments).ToJson();
            ASSERT_EQ(Json::Parse(written).ToJson(), written) << text;
        } catch (const JsonError&) {
        }
    }
}

TEST(JsonTest, SurvivesDamagedText) {
    constexpr std::string_view SEED =
        R"({"Streams":[{"StreamID":1,"x":-2.5e-7,"t":"a\u00e9\ud83c\udf70\n"},null,true,[[],{}]],/*c*/"big":12345678901,"é🍰":false} // end)";
    constexpr std::string_view PIECES[] = {"{",    "}",    "[",        "]", "\"", "\\", "\\u",    "\\ud83c",
                                           ":",    ",",    "1e999",    "-", "/*", "*/", "//",     "\n",
                                           "null", "\xFF", "\xE2\x82", "0", ".",  "E+", "\"a\":", " "};
    const char* more = std::getenv("JSON_ROUNDS");  // for long runs by hand
    const int rounds = more ? std::atoi(more) : 20'000;
    RandomGenerator random(more ? std::random_device{}() : 1);
    std::string text;
    for (int i = 0; i < rounds; ++i) {
        if (i % 16 == 0) text = i % 64 == 0 ? "" : SEED;
        for (int changes = 1 + random.Below(3); changes > 0; --changes) {
            const std::size_t at = static_cast<std::size_t>(random.Below(static_cast<int>(text.size()) + 1));
            switch (random.Below(5)) {
                case 0:
                    text.insert(at, PIECES[random.Below(static_cast<int>(std::size(PIECES)))]);
                    break;
                case 1:
                    text.erase(at, static_cast<std::size_t>(random.Below(6)));
                    break;
                case 2:
                    text.insert(at, 1, static_cast<char>(random()));
                    break;
                case 3:
                    text.insert(
                        at, text.substr(static_cast<std::size_t>(random.Below(static_cast<int>(text.size()) + 1)), 12));
                    break;
                default:
                    if (at < text.size()) text[at] = static_cast<char>(text[at] ^ (1 << random.Below(8)));
            }
        }
        ASSERT_NO_FATAL_FAILURE(Feed(text)) << "round " << i;
    }
}
}  // namespace
