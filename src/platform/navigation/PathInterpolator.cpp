/*
 * Moves a point along a line of corners and tells how much of the way is left. Set measures the
 * path once; the two moves then shift the point and its segment together, and the queries read
 * both. While there is a path, the corner after the current segment exists, which the code relies
 * on when it reads one ahead.
 */
#include "platform/navigation/PathInterpolator.h"

void PathInterpolator::Set(std::vector<Vec3> corners) {
    if (corners.size() < 2) corners.clear();
    _corners = std::move(corners);
    _segment = 0;
    _toEnd.assign(_corners.size(), 0);
    if (_corners.empty()) return;
    _point = _corners[0];
    // Sums from the end backwards: corners at 0, 3 and 7 on a line give 7, 4 and 0.
    for (std::size_t i = _corners.size() - 1; i-- > 0;)
        _toEnd[i] = _toEnd[i + 1] + glm::distance(_corners[i], _corners[i + 1]);
}

float PathInterpolator::RemainingDistance() const {
    return IsValid() ? glm::distance(_point, _corners[_segment + 1]) + _toEnd[_segment + 1] : 0;
}

void PathInterpolator::AppendRemaining(std::vector<Vec3>& list) const {
    if (!IsValid()) return;
    list.push_back(_point);
    list.insert(list.end(), _corners.begin() + static_cast<std::ptrdiff_t>(_segment) + 1, _corners.end());
}

Vec3 PathInterpolator::ClosestOn(std::size_t segment, Vec3 position) const {
    const Vec3 from = _corners[segment], along = _corners[segment + 1] - from;
    const float squaredLength = glm::dot(along, along);
    // A segment between equal corners has no length to divide by, so its start is the answer.
    return squaredLength > 0 ? Blend(from, _corners[segment + 1], glm::dot(position - from, along) / squaredLength)
                             : from;
}

void PathInterpolator::MoveToLocallyClosest(Vec3 position) {
    if (!IsValid()) return;
    Vec3 best = ClosestOn(_segment, position);
    // Equal distances lead on, across corners given twice.
    const auto tryTo = [&](std::size_t segment) {
        const Vec3 candidate = ClosestOn(segment, position);
        if (glm::distance(candidate, position) > glm::distance(best, position)) return false;
        best = candidate;
        _segment = segment;
        return true;
    };
    const std::size_t start = _segment;
    // Stops at the first segment that lies farther away, so a later stretch that happens to pass
    // nearby is not jumped to.
    while (_segment + 2 < _corners.size() && tryTo(_segment + 1)) {
    }
    if (_segment == start) {
        while (_segment > 0 && tryTo(_segment - 1)) {
        }
    }
    _point = best;
}

void PathInterpolator::MoveToCircle(Vec3 centre, float radius, const MovementPlane& plane) {
    if (!IsValid()) return;
    const Vec2 middle = plane.ToPlane(centre);
    while (true) {
        const Vec3 end = _corners[_segment + 1];
        const Vec2 from = plane.ToPlane(_point) - middle, along = plane.ToPlane(end - _point);
        // The rest of the segment meets the circle where a*t*t + 2*b*t + c = 0, with t from 0 at
        // the point to 1 at the end. Positive c means outside, negative b means approaching.
        const float a = glm::dot(along, along), b = glm::dot(from, along), c = glm::dot(from, from) - radius * radius;
        // Outside, it waits, unless the way ahead crosses the circle: somebody has overtaken the point.
        if (c > 0 && (b >= 0 || b * b < a * c || -b - std::sqrt(b * b - a * c) > a)) return;
        // The larger root is the way out. With radius 2 round 0, a point at 1 and an end at 5, a =
        // 16, b = 4 and c = -3 give 0.25, which is position 2.
        const float exit = a > 0 ? (-b + std::sqrt(std::max(0.0f, b * b - a * c))) / a : 1;
        if (exit < 1) {
            _point = Blend(_point, end, exit);
            return;
        }
        _point = end;
        if (_segment + 2 == _corners.size()) return;
        ++_segment;
    }
}
