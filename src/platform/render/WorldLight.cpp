#include "platform/render/WorldLight.h"

#include "platform/io/Json.h"

namespace {
void ReadColour(const Json& node, Colour& colour) {
    if (const auto read = Colour::FromText(node.AsText())) colour = *read;
}
void ReadVector(const Json& list, Vec3& vector) {
    if (list.Size() == 3) vector = {list[0].AsFloat(), list[1].AsFloat(), list[2].AsFloat()};
}
void ReadLamp(const Json& node, WorldLight::Lamp& lamp) {
    ReadColour(node["colour"], lamp.colour);
    lamp.strength = node["strength"].AsFloat(lamp.strength);
}
std::vector<WorldLight::Stop> ReadStops(const Json& list) {
    std::vector<WorldLight::Stop> stops;
    for (const Json& one : list.Elements()) {
        WorldLight::Stop& stop = stops.emplace_back();
        stop.at = one[0].AsFloat();
        ReadColour(one[1], stop.colour);
    }
    return stops;
}
}  // namespace

Vec3 ToLinear(Colour colour) { return {ToLinear(colour.r), ToLinear(colour.g), ToLinear(colour.b)}; }

Vec3 WorldLight::Lamp::Linear() const { return ToLinear(colour) * strength; }

void WorldLight::Read(const Json& file) {
    ReadVector(file["sun"]["from"], sunFrom);
    ReadLamp(file["sun"], sun);
    ReadLamp(file["sky"], sky);
    ReadLamp(file["ground"], ground);
    ReadColour(file["fog"], fog);
    if (const Json range = file["fogRange"]; range.Size() == 2) fogRange = {range[0].AsFloat(), range[1].AsFloat()};
    ReadVector(file["shadowCentre"], shadowCentre);
    shadowReach = file["shadowReach"].AsFloat(shadowReach);
    if (const Json stops = file["backdrop"]) backdrop = ReadStops(stops);
    if (const Json node = file["halo"]) {
        halo.centre = {node["centre"][0].AsFloat(0.5f), node["centre"][1].AsFloat(0.5f)};
        halo.radius = node["radius"].AsFloat();
        halo.stops = ReadStops(node["stops"]);
    }
}
