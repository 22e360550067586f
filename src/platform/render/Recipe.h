#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/render/Figure.h"
#include "platform/render/MeshBuilder.h"
#include "platform/render/Model.h"
#include "platform/render/PlanetBuilder.h"

/// Colours by name, linear.
class Palette {
public:
    static Palette Read(const Json& file);
    /// A name of the palette, or "#RRGGBB".
    std::optional<glm::dvec3> Find(std::string_view name) const;
    /// Its file was missing or broken.
    bool IsEmpty() const { return _colours.empty(); }

private:
    std::map<std::string, glm::dvec3, std::less<>> _colours;
};

/// A model as a list of simple shapes, read from its file.
struct Recipe {
    std::vector<RecipeShape> shapes;
    std::vector<ShadeDisc> shades;
    std::optional<Planet> planet;
    MeshBuilder::Options options;
    std::array<Vec3, 2> dyes{Vec3(1), Vec3(1)};
    Vec2 pattern{0};

    /// The file of another recipe, by its name; nothing when there is none.
    using FindRecipe = std::function<std::optional<Json>(const std::string&)>;

    /// What is wrong with a shape is told in the problems, and the others are read.
    static Recipe Read(const Json& file, const Palette& palette, const FindRecipe& findRecipe,
                       std::vector<std::string>& problems);
    Model Build(const Figure& figure) const;
};
