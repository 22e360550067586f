#pragma once

#include <vector>

#include "platform/navigation/MovementPlane.h"

/// Keeps a point on a path: the point that somebody who walks the path heads for.
class PathInterpolator {
public:
    /// At least two points, which may be equal. Fewer leave it without a path.
    void Set(std::vector<Vec3> corners);
    void Clear() { Set({}); }
    bool IsValid() const { return !_corners.empty(); }

    Vec3 Point() const { return _point; }
    /// From the point to the end, along the path.
    float RemainingDistance() const;
    /// The point and the corners after it.
    void AppendRemaining(std::vector<Vec3>& list) const;

    /// Moves along the path, either way, as long as that brings the point closer to the position.
    void MoveToLocallyClosest(Vec3 position);
    /// Moves forward to where the path first leaves the circle; to its end when it does not. A point that is outside
    /// already stays, unless the position has overtaken it.
    void MoveToCircle(Vec3 centre, float radius, const MovementPlane& plane);

private:
    Vec3 ClosestOn(std::size_t segment, Vec3 position) const;

    std::vector<Vec3> _corners;
    std::vector<float> _toEnd;  // from each corner
    std::size_t _segment = 0;
    Vec3 _point{0};
};
