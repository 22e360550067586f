#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "platform/io/Json.h"
#include "platform/ui/paint/Shape.h"

/// A file of drawings made of shapes, such as icons and sprites. A drawing may leave words open, as "$1": it is a kind
/// then, and others say ["its name", "first word", ...].
class LookFile {
public:
    /// Said of what is written wrongly.
    struct Mistake : std::runtime_error {
        using std::runtime_error::runtime_error;
    };
    /// What the open words stand for.
    using Values = std::vector<std::string>;

    /// From the data folder. A missing or broken one is an error line, and has nothing in it.
    explicit LookFile(std::string_view name);
    bool IsFine() const { return static_cast<bool>(_all); }
    Json operator[](std::string_view key) const { return _all[key]; }
    /// The drawing of the kind that a list begins with; the rest are its values.
    Json KindOf(const Json& list, Values& values) const;

    static float Number(const Json& node);
    /// None when it is an open word without a value.
    static std::optional<std::string> Word(const Json& node, const Values& values);
    static Colour ReadColour(const Json& node, const Values& values);
    /// All but its place.
    static void ReadShape(const Json& node, const Values& values, Shape& shape);

private:
    Json _all;
};
