/*
 * Makes the list of wrong values that can stand in place of one sound saved value. AllOf begins
 * with the missing value, goes on with replacements of the whole, and for a text with several
 * fields replaces them one at a time and leaves the rest as it was. Which replacements are used
 * depends on whether the sound text reads as a number, as a date or as neither.
 */
#include "tests/soak/Damages.h"

#include <fmt/format.h>

#include <cctype>
#include <limits>

#include "platform/io/DateTime.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"

namespace {
using Texts = std::vector<std::string>;

const std::string GARBAGE = "\xFF<b>{0}%s\x01";
/// Of a longer list, the first and the last few are damaged.
constexpr std::size_t MOST_FIELDS = 40;

Texts TextsInPlaceOf(std::string_view sound) {
    if (NumberText::ToDouble(sound)) return {"", GARBAGE, "-7", "2147483647", "9223372036854775807", "1.7e308", "NaN"};
    if (DateTime::Parse(sound)) return {"", GARBAGE, "0001-01-01T00:00:00Z", "9999-12-31T23:59:59Z"};
    return {"", GARBAGE, "NULL", "-7", "2147483647"};
}

std::vector<Preference> ValuesInPlaceOf(const Preference& sound) {
    using Int = std::numeric_limits<std::int32_t>;
    using Float = std::numeric_limits<float>;
    // The lists for numbers hold a text, and the one for texts holds a number, so that a value of
    // the wrong type is tried too.
    if (std::holds_alternative<std::int32_t>(sound)) return {GARBAGE, -1, Int::min(), Int::max()};
    if (std::holds_alternative<float>(sound))
        return {GARBAGE, -1.0f, Float::max(), Float::infinity(), Float::quiet_NaN()};
    std::vector<Preference> values{7, std::string(100'000, '9'), std::string("~|~,;:")};
    for (const std::string& text : TextsInPlaceOf(std::get<std::string>(sound))) values.emplace_back(text);
    return values;
}

// Only the first 24 characters are shown, as one of the wrong values has 100,000.
std::string Describe(const Preference& value) {
    const std::string text = std::visit([](const auto& held) { return fmt::format("{}", held); }, value);
    if (text == GARBAGE) return "garbage";
    return std::holds_alternative<std::string>(value) ? '"' + text.substr(0, 24) + '"' : text;
}

std::vector<std::string_view> FieldsOf(std::string_view text) {
    // Times have colons of their own.
    const std::string_view separators = text.find_first_of("{;") == text.npos ? "~|," : "~|,;:{}[]\"";
    std::vector<std::string_view> fields;
    // Separators in a row are skipped together, so no field is empty: a~~b gives a and b. After
    // the last field, end is npos and the next search finds nothing.
    for (std::size_t end = 0, begin; (begin = text.find_first_not_of(separators, end)) != text.npos;) {
        end = text.find_first_of(separators, begin);
        fields.push_back(text.substr(begin, end - begin));
    }
    // Four from either end stay, so 41 fields become 8.
    if (fields.size() > MOST_FIELDS) fields.erase(fields.begin() + 4, fields.end() - 4);
    // A value of one field is already covered by the damages to the whole.
    return fields.size() > 1 ? fields : std::vector<std::string_view>();
}
}  // namespace

std::vector<Damage> Damage::AllOf(const std::string& key, const Preference& value) {
    std::vector<Damage> damages{{key, key + " is missing", std::nullopt}};
    for (const Preference& wrong : ValuesInPlaceOf(value))
        damages.push_back({key, fmt::format("{} is {}", key, Describe(wrong)), wrong});

    const std::string* text = std::get_if<std::string>(&value);
    if (!text) return damages;
    for (const std::string_view field : FieldsOf(*text)) {
        // The fields are views into this very text, so the distance between the pointers is the
        // field's offset. In x~12~y the field 12 is at 2, and with -7 in its place the text
        // becomes x~-7~y.
        const auto place = static_cast<std::size_t>(field.data() - text->data());
        // With its name, a list within the value is lost as a whole.
        const bool isNameOfList = text->compare(place + field.size(), 3, "\":[") == 0;
        for (const std::string& wrong : TextsInPlaceOf(field)) {
            damages.push_back({key, fmt::format("{} has {} for {} at {}", key, Describe(wrong), field, place),
                               std::string(*text).replace(place, field.size(), wrong), !isNameOfList});
        }
    }
    return damages;
}

// Splits at the first of these separators that occurs at all, in this order: a|1~b|2 gives a|1 and
// b|2. The views point into the caller's text, which must outlive them.
std::vector<std::string_view> Damage::EntriesOf(std::string_view text) {
    for (const char separator : {'~', ';', ',', '|'}) {
        if (text.find(separator) != text.npos) return Text::Split(text, separator);
    }
    return {text};
}
