#include "platform/render/Recipe.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "platform/base/Maths.h"
#include "platform/io/Json.h"

namespace {
double Linear(unsigned part) {
    const double c = part / 255.0;
    return c <= 0.04045 ? c / 12.92 : std::pow((c + 0.055) / 1.055, 2.4);
}

std::optional<glm::dvec3> FromHex(std::string_view text) {
    if (text.size() != 7 || text[0] != '#') return {};
    unsigned value = 0;
    for (const char c : text.substr(1)) {
        const unsigned digit = c >= '0' && c <= '9'   ? unsigned(c - '0')
                               : c >= 'A' && c <= 'F' ? unsigned(c - 'A') + 10
                               : c >= 'a' && c <= 'f' ? unsigned(c - 'a') + 10
                                                      : 16;
        if (digit > 15) return {};
        value = value << 4 | digit;
    }
    return glm::dvec3(Linear(value >> 16), Linear(value >> 8 & 255), Linear(value & 255));
}

glm::dvec3 ReadVector(const Json& list) { return {list[0].AsDouble(), list[1].AsDouble(), list[2].AsDouble()}; }
glm::dvec2 ReadPair(const Json& list) { return {list[0].AsDouble(), list[1].AsDouble()}; }

Json ShapesOf(const Json& file) { return file.IsArray() ? file : file["shapes"]; }

/// What one line of a recipe makes.
struct Piece {
    std::vector<RecipeShape> shapes;
    std::vector<ShadeDisc> shades;

    void Add(const Piece& other) {
        shapes.insert(shapes.end(), other.shapes.begin(), other.shapes.end());
        shades.insert(shades.end(), other.shades.begin(), other.shades.end());
    }

    /// Scaled and turned about the model's origin, then moved.
    Piece Placed(Vec3 at, Vec3 turn, float scale = 1) const {
        const Quat rotation = FromEuler(turn);
        const auto place = [&]<class V>(V& ownPlace, V& ownTurn) {
            ownPlace = V(at + rotation * (Vec3(ownPlace) * scale));
            if (turn != Vec3(0)) ownTurn = V(ToEuler(rotation * FromEuler(Vec3(ownTurn))));
        };
        Piece placed = *this;
        for (RecipeShape& shape : placed.shapes) {
            place(shape.at, shape.turn);
            if (shape.kind == RecipeShape::Kind::LATHE) {
                for (glm::dvec2& point : shape.profile) point *= scale;
            } else {
                for (double& length : shape.size) length *= scale;
            }
            shape.bevel *= scale;
        }
        for (ShadeDisc& shade : placed.shades) {
            place(shade.at, shade.turn);
            shade.size *= scale;
        }
        return placed;
    }

    /// Left becomes right.
    Piece Mirrored() const {
        const auto flip = [](auto& thing) {
            thing.at.x = -thing.at.x;
            thing.turn = {thing.turn.x, -thing.turn.y, -thing.turn.z};
        };
        Piece mirrored = *this;
        for (RecipeShape& shape : mirrored.shapes) {
            flip(shape);
            if (shape.arc) shape.arc = glm::dvec2(-shape.arc->y, -shape.arc->x);
        }
        std::ranges::for_each(mirrored.shades, flip);
        return mirrored;
    }
};

/// The line's row, then a ring of that, then the mirror image of it all.
Piece Repeated(const Piece& piece, const Json& node) {
    constexpr int MOST_COPIES = 64;
    const int copies = std::clamp(node["copies"].AsInt(1), 1, MOST_COPIES);
    const int around = std::clamp(node["around"].AsInt(1), 1, MOST_COPIES);
    Piece row = piece;
    for (int i = 1; i < copies; ++i) row.Add(piece.Placed(Vec3(ReadVector(node["step"]) * double(i)), Vec3(0)));
    Piece ring = row;
    for (int i = 1; i < around; ++i) ring.Add(row.Placed(Vec3(0), Vec3(0, 360.0 * i / around, 0)));
    if (node["mirror"].AsBool()) ring.Add(ring.Mirrored());
    return ring;
}

class Reader {
public:
    Reader(const Palette& palette, const Recipe::FindRecipe& findRecipe, std::vector<std::string>& problems,
           Recipe& recipe)
        : _palette(palette), _findRecipe(findRecipe), _problems(problems), _recipe(recipe) {}

    Piece ReadAll(const Json& file) {
        Piece all;
        const Json lines = ShapesOf(file);
        for (const Json& node : lines.Elements()) {
            if (!IsLeftOut(node)) all.Add(Repeated(Read(node), node));
        }
        return all;
    }

private:
    Piece Read(const Json& node) {
        if (node["use"]) return ReadUsed(node);
        Piece piece;
        const std::string kind = node["shape"].AsText();
        if (kind == "shade") {
            piece.shades.push_back(ReadShade(node));
        } else if (kind == "land" || kind == "terrace" || kind == "layer" || kind == "sea") {
            ReadPlanet(kind, node);
        } else if (std::optional<RecipeShape> shape = ReadShape(kind, node)) {
            piece.shapes.push_back(std::move(*shape));
        }
        return piece;
    }

    Piece ReadUsed(const Json& node) {
        const std::string name = node["use"].AsText();
        if (std::ranges::any_of(_uses, [&](const Json& use) { return use["use"].AsText() == name; })) {
            _problems.push_back(fmt::format("\"{}\" uses itself", name));
            return {};
        }
        if (node["scale"] && !node["scale"].IsNumber()) {
            _problems.push_back(fmt::format("The scale of a part is one number: \"{}\"", name));
            return {};
        }
        const std::optional<Json> file = _findRecipe(name);
        const float scale = node["scale"].AsFloat(1);
        if (!file || scale <= 0) {
            _problems.push_back(fmt::format("{}: \"{}\"", file ? "A part without a size" : "No such part", name));
            return {};
        }
        _uses.push_back(node);
        Piece piece = ReadAll(*file);
        _uses.pop_back();
        if (const Json joint = node["part"]) {
            for (RecipeShape& shape : piece.shapes) shape.part = joint.AsText();
        }
        return piece.Placed(Vec3(ReadVector(node["at"])), Vec3(ReadVector(node["turn"])), scale);
    }

    bool IsLeftOut(const Json& node) const {
        const std::string group = node["shape"].AsText() == "shade" ? "shade" : node["group"].AsText();
        return !group.empty() &&
               std::ranges::any_of(_uses, [&](const Json& use) { return use["without"].AsText() == group; });
    }

    glm::dvec3 ColourOf(const Json& node, std::string_view key, std::string_view otherwise = {}) {
        std::string name = node[key].AsText(otherwise);
        for (auto use = _uses.rbegin(); use != _uses.rend(); ++use) name = (*use)["recolour"][name].AsText(name);
        if (const auto colour = _palette.Find(name)) return *colour;
        if (!_palette.IsEmpty()) _problems.push_back(fmt::format("No such colour: \"{}\"", name));
        return glm::dvec3(1, 0, 1);
    }

    ShadeDisc ReadShade(const Json& node) {
        const Json size = node["size"];
        return {.at = Vec3(ReadVector(node["at"])),
                .turn = Vec3(ReadVector(node["turn"])),
                .size = Vec2(size[0].AsFloat(1), size[1].AsFloat(size[0].AsFloat(1))),
                .strength = node["strength"].AsFloat(0.42f),
                .colour = Vec3(ColourOf(node, "colour", "ink")),
                .isSquare = node["square"].AsBool()};
    }

    void ReadPlanet(const std::string& kind, const Json& node) {
        if (!_recipe.planet) _recipe.planet.emplace();
        Planet& planet = *_recipe.planet;
        if (kind == "land") {
            planet.lands.push_back({ReadPair(node["at"]), node["size"].AsDouble(), ColourOf(node, "colour")});
        } else if (kind == "terrace") {
            planet.terraces.push_back(
                {ReadPair(node["at"]), ReadPair(node["size"]), node["height"].AsDouble(1), node["lean"].AsDouble()});
        } else if (kind == "layer") {
            planet.layers.push_back({node["from"].AsDouble(), node["size"].AsDouble(), node["edge"].AsDouble(),
                                     node["bevel"].AsDouble(),
                                     node["colour"] ? std::optional(ColourOf(node, "colour")) : std::nullopt});
        } else {
            planet.deepSea = ColourOf(node, "colour");
            planet.coastSea = ColourOf(node, "foot");
        }
    }

    std::optional<RecipeShape> ReadShape(const std::string& kind, const Json& node) {
        using Kind = RecipeShape::Kind;
        static const std::map<std::string, Kind> KINDS{{"box", Kind::BOX},         {"cylinder", Kind::CYLINDER},
                                                       {"cone", Kind::CONE},       {"sphere", Kind::SPHERE},
                                                       {"capsule", Kind::CAPSULE}, {"lathe", Kind::LATHE}};
        const auto found = KINDS.find(kind);
        if (found == KINDS.end()) {
            _problems.push_back(fmt::format("No such shape: \"{}\"", kind));
            return {};
        }
        RecipeShape shape;
        shape.kind = found->second;
        const Json size = node["size"];
        shape.sizes = std::min(size.Size(), 3);
        for (int i = 0; i < 3; ++i) {
            const bool isGiven = i < shape.sizes;
            // A missing height or depth is the width; a lathe is as large as its profile.
            const double otherwise = shape.kind == Kind::LATHE || i == 0 ? 1 : shape.size[0];
            shape.size[static_cast<std::size_t>(i)] = isGiven ? size[i].AsDouble() : otherwise;
        }
        if (std::min({shape.size[0], shape.size[1], shape.size[2]}) <= 0) {
            _problems.push_back(fmt::format("A {} without a size", kind));
            return {};
        }
        shape.at = ReadVector(node["at"]);
        shape.turn = ReadVector(node["turn"]);
        shape.colour = ColourOf(node, "colour");
        if (node["foot"]) shape.foot = ColourOf(node, "foot");
        shape.bevel = node["bevel"].AsDouble();
        if (const Json top = node["top"]) shape.top = top.IsArray() ? ReadPair(top) : glm::dvec2(top.AsDouble());
        if (const int sides = node["sides"].AsInt(); sides > 0) shape.sides = std::clamp(sides, 3, 64);
        for (const Json& point : node["profile"].Elements()) shape.profile.push_back(ReadPair(point));
        if (node["arc"]) shape.arc = ReadPair(node["arc"]);
        shape.isBright = node["bright"].AsBool();
        shape.isHollow = node["hollow"].AsBool();
        shape.part = node["part"].AsText();
        shape.dye = std::clamp(node["dye"].AsInt(), 0, 2);
        if (const Json pattern = node["pattern"]) {
            _recipe.pattern = Vec2(ReadPair(pattern));
            _recipe.dyes = {Vec3(shape.colour), Vec3(ColourOf(node, "second"))};
            shape.dye = RecipeShape::BOTH_DYES;
            shape.colour = glm::dvec3(1);
        } else if (shape.dye) {
            // The mesh keeps only the shade; the colour comes from the object, or from here.
            _recipe.dyes[static_cast<std::size_t>(shape.dye - 1)] = Vec3(shape.colour);
            shape.colour = glm::dvec3(1);
            shape.foot.reset();
        }
        return shape;
    }

    const Palette& _palette;
    const Recipe::FindRecipe& _findRecipe;
    std::vector<std::string>& _problems;
    Recipe& _recipe;
    /// The lines that have led to the recipe that is being read, from the outermost.
    std::vector<Json> _uses;
};

constexpr float ToleranceOf(Detail detail) { return Model::TOLERANCES[static_cast<std::size_t>(detail)]; }

/// Eyes, buttons and crumbs throw no shadow that anybody could tell from that of the face, the coat or the cake.
constexpr double LEAST_SHAPE_SIZES[DETAILS] = {0, 0, 0, 0.085, 0.17, 0.09, 0.2};

/// Leaves no joint without shapes.
void DropSmallShapes(std::vector<RecipeShape>& shapes, double leastSize) {
    const auto isSmall = [&](const RecipeShape& shape) { return shape.LongestSide() < leastSize; };
    std::set<std::string> jointsWithLargeShapes;
    for (const RecipeShape& shape : shapes) {
        if (!isSmall(shape)) jointsWithLargeShapes.insert(shape.part);
    }
    std::erase_if(
        shapes, [&](const RecipeShape& shape) { return isSmall(shape) && jointsWithLargeShapes.contains(shape.part); });
}

std::map<std::string, MeshBuilder::Part> BuildAt(Detail detail, std::vector<RecipeShape> shapes,
                                                 const MeshBuilder::Joints& joints, MeshBuilder::Options options) {
    DropSmallShapes(shapes, LEAST_SHAPE_SIZES[static_cast<std::size_t>(detail)]);
    options.tolerance = std::max<double>(options.tolerance, ToleranceOf(detail));
    options.isRough = IsRough(detail);
    if (detail != Detail::SHADOW && detail != Detail::ROUGH_SHADOW) return MeshBuilder::Build(shapes, joints, options);

    for (RecipeShape& shape : shapes) shape.isBright = true;
    auto parts = MeshBuilder::Build(shapes, joints, options);
    for (auto& [joint, part] : parts) {
        // With nothing but places, most corners are shared.
        std::ranges::fill(part.normals, glm::dvec3(0, 1, 0));
        std::ranges::fill(part.colours, glm::dvec3(1));
        part.dyes.clear();
    }
    return parts;
}
}  // namespace

Palette Palette::Read(const Json& file) {
    Palette palette;
    for (const Json::Member& member : file.Members()) {
        if (const auto colour = FromHex(member.value.AsText())) palette._colours.emplace(member.key, *colour);
    }
    return palette;
}

std::optional<glm::dvec3> Palette::Find(std::string_view name) const {
    if (name.starts_with('#')) return FromHex(name);
    const auto found = _colours.find(name);
    return found == _colours.end() ? std::nullopt : std::optional(found->second);
}

Recipe Recipe::Read(const Json& file, const Palette& palette, const FindRecipe& findRecipe,
                    std::vector<std::string>& problems) {
    Recipe recipe;
    recipe.options.shadeReach = file["shadeReach"].AsDouble(1);
    recipe.options.roundness = file["roundness"].AsDouble(1);
    Piece all = Reader(palette, findRecipe, problems, recipe).ReadAll(file);
    recipe.shapes = std::move(all.shapes);
    recipe.shades = std::move(all.shades);
    if (recipe.planet) {
        recipe.planet->radius = file["radius"].AsDouble(1);
        recipe.planet->detail = std::clamp(file["detail"].AsInt(5), 0, 7);
    }
    if (ShapesOf(file).Size() == 0) problems.emplace_back("No shapes");
    return recipe;
}

Model Recipe::Build(const Figure& figure) const {
    Model model;
    model.shades = shades;
    model.dyes = dyes;
    model.pattern = pattern;
    if (planet) {
        Model::Part part{.joint = "body", .mesh = planet->Build().Pack()};
        model.bounds = part.mesh.bounds;
        model.parts.push_back(std::move(part));
        model.shadowScale = 0.985f;
        return model;
    }
    MeshBuilder::Joints joints;
    if (std::ranges::any_of(shapes, [](const RecipeShape& shape) { return !shape.part.empty(); })) {
        for (const Figure::Joint& joint : figure.joints) joints[joint.name] = glm::dvec3(joint.rest);
    }
    for (const auto& [joint, part] : BuildAt(Detail::FULL, shapes, joints, options)) {
        Mesh mesh = part.Pack();
        const auto found = joints.find(joint);
        const Vec3 rest = found == joints.end() ? Vec3(0) : Vec3(found->second);
        model.bounds.Add({mesh.bounds.low + rest, mesh.bounds.high + rest});
        model.parts.push_back({.joint = joint, .mesh = std::move(mesh)});
    }
    for (std::size_t detail = 1; detail < DETAILS; ++detail) {
        const auto simpler = BuildAt(static_cast<Detail>(detail), shapes, joints, options);
        for (Model::Part& part : model.parts) part.simpler[detail - 1] = simpler.at(part.joint).Pack();
    }
    return model;
}
