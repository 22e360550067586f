/*
 * Checks how keys and values become one line of text and how they are read back, first as a single
 * list and then as several records. The serializer keeps no data of its own: it asks for each key
 * and value by index through callbacks, and hands parsed ones over in the same way. Write and Read
 * put a vector behind those callbacks for the test of pairs, while the test of records notes the
 * calls in a string.
 */
#include "persistence/SimpleDataSerializer.h"

#include <gmock/gmock.h>

namespace {
using Pair = std::pair<std::optional<std::string>, std::optional<std::string>>;
using Pairs = std::vector<Pair>;
constexpr auto NONE = std::nullopt;

std::string Write(SimpleDataSerializer serializer, const Pairs& pairs) {
    return serializer.SerializePairs(
        static_cast<int>(pairs.size()), [&](int i) { return pairs.at(i).first; },
        [&](int i) { return pairs.at(i).second; });
}

Pairs Read(const SimpleDataSerializer& serializer, std::string_view text) {
    Pairs pairs;
    // The count is told first and makes the room; an index outside it would throw at at().
    serializer.DeserializePairs(
        text, [&](int count) { pairs.resize(count); },
        [&](int index, std::string key, std::optional<std::string> value) {
            pairs.at(index) = {key, value};
        });
    return pairs;
}

TEST(SimpleDataSerializerTest, WritesAndReadsPairs) {
    // The arguments are the separator between pairs, the one between key and value, and the text
    // that stands for a missing value.
    const SimpleDataSerializer saved(';', ':', "null"), query('&', '=', ""), plain;
    EXPECT_EQ(Write(saved, {{"A", "INT"}, {"SDGKLK", "STRING"}}), "A:INT;SDGKLK:STRING");
    EXPECT_EQ(Read(saved, "A:INT;SDGKLK:STRING"), (Pairs{{"A", "INT"}, {"SDGKLK", "STRING"}}));
    EXPECT_EQ(Write(saved, {}), "");
    EXPECT_EQ(Write(saved, {{"K", NONE}}), "K:null");
    // A second separator within a pair ends the value, so "M:a:b" gives "a" and the rest is
    // dropped.
    EXPECT_EQ(Read(saved, "K:null;L:;M:a:b"), (Pairs{{"K", NONE}, {"L", ""}, {"M", "a"}}));
    // Without a text for missing values, a pair that lacks its key or its value is left out: of
    // five, A and C remain.
    EXPECT_EQ(Write(plain, {{"K", NONE}, {"A", "1"}, {NONE, "2"}, {"C", "3"}, {"D", NONE}}), "A=1;C=3");
    EXPECT_EQ(Read(query, "x=1&y="), (Pairs{{"x", "1"}, {"y", NONE}}));
    for (const std::string_view text : {"", "A", "A:1;", ";A:1"})
        EXPECT_THROW(Read(saved, text), std::runtime_error) << text;
}

TEST(SimpleDataSerializerTest, WritesAndReadsRecords) {
    SimpleDataSerializer serializer;
    const std::vector<Pairs> records{{{"a", "1"}, {"c", "3"}}, {}, {{"b", "2"}}};
    const auto write = [&](int count) {
        return serializer.SerializeRecords(
            count, [&](int record) { return static_cast<int>(records[record].size()); },
            [&](int record, int i) { return records[record].at(i).first; },
            [&](int record, int i) { return records[record].at(i).second; });
    };
    // The record in the middle is empty and leaves nothing between the two marks. Reading refuses
    // such a text, as the last check shows.
    EXPECT_EQ(write(3), "a=1;c=3##b=2");
    EXPECT_EQ(write(1), "a=1;c=3");
    EXPECT_EQ(write(0), "");

    std::string seen;
    const auto read = [&](std::string_view text) {
        serializer.DeserializeRecords(
            text, [&](int count) { seen += std::to_string(count) + " records"; },
            [&](int record, int count) { seen += "; " + std::to_string(record) + " has " + std::to_string(count); },
            [&](int record, int index, std::string key, std::optional<std::string> value) {
                // Record, index, key and value in a row: "01c3" is record 0, index 1, c = 3. The
                // string also fixes the order, with the count of a record before its pairs.
                seen += ", " + std::to_string(record) + std::to_string(index) + key + value.value_or("-");
            });
    };
    read("a=1;c=3#b=2");
    EXPECT_EQ(seen, "2 records; 0 has 2, 00a1, 01c3; 1 has 1, 10b2");
    EXPECT_THROW(read("a=1##b=2"), std::runtime_error);
}
}  // namespace
