/*
 * Loads a JSON file of drawings and turns its nodes into the colours, corners and lengths of a
 * Shape. The constructor logs a failure and does not pass it on, so IsFine has to be asked
 * afterwards, while the readers of numbers and colours throw Mistake. KindOf collects the words of
 * a list, and these go as values through ReadShape and ReadColour down to Word, which puts them
 * where "$1" stands.
 */
#include "platform/ui/paint/LookFile.h"

#include <fmt/format.h>

#include <cstdlib>

#include "platform/base/Log.h"
#include "platform/io/Files.h"

LookFile::LookFile(std::string_view name) {
    const Files::Path file = Files::DataFolder() / name;
    const auto text = Files::Read(file);
    if (!text) {
        Log::Error("The file is missing", file.string());
        return;
    }
    try {
        _all = Json::Parse(*text, JsonComments::ALLOWED);
    } catch (const JsonError& error) {
        Log::Error(fmt::format("The file cannot be read: {}", error.what()), file.string());
    }
}

Json LookFile::KindOf(const Json& list, Values& values) const {
    const Json kind = _all["kinds"][list[0].AsText()];
    if (!kind) throw Mistake(fmt::format("there is no kind \"{}\"", list[0].AsText()));
    // Added behind what values already holds, so it should come in empty: ["leaf", "red", "blue"]
    // then makes "$1" red and "$2" blue.
    for (int i = 1; i < list.Size(); ++i) values.push_back(list[i].AsText());
    return kind;
}

float LookFile::Number(const Json& node) {
    if (!node.IsNumber()) throw Mistake("a number is missing");
    return node.AsFloat();
}

std::optional<std::string> LookFile::Word(const Json& node, const Values& values) {
    const std::string text = node.AsText();
    if (!text.starts_with('$')) return text;
    // atoi gives 0 for what is no number, so "$" and "$x" end as none, just as "$0" does. Of two
    // values, "$2" takes values[1] and "$3" is none.
    const auto number = static_cast<std::size_t>(std::atoi(text.c_str() + 1));
    if (number == 0 || number > values.size()) return std::nullopt;
    return values[number - 1];
}

Colour LookFile::ReadColour(const Json& node, const Values& values) {
    const auto word = Word(node, values);
    const auto colour = word ? Colour::FromText(*word) : std::nullopt;
    if (!colour) throw Mistake(fmt::format("\"{}\" is no colour", word.value_or(node.ToText())));
    return *colour;
}

void LookFile::ReadShape(const Json& node, const Values& values, Shape& shape) {
    // A key that is missing leaves its part of the shape as it came in, so a caller can set
    // defaults first.
    if (const Json radius = node["radius"]) {
        shape.corners = radius.IsArray()
                            ? Corners(Number(radius[0]), Number(radius[1]), Number(radius[2]), Number(radius[3]))
                            : Corners(Number(radius));
    }
    if (const Json fill = node["fill"]) {
        shape.fill = fill.IsArray() ? Fill(ReadColour(fill[0], values), ReadColour(fill[1], values), fill[2].AsFloat(0),
                                           fill[3].AsFloat(1), fill[4].AsFloat(0))
                                    : Fill(ReadColour(fill, values));
    }
    if (const Json outline = node["outline"]) {
        shape.outline = Number(outline[0]);
        shape.outlineColour = ReadColour(outline[1], values);
    }
    if (const Json crescent = node["crescent"]) {
        shape.crescent = Number(crescent[0]);
        shape.crescentColour = ReadColour(crescent[1], values);
    }
    if (const Json shadow = node["shadow"]) {
        shape.shadowOffset = {0, Number(shadow[0])};
        shape.shadowBlur = Number(shadow[1]);
        shape.shadowColour = ReadColour(shadow[2], values);
    }
    // Added, so that a turn the shape already has is kept.
    shape.degrees += node["turn"].AsFloat();
}
