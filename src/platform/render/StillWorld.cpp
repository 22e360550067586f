#include "platform/render/StillWorld.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace render {

namespace {
/// Zones are squares of this width.
constexpr float ZONE_WIDTH = 12;

void Append(const WorldThing& thing, Detail detail, Mesh& merged) {
    const Vec3 tint = ToLinear(thing.options.look.tint);
    const Vec3 dyes[] = {Vec3(1), MeshVertex::UnpackColour(thing.Dye(0)), MeshVertex::UnpackColour(thing.Dye(1))};
    const bool isPlain = tint == Vec3(1);
    for (const Model::Part& part : thing.model->parts) {
        const Mesh& mesh = part.At(detail);
        const Mat4 at = thing.PartMatrix(part);
        const Mat3 turn(at);
        const bool isMirrored = glm::determinant(turn) < 0;
        const std::uint32_t base = static_cast<std::uint32_t>(merged.vertices.size());
        for (MeshVertex vertex : mesh.vertices) {
            vertex.position = Vec3(at * Vec4(vertex.position, 1));
            vertex.normal = MeshVertex::PackNormal(glm::normalize(turn * MeshVertex::UnpackNormal(vertex.normal)));
            const std::uint32_t dye = vertex.colour >> 30;
            if (dye || !isPlain)
                vertex.colour =
                    MeshVertex::PackColour(MeshVertex::UnpackColour(vertex.colour) * tint * dyes[std::min(dye, 2u)]);
            merged.vertices.push_back(vertex);
        }
        for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
            const std::uint32_t* corner = &mesh.indices[i];
            merged.indices.insert(merged.indices.end(), {base + corner[0], base + corner[isMirrored ? 2 : 1],
                                                         base + corner[isMirrored ? 1 : 2]});
        }
    }
}
}  // namespace

void StillWorld::Add(std::uint32_t index, WorldThing& thing) {
    const Bounds bounds = thing.model->bounds.Moved(thing.at);
    const Vec3 centre = bounds.Centre(), size = bounds.Size();
    const bool isWide = std::max(size.x, size.z) > ZONE_WIDTH;
    const auto square = [&](float at) {
        return isWide ? std::numeric_limits<int>::max() : static_cast<int>(std::floor(at / ZONE_WIDTH));
    };
    thing.zone = {square(centre.x), square(centre.z), thing.options.throwsShadow};
    Zone& zone = _zones[*thing.zone];
    zone.isWide = isWide;
    zone.throwsShadow = thing.options.throwsShadow;
    zone.things.push_back(index);
    zone.hasChanged = true;
}

void StillWorld::Remove(std::uint32_t index, WorldThing& thing) {
    if (!thing.zone) return;
    Zone& zone = _zones[*thing.zone];
    std::erase(zone.things, index);
    zone.hasChanged = true;
    thing.zone.reset();
}

bool StillWorld::Refresh(const std::vector<WorldThing>& things) {
    bool hasChanged = false;
    for (auto& [key, zone] : _zones) {
        if (!std::exchange(zone.hasChanged, false)) continue;
        hasChanged = true;
        for (std::unique_ptr<MergedMesh>& mesh : zone.meshes) mesh.reset();
        zone.bounds = {};
        for (const std::uint32_t index : zone.things)
            zone.bounds.Add(things[index].model->bounds.Moved(things[index].at));
    }
    return hasChanged;
}

void StillWorld::Zone::Draw(const std::vector<WorldThing>& all, Detail detail, DrawCounter& counter) {
    std::unique_ptr<MergedMesh>& mesh = meshes[static_cast<std::size_t>(detail)];
    if (!mesh) {
        Mesh merged;
        for (const std::uint32_t index : things) Append(all[index], detail, merged);
        mesh = std::make_unique<MergedMesh>();
        mesh->Fill(merged);
    }
    mesh->Draw();
    counter.Count(mesh->Triangles());
}

void StillWorld::Draw(const std::vector<WorldThing>& things, const Frustum& frustum, const Mat4& view,
                      const DetailChoice& choice, DrawCounter& counter) {
    _seen.clear();
    for (auto& [key, zone] : _zones) {
        if (zone.IsSeen(frustum)) _seen.emplace_back((view * Vec4(zone.bounds.Centre(), 1)).z, &zone);
    }
    // The nearest first, the ground last: what is hidden costs little then.
    std::ranges::sort(_seen, {}, [](const auto& one) { return std::pair(one.second->isWide, one.first); });
    const Vec3 eye(glm::inverse(view)[3]);
    for (const auto& [depth, zone] : _seen) {
        const Vec3 nearest = glm::clamp(eye, zone->bounds.low, zone->bounds.high);
        zone->Draw(things, choice.At(glm::distance(eye, nearest)), counter);
    }
}

void StillWorld::DrawShadows(const std::vector<WorldThing>& things, const Frustum& frustum, Detail detail,
                             DrawCounter& counter) {
    for (auto& [key, zone] : _zones) {
        if (zone.throwsShadow && zone.IsSeen(frustum)) zone.Draw(things, detail, counter);
    }
}

}  // namespace render
