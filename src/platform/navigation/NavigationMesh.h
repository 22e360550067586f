#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/navigation/MovementPlane.h"
#include "platform/navigation/NavigationShape.h"

struct NavigationBox {
    Vec3 centre{0};
    Vec3 extents{0};  ///< Half the size.
};

/// The answer to a path request. Hold it as long as you walk it; changes of the mesh do not touch it.
struct NavigationPath {
    enum class Kind { POINT_TO_POINT, OTHER };

    Kind kind = Kind::POINT_TO_POINT;
    /// There was no mesh to walk on. Goals that cannot be reached are no error: the path ends as near as it gets.
    bool hasError = false;
    /// Where the path bends, ends included; at least one point when there is no error.
    std::vector<Vec3> corners;
    /// Where the path was asked from. The first corner is the nearest walkable point to it.
    Vec3 askedFrom{0};
    MovementPlane plane;
};

/// Where people can walk. Positions are world positions.
class NavigationMesh {
public:
    struct Settings {
        /// The distance that the middle of a person keeps from walls and obstacles.
        float personRadius = 0.35f;
        float personHeight = 1.5f;
        float stepHeight = 0.2f;
        float cellSize = 0.1f;
        /// Patches of floor smaller than this (in square metres) that nothing connects to the rest are no place to be.
        float smallestPatch = 1;
        /// The slant of the whole ground. Heights of shapes are then measured along its normal.
        Quat turn = NO_TURN;
    };

    NavigationMesh();
    explicit NavigationMesh(const Settings& settings);
    ~NavigationMesh();
    NavigationMesh(NavigationMesh&&) noexcept;
    NavigationMesh& operator=(NavigationMesh&&) noexcept;

    /// Builds everything anew. Later shapes win where tagged ones overlap.
    void Rescan(std::span<const NavigationShape> shapes);
    /// Builds anew what lies in the box, from all shapes that there are now.
    void Update(const NavigationBox& box, std::span<const NavigationShape> shapes);
    bool IsEmpty() const;

    /// The nearest point with one of the tags, measured along the ground. None when there is no such point at all.
    std::optional<Vec3> NearestPoint(Vec3 position, unsigned tags = NavigationShape::ALL_TAGS) const;
    NavigationPath FindPath(Vec3 from, Vec3 to, unsigned tags = NavigationShape::ALL_TAGS) const;

private:
    struct Data;
    std::unique_ptr<Data> _data;
};
