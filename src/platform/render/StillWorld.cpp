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

/// Merged things have no matrix and no tint of their own.
void SetPlainInstance() {
    glVertexAttrib4f(3, 1, 0, 0, 0);
    glVertexAttrib4f(4, 0, 1, 0, 0);
    glVertexAttrib4f(5, 0, 0, 1, 0);
    glVertexAttrib4f(6, 1, 1, 1, 1);
    glVertexAttrib4f(7, 0, 0, 0, 0);
    glVertexAttrib4f(8, 1, 1, 1, 1);
    glVertexAttrib4f(9, 1, 1, 1, 1);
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

bool StillWorld::Merge(const std::vector<WorldThing>& things) {
    bool hasChanged = false;
    for (auto& [key, zone] : _zones) {
        if (!zone.hasChanged) continue;
        zone.hasChanged = false;
        hasChanged = true;
        if (!zone.vertexArrays[0]) glGenVertexArrays(MESHES, zone.vertexArrays);
        for (std::size_t i = MESHES; i-- > 0;) {
            Mesh merged;
            for (const std::uint32_t index : zone.things) Append(things[index], static_cast<Detail>(i), merged);
            merged.Measure();
            zone.bounds = merged.bounds;
            zone.meshes[i].Fill(merged);
            glBindVertexArray(zone.vertexArrays[i]);
            zone.meshes[i].Describe();
            glBindVertexArray(0);
        }
    }
    return hasChanged;
}

void StillWorld::Zone::Draw(Detail detail, Drawn& drawn) const {
    const auto which = static_cast<std::size_t>(detail);
    const GLsizei count = meshes[which].IndexCount();
    glBindVertexArray(vertexArrays[which]);
    glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT, nullptr);
    ++drawn.calls;
    drawn.triangles += static_cast<std::size_t>(count / 3);
}

StillWorld::Drawn StillWorld::Draw(const Frustum& frustum, const Mat4& view, const DetailChoice& choice) {
    _seen.clear();
    for (const auto& [key, zone] : _zones) {
        if (zone.IsSeen(frustum)) _seen.emplace_back((view * Vec4(zone.bounds.Centre(), 1)).z, &zone);
    }
    // The nearest first, the ground last: what is hidden costs little then.
    std::ranges::sort(_seen, {}, [](const auto& one) { return std::pair(one.second->isWide, one.first); });
    SetPlainInstance();
    glFrontFace(GL_CW);
    Drawn drawn;
    for (const auto& [distance, zone] : _seen) zone->Draw(choice.At(distance - zone->bounds.Radius()), drawn);
    return drawn;
}

StillWorld::Drawn StillWorld::DrawShadows(const Frustum& frustum) {
    SetPlainInstance();
    glFrontFace(GL_CW);
    Drawn drawn;
    for (const auto& [key, zone] : _zones) {
        if (zone.throwsShadow && zone.IsSeen(frustum)) zone.Draw(Detail::FARTHEST, drawn);
    }
    return drawn;
}

}  // namespace render
