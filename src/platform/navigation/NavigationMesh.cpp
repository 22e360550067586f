#include "platform/navigation/NavigationMesh.h"

#include <DetourCommon.h>
#include <DetourNavMesh.h>
#include <DetourNavMeshBuilder.h>
#include <DetourNavMeshQuery.h>
#include <Recast.h>

#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "platform/base/Log.h"

namespace {
constexpr int TILE_CELLS = 64;
constexpr int MAX_TILES = 1024;
constexpr int MAX_POLYGONS_PER_TILE = 4096;
constexpr int MAX_NODES = 4096;
constexpr int CORNERS_PER_POLYGON = 6;

using Tile = std::pair<int, int>;

template <class T, void (*FREE)(T*)>
struct Freer {
    void operator()(T* value) const { FREE(value); }
};
template <class T, void (*FREE)(T*)>
using Owned = std::unique_ptr<T, Freer<T, FREE>>;

/// Finds the nearest of the polygons it is shown, on one island or on all.
class NearestPolygon final : public dtPolyQuery {
public:
    NearestPolygon(const dtNavMeshQuery& query, Vec3 position) : _query(query), _position(position) {}

    void process(const dtMeshTile*, dtPoly**, dtPolyRef* polygons, int count) override {
        for (int i = 0; i < count; ++i) {
            if (!accepts || (*accepts)(polygons[i])) Look(polygons[i]);
        }
    }

    const std::function<bool(dtPolyRef)>* accepts = nullptr;
    dtPolyRef polygon = 0;
    Vec3 point{0};
    float squaredDistance = std::numeric_limits<float>::max();

private:
    void Look(dtPolyRef candidate) {
        Vec3 closest;
        if (dtStatusFailed(_query.closestPointOnPolyBoundary(candidate, &_position.x, &closest.x))) return;
        float height = 0;
        if (dtStatusSucceed(_query.getPolyHeight(candidate, &closest.x, &height))) closest.y = height;
        const Vec3 d = closest - _position;
        const float squared = d.x * d.x + d.z * d.z;
        // Of floors above each other, the one at the feet.
        const bool isNearer = squared < squaredDistance - 1e-6f ||
                              (squared < squaredDistance + 1e-6f && std::abs(d.y) < std::abs(point.y - _position.y));
        if (polygon && !isNearer) return;
        polygon = candidate;
        point = closest;
        squaredDistance = squared;
    }

    const dtNavMeshQuery& _query;
    Vec3 _position;
};
}  // namespace

struct NavigationMesh::Data {
    Settings settings;
    MovementPlane plane;
    float cellHeight = 0.05f;
    Owned<dtNavMesh, dtFreeNavMesh> mesh;
    Owned<dtNavMeshQuery, dtFreeNavMeshQuery> query;
    int polygonCount = 0;
    float reach = 1;  // from the origin to the farthest corner of the mesh, along an axis

    /// For a set of tags: which polygons hang together, by tile and number in the tile.
    using Islands = std::vector<std::vector<int>>;
    std::map<unsigned, Islands> islands;

    explicit Data(const Settings& s) : settings(s), plane(s.turn) { Clear(); }

    float TileSize() const { return settings.cellSize * TILE_CELLS; }
    Vec3 ToMesh(Vec3 p) const { return glm::conjugate(settings.turn) * p; }
    Vec3 ToWorld(Vec3 p) const { return settings.turn * p; }

    void Clear() {
        mesh.reset(dtAllocNavMesh());
        dtNavMeshParams parameters{};
        parameters.tileWidth = parameters.tileHeight = TileSize();
        parameters.maxTiles = MAX_TILES;
        parameters.maxPolys = MAX_POLYGONS_PER_TILE;
        mesh->init(&parameters);
        query.reset(dtAllocNavMeshQuery());
        query->init(mesh.get(), MAX_NODES);
        islands.clear();
        polygonCount = 0;
    }

    Tile TileAt(float x, float z) const {
        return {static_cast<int>(std::floor(x / TileSize())), static_cast<int>(std::floor(z / TileSize()))};
    }

    std::vector<NavigationShape> Localised(std::span<const NavigationShape> shapes) const {
        std::vector<NavigationShape> local(shapes.begin(), shapes.end());
        std::erase_if(local, [](const NavigationShape& s) { return s.outline.size() < 3; });
        for (NavigationShape& shape : local) {
            shape.tag = std::clamp(shape.tag, 0, NavigationShape::MAX_TAGS - 1);
            if (plane.Normal() == UP) continue;
            const float height = shape.top - shape.bottom;
            for (Vec3& p : shape.outline) p = ToMesh(p);
            shape.bottom = std::ranges::min(shape.outline, {}, &Vec3::y).y;
            shape.top = shape.bottom + height;
        }
        return local;
    }

    void Build(const Tile& tile, std::span<const NavigationShape> shapes) {
        mesh->removeTile(mesh->getTileRefAt(tile.first, tile.second, 0), nullptr, nullptr);

        rcContext context(false);
        const float cell = settings.cellSize;
        const int radius = static_cast<int>(std::ceil(settings.personRadius / cell - 0.01f));
        const int border = radius + 3;
        const float margin = static_cast<float>(border) * cell;
        Vec3 low(static_cast<float>(tile.first) * TileSize() - margin, 0,
                 static_cast<float>(tile.second) * TileSize() - margin);
        Vec3 high = low + Vec3(TileSize() + 2 * margin, 0, TileSize() + 2 * margin);

        std::vector<const NavigationShape*> here;
        float floorLow = std::numeric_limits<float>::max(), floorHigh = -floorLow;
        for (const NavigationShape& shape : shapes) {
            Vec3 from = shape.outline[0], to = from;
            for (const Vec3& p : shape.outline) from = glm::min(from, p), to = glm::max(to, p);
            if (to.x < low.x || from.x > high.x || to.z < low.z || from.z > high.z) continue;
            here.push_back(&shape);
            if (shape.kind == NavigationShape::Kind::FLOOR) {
                floorLow = std::min(floorLow, from.y);
                floorHigh = std::max(floorHigh, to.y);
            }
        }
        if (floorLow > floorHigh) return;
        low.y = std::floor(floorLow / cellHeight - 1) * cellHeight;
        high.y = floorHigh + settings.personHeight + 1;

        const int size = TILE_CELLS + 2 * border;
        const Owned<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
        if (!rcCreateHeightfield(&context, *field, size, size, &low.x, &high.x, cell, cellHeight)) return;
        const int step = static_cast<int>(settings.stepHeight / cellHeight);
        for (const NavigationShape* shape : here) {
            if (shape->kind != NavigationShape::Kind::FLOOR) continue;
            const auto area = static_cast<unsigned char>(shape->tag + 1);
            for (std::size_t i = 2; i < shape->outline.size(); ++i) {
                rcRasterizeTriangle(&context, &shape->outline[0].x, &shape->outline[i - 1].x, &shape->outline[i].x,
                                    area, *field, step);
            }
        }

        const int height = static_cast<int>(std::ceil(settings.personHeight / cellHeight));
        rcFilterWalkableLowHeightSpans(&context, height, *field);
        const Owned<rcCompactHeightfield, rcFreeCompactHeightfield> compact(rcAllocCompactHeightfield());
        if (!rcBuildCompactHeightfield(&context, height, step, *field, *compact)) return;
        const auto mark = [&](const NavigationShape& shape, float bottom, float top, unsigned char area) {
            rcMarkConvexPolyArea(&context, &shape.outline[0].x, static_cast<int>(shape.outline.size()), bottom, top,
                                 area, *compact);
        };
        for (const NavigationShape* shape : here) {
            // In the way is also what hangs lower than a head.
            if (shape->kind == NavigationShape::Kind::BLOCK)
                mark(*shape, shape->bottom - settings.personHeight + cellHeight, shape->top + cellHeight, RC_NULL_AREA);
        }
        if (radius > 0 && !rcErodeWalkableArea(&context, radius, *compact)) return;
        for (const NavigationShape* shape : here) {
            if (shape->kind == NavigationShape::Kind::TAGGED)
                mark(*shape, shape->bottom - 2 * cellHeight, shape->top + 2 * cellHeight,
                     static_cast<unsigned char>(shape->tag + 1));
        }
        if (!rcBuildDistanceField(&context, *compact) || !rcBuildRegions(&context, *compact, border, 0, 400)) return;

        const Owned<rcContourSet, rcFreeContourSet> contours(rcAllocContourSet());
        const Owned<rcPolyMesh, rcFreePolyMesh> polygons(rcAllocPolyMesh());
        if (!rcBuildContours(&context, *compact, 1.0f, 0, *contours) || contours->nconts == 0 ||
            !rcBuildPolyMesh(&context, *contours, CORNERS_PER_POLYGON, *polygons) || polygons->npolys == 0)
            return;
        for (int i = 0; i < polygons->npolys; ++i)
            polygons->flags[i] = static_cast<unsigned short>(1 << (polygons->areas[i] - 1));

        dtNavMeshCreateParams parameters{};
        parameters.verts = polygons->verts;
        parameters.vertCount = polygons->nverts;
        parameters.polys = polygons->polys;
        parameters.polyAreas = polygons->areas;
        parameters.polyFlags = polygons->flags;
        parameters.polyCount = polygons->npolys;
        parameters.nvp = polygons->nvp;
        parameters.tileX = tile.first;
        parameters.tileY = tile.second;
        parameters.walkableHeight = settings.personHeight;
        parameters.walkableRadius = settings.personRadius;
        parameters.walkableClimb = settings.stepHeight;
        rcVcopy(parameters.bmin, polygons->bmin);
        rcVcopy(parameters.bmax, polygons->bmax);
        // The cells stand on the floor and their tops are one cell above it.
        parameters.bmin[1] -= cellHeight;
        parameters.cs = cell;
        parameters.ch = cellHeight;
        parameters.buildBvTree = true;
        unsigned char* bytes = nullptr;
        int byteCount = 0;
        if (!dtCreateNavMeshData(&parameters, &bytes, &byteCount)) return;
        if (dtStatusFailed(mesh->addTile(bytes, byteCount, DT_TILE_FREE_DATA, 0, nullptr))) {
            dtFree(bytes);
            Log::Error("The walkable ground is too large: a part of it is left out.");
        }
    }

    template <class F>
    void EachTile(F&& visit) const {
        const dtNavMesh& tiles = *mesh;
        for (int i = 0; i < tiles.getMaxTiles(); ++i) {
            const dtMeshTile* tile = tiles.getTile(i);
            if (tile->header) visit(i, *tile);
        }
    }

    void Finish() {
        // Patches left out before count again, as their neighbours may be new.
        EachTile([&](int, const dtMeshTile& tile) {
            for (int i = 0; i < tile.header->polyCount; ++i)
                tile.polys[i].flags = static_cast<unsigned short>(1 << (tile.polys[i].getArea() - 1));
        });
        islands.clear();
        const Islands& all = IslandsFor(NavigationShape::ALL_TAGS);
        std::map<int, float> sizes;
        EachTile([&](int number, const dtMeshTile& tile) {
            for (int i = 0; i < tile.header->polyCount; ++i) sizes[all[number][i]] += AreaOf(tile, tile.polys[i]);
        });
        const bool hasLarge = std::ranges::any_of(sizes, [&](auto& s) { return s.second >= settings.smallestPatch; });
        polygonCount = 0;
        reach = 1;
        EachTile([&](int number, const dtMeshTile& tile) {
            for (int i = 0; i < tile.header->polyCount; ++i) {
                if (hasLarge && sizes[all[number][i]] < settings.smallestPatch)
                    tile.polys[i].flags = 0;
                else
                    ++polygonCount;
            }
            for (const int axis : {0, 2}) {
                reach = std::max({reach, std::abs(tile.header->bmin[axis]), std::abs(tile.header->bmax[axis])});
            }
        });
        islands.clear();
    }

    static float AreaOf(const dtMeshTile& tile, const dtPoly& polygon) {
        float area = 0;
        const auto corner = [&](int i) { return &tile.verts[polygon.verts[i] * 3]; };
        for (int i = 2; i < polygon.vertCount; ++i)
            area += std::abs(dtTriArea2D(corner(0), corner(i - 1), corner(i))) / 2;
        return area;
    }

    template <class Labels>
    auto& LabelOf(Labels& labels, dtPolyRef polygon) const {
        unsigned salt = 0, tile = 0, number = 0;
        mesh->decodePolyId(polygon, salt, tile, number);
        return labels[tile][number];
    }

    const Islands& IslandsFor(unsigned tags) {
        const auto [found, isNew] = islands.try_emplace(tags);
        Islands& labels = found->second;
        if (!isNew) return labels;
        labels.resize(static_cast<std::size_t>(mesh->getMaxTiles()));
        const dtNavMesh& tiles = *mesh;
        EachTile([&](int number, const dtMeshTile& tile) {
            labels[number].assign(static_cast<std::size_t>(tile.header->polyCount), 0);
        });
        int last = 0;
        std::vector<dtPolyRef> open;
        EachTile([&](int number, const dtMeshTile& tile) {
            for (int i = 0; i < tile.header->polyCount; ++i) {
                if (labels[number][i] || !(tile.polys[i].flags & tags)) continue;
                labels[number][i] = ++last;
                open.push_back(tiles.getPolyRefBase(&tile) | static_cast<dtPolyRef>(i));
                while (!open.empty()) {
                    const dtMeshTile* at = nullptr;
                    const dtPoly* polygon = nullptr;
                    tiles.getTileAndPolyByRefUnsafe(open.back(), &at, &polygon);
                    open.pop_back();
                    for (unsigned link = polygon->firstLink; link != DT_NULL_LINK; link = at->links[link].next) {
                        const dtPolyRef next = at->links[link].ref;
                        if (!next) continue;
                        const dtMeshTile* nextTile = nullptr;
                        const dtPoly* nextPolygon = nullptr;
                        tiles.getTileAndPolyByRefUnsafe(next, &nextTile, &nextPolygon);
                        int& label = LabelOf(labels, next);
                        if (label || !(nextPolygon->flags & tags)) continue;
                        label = last;
                        open.push_back(next);
                    }
                }
            }
        });
        return labels;
    }

    static dtQueryFilter FilterFor(unsigned tags) {
        dtQueryFilter filter;
        filter.setIncludeFlags(static_cast<unsigned short>(tags & NavigationShape::ALL_TAGS));
        return filter;
    }

    NearestPolygon Nearest(Vec3 position, const dtQueryFilter& filter,
                           const std::function<bool(dtPolyRef)>* accepts = nullptr) const {
        const float farthest = 2 * (reach + std::max(std::abs(position.x), std::abs(position.z)));
        float extent = 0.5f;
        while (true) {
            NearestPolygon nearest(*query, position);
            nearest.accepts = accepts;
            const Vec3 extents(extent, 1e5f, extent);
            query->queryPolygons(&position.x, &extents.x, &filter, &nearest);
            const float distance = std::sqrt(nearest.squaredDistance);
            // A polygon may reach into the box only where it is farther away than one just outside.
            if (nearest.polygon && distance <= extent) return nearest;
            if (!nearest.polygon && extent > farthest) return nearest;
            extent = nearest.polygon ? distance * 1.001f + 0.001f : extent * 4;
        }
    }
};

NavigationMesh::NavigationMesh() : NavigationMesh(Settings{}) {}
NavigationMesh::NavigationMesh(const Settings& settings) : _data(std::make_unique<Data>(settings)) {}
NavigationMesh::~NavigationMesh() = default;
NavigationMesh::NavigationMesh(NavigationMesh&&) noexcept = default;
NavigationMesh& NavigationMesh::operator=(NavigationMesh&&) noexcept = default;

bool NavigationMesh::IsEmpty() const { return _data->polygonCount == 0; }

void NavigationMesh::Rescan(std::span<const NavigationShape> shapes) {
    _data->Clear();
    const std::vector<NavigationShape> local = _data->Localised(shapes);
    std::set<Tile> tiles;
    for (const NavigationShape& shape : local) {
        if (shape.kind != NavigationShape::Kind::FLOOR) continue;
        Vec3 low = shape.outline[0], high = low;
        for (const Vec3& p : shape.outline) low = glm::min(low, p), high = glm::max(high, p);
        const Tile from = _data->TileAt(low.x, low.z), to = _data->TileAt(high.x, high.z);
        for (int x = from.first; x <= to.first; ++x)
            for (int z = from.second; z <= to.second; ++z) tiles.emplace(x, z);
    }
    for (const Tile& tile : tiles) _data->Build(tile, local);
    _data->Finish();
}

void NavigationMesh::Update(const NavigationBox& box, std::span<const NavigationShape> shapes) {
    const std::vector<NavigationShape> local = _data->Localised(shapes);
    // Whatever changed in the box keeps people at a distance outside it, too.
    const float margin = _data->settings.personRadius + 3 * _data->settings.cellSize;
    Vec3 low(std::numeric_limits<float>::max()), high(-low);
    for (int i = 0; i < 8; ++i) {
        const Vec3 corner(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
        const Vec3 p = _data->ToMesh(box.centre + corner * box.extents);
        low = glm::min(low, p - margin), high = glm::max(high, p + margin);
    }
    const Tile from = _data->TileAt(low.x, low.z), to = _data->TileAt(high.x, high.z);
    for (int x = from.first; x <= to.first; ++x)
        for (int z = from.second; z <= to.second; ++z) _data->Build({x, z}, local);
    _data->Finish();
}

std::optional<Vec3> NavigationMesh::NearestPoint(Vec3 position, unsigned tags) const {
    if (IsEmpty()) return std::nullopt;
    const NearestPolygon nearest = _data->Nearest(_data->ToMesh(position), Data::FilterFor(tags));
    return nearest.polygon ? std::optional(_data->ToWorld(nearest.point)) : std::nullopt;
}

NavigationPath NavigationMesh::FindPath(Vec3 from, Vec3 to, unsigned tags) const {
    NavigationPath path;
    path.askedFrom = from;
    path.plane = _data->plane;
    if (IsEmpty()) {
        path.hasError = true;
        return path;
    }
    const dtQueryFilter filter = Data::FilterFor(tags);
    const NearestPolygon start = _data->Nearest(_data->ToMesh(from), filter);
    if (!start.polygon) {  // Nowhere to go for these tags: stay.
        path.corners = {from};
        return path;
    }
    const Data::Islands& islands = _data->IslandsFor(tags);
    const int island = _data->LabelOf(islands, start.polygon);
    const std::function<bool(dtPolyRef)> isReachable = [&](dtPolyRef p) {
        return _data->LabelOf(islands, p) == island;
    };
    const NearestPolygon end = _data->Nearest(_data->ToMesh(to), filter, &isReachable);

    dtNavMeshQuery& query = *_data->query;
    std::vector<dtPolyRef> polygons(static_cast<std::size_t>(_data->polygonCount) + 1);
    int count = 0;
    query.findPath(start.polygon, end.polygon, &start.point.x, &end.point.x, &filter, polygons.data(), &count,
                   static_cast<int>(polygons.size()));
    std::vector<Vec3> corners(static_cast<std::size_t>(count) + 2);
    int cornerCount = 0;
    if (count > 0) {
        query.findStraightPath(&start.point.x, &end.point.x, polygons.data(), count, &corners[0].x, nullptr, nullptr,
                               &cornerCount, static_cast<int>(corners.size()));
    }
    if (cornerCount == 0) corners = {start.point}, cornerCount = 1;
    corners.resize(static_cast<std::size_t>(cornerCount));
    for (Vec3& corner : corners) corner = _data->ToWorld(corner);
    path.corners = std::move(corners);
    return path;
}
