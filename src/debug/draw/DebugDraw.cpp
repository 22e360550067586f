/*
 * Breaks shapes down into lines and triangles for DebugShapes. Wire shapes work out their points
 * and pass them in pairs to DrawLine, which uses the override function if one is set and the
 * default otherwise. Faces and their outlines go straight to DebugShapes, and only once
 * CheckMaterial has found a shader. An override is set before the shape it is meant for; a Bracket
 * counts how deeply drawing calls are nested, so the override lasts for all lines of that shape
 * and is dropped when the outermost call ends.
 */
#include "debug/draw/DebugDraw.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>
#include <utility>

#include "platform/base/Log.h"
#include "platform/object/SceneObject.h"
#include "platform/world/DebugShapes.h"

namespace {
using PointFunction = DebugDraw::PointFunction;

constexpr float FULL_CIRCLE = 2 * std::numbers::pi_v<float>;
/// A spacing of 0 would otherwise draw for ever.
constexpr int MAX_PIECES = 4096;
// Shared by both arcs of a sector, so their vertex counts together must not exceed it.
constexpr int _vertexBufferSize = 64;

Vec3 Transformed(Vec3 point, const PointFunction& transform) { return transform ? transform(point) : point; }

/// A centre and three axes, each as long as one unit of the shape.
struct ShapeFrame {
    // Without an object the centre is taken as a world position and the axes stay those of the
    // world.
    ShapeFrame(Vec3 localCentre, const SceneObject* tm) : centre(tm ? tm->ToWorld(localCentre) : localCentre) {
        if (tm) axes = Mat3(tm->Right() * tm->Scale().x, tm->Up() * tm->Scale().y, tm->Forward() * tm->Scale().z);
    }
    /// The bits 2, 1 and 0 of the index choose right, top and front.
    Vec3 Corner(int index, Vec3 extents) const {
        // Extents are half sizes, since each sign moves the corner a full extent from the centre.
        // Index 6 is 110 in bits: right, top and back, so extents (1, 2, 3) give the offset (1, 2,
        // -3) along the axes.
        const Vec3 signs(index & 4 ? 1 : -1, index & 2 ? 1 : -1, index & 1 ? 1 : -1);
        return centre + axes * (signs * extents);
    }

    Vec3 centre;
    Mat3 axes{1};
};
constexpr int BOX_CORNERS = 8;

/// Calls the function with the angles at both ends of each piece of a circle.
template <class F>
void ForEachPiece(float radius, float arcLength, F&& draw) {
    // Rounding up keeps a piece from exceeding arcLength: radius 1 and arcLength 0.5 give 12.57,
    // so 13 pieces. The clamp comes last, so a tiny arcLength ends at MAX_PIECES.
    const int count = std::clamp(SaturatingCast<int>(std::ceil(radius * FULL_CIRCLE / arcLength)), 4, MAX_PIECES);
    const float step = FULL_CIRCLE / static_cast<float>(count);
    float angle = 0;
    for (int i = 0; i < count; ++i, angle += step) draw(angle, angle + step);
}
// Angle 0 lies on +X and grows towards +Y.
Vec3 OnCircleXY(float angle, float radius) { return Vec3(std::cos(angle), std::sin(angle), 0) * radius; }
// Angle 0 lies on +Z and grows towards +X, unlike in the XY version.
Vec3 OnCircleXZ(float angle, float radius) { return Vec3(std::sin(angle), 0, std::cos(angle)) * radius; }

void DrawPolyline(std::span<const Vec3> points, Colour colour) {
    for (std::size_t i = 1; i < points.size(); ++i) DebugShapes::Line(points[i - 1], points[i], colour);
}

// Overwrites the caller's corners with the transformed ones, so it must be given an array that is
// free to change. The face is a fan round the first corner, which fits convex outlines: a quad
// becomes the triangles 0, 1, 2 and 0, 2, 3.
void DrawPolygon(std::span<Vec3> corners, Colour faceColour, Colour edgeColour, const PointFunction& transform) {
    if (!DebugDraw::CheckMaterial()) return;
    for (Vec3& corner : corners) corner = Transformed(corner, transform);
    for (std::size_t i = 2; faceColour.a > 0 && i < corners.size(); ++i)
        DebugShapes::Triangle(corners[0], corners[i - 1], corners[i], faceColour);
    if (edgeColour.a <= 0) return;
    DrawPolyline(corners, edgeColour);
    // The polyline is open; this line closes it.
    DebugShapes::Line(corners.back(), corners.front(), edgeColour);
}

/// How many vertices the two arcs of a sector get: what their lengths ask for, or fewer in the same ratio.
struct SectorVertices {
    SectorVertices(float innerSegments, float outerSegments) {
        const auto vertices = [](float segments) {
            // A run of n pieces needs n + 1 vertices, so even an arc of no length keeps one.
            return std::clamp(SaturatingCast<int>(std::ceil(segments)), 0, MAX_PIECES) + 1;
        };
        inner = vertices(innerSegments);
        outer = vertices(outerSegments);
        ratio = static_cast<float>(inner) / static_cast<float>(outer);
        if (inner + outer <= _vertexBufferSize) return;
        // Solves outer + ratio * outer = buffer size, rounding down to stay within it. With 50
        // inner and 100 outer vertices the ratio is 0.5, so outer becomes 42 and inner 21, 63 in
        // all.
        outer = std::max(static_cast<int>(_vertexBufferSize / (ratio + 1)), 1);
        inner = std::max(static_cast<int>(ratio * static_cast<float>(outer)), 1);
        if (inner + outer <= _vertexBufferSize) return;
        Log::Warning("[DebugDraw.DrawCircleSectorImmediate] Vertex buffer still too small after attempted fix");
        // Reached when the minimum of one outer vertex leaves the inner arc too long. With 1 outer
        // vertex, inner is cut to 63.
        inner = _vertexBufferSize - outer;
    }

    int inner, outer;
    float ratio;
};

// Walks the outer arc and joins each of its pieces to the inner vertex opposite. With 3 inner and
// 5 outer vertices the ratio is 0.6, and the outer indices 0 to 3 meet the inner indices 0, 1, 2
// and 2.
void FillSector(std::span<const Vec3> inner, std::span<const Vec3> outer, float ratio, Colour colour) {
    std::size_t lastInner = 0;
    for (std::size_t i = 0; i + 1 < outer.size(); ++i) {
        const float opposite = ratio * static_cast<float>(i);
        auto nextInner = static_cast<std::size_t>(std::ceil(opposite));
        // Rounding up can pass the last inner vertex, so round down instead. For a slice of pie
        // with 1 inner and 9 outer vertices, index 3 gives 0.33: up is 1, which does not exist,
        // down is 0, the tip.
        if (nextInner >= inner.size()) nextInner = static_cast<std::size_t>(opposite);
        if (nextInner >= inner.size()) {
            Log::Warning(
                fmt::format("[DebugDraw.DrawCircleSectorImmediate] Inner vertex overflow for outer vertex {}", i));
            return;
        }
        // When the inner vertex moves on, this triangle fills the gap between the old and the new
        // one; the next triangle covers the outer piece.
        if (nextInner != lastInner) DebugShapes::Triangle(outer[i], inner[lastInner], inner[nextInner], colour);
        DebugShapes::Triangle(outer[i], inner[nextInner], outer[i + 1], colour);
        lastInner = nextInner;
    }
}
}  // namespace

/// Lives as long as a drawing call. The outermost one takes the override with it.
class DebugDraw::Bracket {
public:
    Bracket() { _OnBegin(); }
    ~Bracket() { _OnEnd(); }
    // A copy would lower the count a second time for a single rise.
    Bracket(const Bracket&) = delete;
    Bracket& operator=(const Bracket&) = delete;
};

void DebugDraw::_OnEnd() {
    // DrawBox holds the count at 1 while each DrawLine inside it goes to 2 and back, so the
    // override survives until the box itself is done.
    if (--*_drawLineOverrideLock > 0) return;
    _drawLineOverrideLock = 0;
    _overrideDrawLineFunc = EDrawLineFunc::Null;
}

void DebugDraw::_setOverrideDrawLineFunc(EDrawLineFunc func) {
    // The first override wins until it is dropped; Null is let through at any time and clears it.
    if (func != EDrawLineFunc::Null && *_overrideDrawLineFunc != EDrawLineFunc::Null) {
        Log::Warning("Override draw-line function already set");
        return;
    }
    _overrideDrawLineFunc = func;
}

DebugDraw::DDrawLineFunc DebugDraw::_drawLineFunc() {
    const bool isOverridden = *_overrideDrawLineFunc != EDrawLineFunc::Null;
    // The enum value is the index into the table, so the two must keep the same order. Null falls
    // back to the default and never reaches the empty first entry.
    return _drawLineFuncs.at(static_cast<std::size_t>(isOverridden ? *_overrideDrawLineFunc : _defaultDrawLineFunc));
}

void DebugDraw::DrawLine_Debug(Vec3 a, Vec3 b, Colour c) { DebugShapes::Line(a, b, c); }
void DebugDraw::DrawLine_Gizmos(Vec3 a, Vec3 b, Colour c) { DebugShapes::GizmoLine(a, b, c); }

// ---- lines

void DebugDraw::DrawLine(Vec3 start, Vec3 end, Colour colour) {
    const Bracket bracket;
    _drawLineFunc()(start, end, colour);
}

void DebugDraw::DrawTransform(Vec3 position, Quat rotation, Vec3 scale) {
    const Bracket bracket;
    const Vec3 right = rotation * RIGHT, up = rotation * UP;
    DrawLine(position, position + right * scale.x, {1, 0, 0});
    DrawLine(position, position + up * scale.y, {0, 1, 0});
    DrawLine(position, position + glm::cross(right, up) * scale.z, {0, 0, 1});
}

void DebugDraw::DrawPlane(Vec3 pos, Vec3 normal, float size, Colour colour, std::optional<Vec3> fwdHint, float res) {
    const Bracket bracket;
    const Vec3 right = Normalised(glm::cross(normal, fwdHint.value_or(FORWARD)));
    const Vec3 forward = Normalised(glm::cross(right, normal));
    // A normal parallel to the hint leaves no direction for right, so nothing is drawn; such a
    // normal needs another fwdHint. The negated test also turns away a res that is not a number.
    if (right == Vec3(0) || forward == Vec3(0) || !(res > 0)) return;
    // Starting a whole number of steps below pos puts a grid line through pos itself. Size 4 and
    // res 1 give low -2 and high 2, so five lines each way.
    const float low = -std::trunc(size * 0.5f / res) * res, high = low + size;
    for (const auto& [across, along] : {std::pair(right, forward), std::pair(forward, right)}) {
        float offset = low;
        for (int i = 0; offset <= high && i < MAX_PIECES; ++i, offset += res)
            DrawLine(pos + across * offset + along * low, pos + across * offset + along * high, colour);
    }
}

void DebugDraw::DrawPlane(Vec3 pos, Vec3 normal, float distance, float size, Colour colour, std::optional<Vec3> fwdHint,
                          float res) {
    // Moves pos along the normal, which must have length 1, onto the plane. For pos (0, 5, 0),
    // normal (0, 1, 0) and distance 2 it moves down by 3, to height 2.
    DrawPlane(pos - normal * (glm::dot(pos, normal) - distance), normal, size, colour, fwdHint, res);
}

void DebugDraw::DrawPlane4(Vec3 pos, Vec4 plane, float size, Colour colour, std::optional<Vec3> fwdHint, float res) {
    // The plane is held as dot(normal, p) + w = 0, so its distance from the origin along the
    // normal is -w.
    DrawPlane(pos, Vec3(plane), -plane.w, size, colour, fwdHint, res);
}

void DebugDraw::DrawBox(Vec3 centre, Vec3 extents, Colour colour, const SceneObject* tm) {
    const Bracket bracket;
    const ShapeFrame frame(centre, tm);
    // An edge joins two corners that differ in one bit.
    for (const int bit : {1, 2, 4}) {
        for (int corner = 0; corner < BOX_CORNERS; ++corner) {
            // Starting only from corners whose bit is clear draws each edge once: four for each
            // bit, twelve in all.
            if (!(corner & bit)) DrawLine(frame.Corner(corner, extents), frame.Corner(corner | bit, extents), colour);
        }
    }
}

void DebugDraw::DrawStar(Vec3 pos, float innerRadius, float outerRadius, Colour colour, const SceneObject* tm) {
    const Bracket bracket;
    const ShapeFrame frame(pos, tm);
    // Each face of the inner cube carries a tip.
    for (int axis = 0; axis < 3; ++axis) {
        // Axis 0, 1, 2 gives bit 4, 2, 1, matching the order in Corner. A side of 0 means the
        // negative end of the axis.
        const int bit = 4 >> axis;
        for (const int side : {0, bit}) {
            const Vec3 tip = frame.centre + frame.axes[axis] * (side ? outerRadius : -outerRadius);
            for (int corner = 0; corner < BOX_CORNERS; ++corner) {
                if ((corner & bit) == side) DrawLine(frame.Corner(corner, Vec3(innerRadius)), tip, colour);
            }
        }
    }
}

void DebugDraw::DrawRectangleXZ(Vec3 centre, float width, float height, Colour colour,
                                const PointFunction& transformPointFn) {
    const Bracket bracket;
    const auto corner = [&](float x, float z) {
        return Transformed(centre + Vec3(x * width, 0, z * height) / 2.0f, transformPointFn);
    };
    const std::array corners{corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1)};
    // The remainder wraps the last corner back to the first; the corners must stay in order round
    // the rectangle.
    for (std::size_t i = 0; i < corners.size(); ++i) DrawLine(corners[i], corners[(i + 1) % corners.size()], colour);
}

void DebugDraw::DrawCylinder(Vec3 centre, float radius, float height, float arcLength, Colour colour,
                             const PointFunction& transformPointFn) {
    const Bracket bracket;
    const float top = height / 2, bottom = -top;
    const auto point = [&](float angle, float y) {
        return Transformed(centre + OnCircleXZ(angle, radius) + UP * y, transformPointFn);
    };
    ForEachPiece(radius, arcLength, [&](float from, float to) {
        DrawLine(point(from, bottom), point(to, bottom), colour);
        DrawLine(point(from, top), point(to, top), colour);
        // One upright for each piece is enough, as the end of a piece is the start of the next.
        DrawLine(point(from, bottom), point(from, top), colour);
    });
}

void DebugDraw::DrawCircle(Vec3 centre, float radius, float arcLength, Colour colour,
                           const PointFunction& transformPointFn) {
    const Bracket bracket;
    // The transform gets the finished point, centre included, not an offset from the centre.
    const auto point = [&](float angle) { return Transformed(centre + OnCircleXY(angle, radius), transformPointFn); };
    ForEachPiece(radius, arcLength, [&](float from, float to) { DrawLine(point(from), point(to), colour); });
}

void DebugDraw::DrawCircleXZ(Vec3 centre, float radius, float arcLength, Colour colour,
                             const PointFunction& transformPointFn) {
    const Bracket bracket;
    const auto point = [&](float angle) { return Transformed(centre + OnCircleXZ(angle, radius), transformPointFn); };
    ForEachPiece(radius, arcLength, [&](float from, float to) { DrawLine(point(from), point(to), colour); });
}

// ---- faces

bool DebugDraw::CheckMaterial() { return DebugShapes::FindShader(); }

void DebugDraw::DrawTriImmediate(Vec3 v0, Vec3 v1, Vec3 v2, Colour faceColour, Colour edgeColour,
                                 const PointFunction& transformPointFn) {
    const Bracket bracket;
    std::array corners{v0, v1, v2};
    DrawPolygon(corners, faceColour, edgeColour, transformPointFn);
}

void DebugDraw::DrawQuadImmediate(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3, Colour faceColour, Colour edgeColour,
                                  const PointFunction& transformPointFn) {
    const Bracket bracket;
    std::array corners{v0, v1, v2, v3};
    DrawPolygon(corners, faceColour, edgeColour, transformPointFn);
}

void DebugDraw::DrawCircleSectorImmediate(Vec3 position, Quat rotation, float innerRadius, float outerRadius,
                                          float startAngle, float endAngle, float maxEdgeLength, Colour fillColour,
                                          Colour edgeColour, const PointFunction& transformPointFn) {
    const Bracket bracket;
    if (!CheckMaterial()) return;
    const float sweep = endAngle - startAngle;
    // Arc length divided by the longest edge allowed. A sweep of 2 at radius 3 with edges of 0.5
    // asks for 12 pieces, so 13 vertices. The sweep may be negative, hence the absolute value.
    const SectorVertices count(std::abs(sweep) * innerRadius / maxEdgeLength,
                               std::abs(sweep) * outerRadius / maxEdgeLength);
    std::array<Vec3, _vertexBufferSize> _vertexBuffer;
    const auto arc = [&](int first, int vertices, float radius) {
        const std::span<Vec3> points(_vertexBuffer.begin() + first, static_cast<std::size_t>(vertices));
        float angle = startAngle;
        for (Vec3& point : points) {
            point = Transformed(rotation * OnCircleXY(angle, radius) + position, transformPointFn);
            // One step fewer than vertices, so the last one lands on endAngle; the maximum avoids
            // dividing by 0 for a single vertex.
            angle += sweep / static_cast<float>(std::max(vertices - 1, 1));
        }
        return points;
    };
    // Both spans point into the local buffer, outer right behind inner.
    const std::span<Vec3> inner = arc(0, count.inner, innerRadius), outer = arc(count.inner, count.outer, outerRadius);

    if (fillColour.a > 0) FillSector(inner, outer, count.ratio, fillColour);
    if (edgeColour.a <= 0) return;
    DrawPolyline(inner, edgeColour);
    DrawPolyline(outer, edgeColour);
    // The straight sides. With an inner radius of 0 both start at the same point, the tip of the
    // slice.
    DebugShapes::Line(inner.front(), outer.front(), edgeColour);
    DebugShapes::Line(inner.back(), outer.back(), edgeColour);
}
