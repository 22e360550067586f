#pragma once

#include <array>
#include <functional>
#include <optional>

#include "platform/base/Colour.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"

class SceneObject;

enum class EDrawLineFunc { Null, Debug, Gizmos };

/// Wire shapes and flat faces over the world, for one frame: call again in every frame. Angles are in radians.
class DebugDraw {
public:
    using DDrawLineFunc = void (*)(Vec3 a, Vec3 b, Colour c);
    /// Moves every point of a shape before it is drawn.
    using PointFunction = std::function<Vec3(Vec3)>;

    static constexpr float DefaultPlaneRes = 1;

    /// How the lines of the next shape, and only of that one, are drawn.
    static void DrawLineFunc(EDrawLineFunc func) { _setOverrideDrawLineFunc(func); }
    static void _setOverrideDrawLineFunc(EDrawLineFunc func);
    static void DrawLine_Debug(Vec3 a, Vec3 b, Colour c);
    static void DrawLine_Gizmos(Vec3 a, Vec3 b, Colour c);

    // ---- lines

    static void DrawLine(Vec3 start, Vec3 end, Colour colour);
    /// The three axes, in red, green and blue.
    static void DrawTransform(Vec3 position, Quat rotation, Vec3 scale);
    /// A square grid with a line every res metres.
    static void DrawPlane(Vec3 pos, Vec3 normal, float size, Colour colour, std::optional<Vec3> fwdHint = {},
                          float res = DefaultPlaneRes);
    /// Round the point that is nearest to pos on the plane that lies so far from the origin.
    static void DrawPlane(Vec3 pos, Vec3 normal, float distance, float size, Colour colour,
                          std::optional<Vec3> fwdHint = {}, float res = DefaultPlaneRes);
    static void DrawPlane4(Vec3 pos, Vec4 plane, float size, Colour colour, std::optional<Vec3> fwdHint = {},
                           float res = DefaultPlaneRes);
    /// In the space of the object tm, where one is given.
    static void DrawBox(Vec3 centre, Vec3 extents, Colour colour, const SceneObject* tm = nullptr);
    static void DrawStar(Vec3 pos, float innerRadius, float outerRadius, Colour colour,
                         const SceneObject* tm = nullptr);
    static void DrawRectangleXZ(Vec3 centre, float width, float height, Colour colour,
                                const PointFunction& transformPointFn = {});
    /// Round shapes are made of pieces no longer than arcLength, and of four at least.
    static void DrawCylinder(Vec3 centre, float radius, float height, float arcLength, Colour colour,
                             const PointFunction& transformPointFn = {});
    static void DrawCircle(Vec3 centre, float radius, float arcLength, Colour colour,
                           const PointFunction& transformPointFn = {});
    static void DrawCircleXZ(Vec3 centre, float radius, float arcLength, Colour colour,
                             const PointFunction& transformPointFn = {});

    // ---- faces with an outline; a colour without alpha leaves its part out

    static void DrawTriImmediate(Vec3 v0, Vec3 v1, Vec3 v2, Colour faceColour, Colour edgeColour,
                                 const PointFunction& transformPointFn = {});
    static void DrawQuadImmediate(Vec3 v0, Vec3 v1, Vec3 v2, Vec3 v3, Colour faceColour, Colour edgeColour,
                                  const PointFunction& transformPointFn = {});
    /// A part of a ring in the XY plane; without an inner radius, a slice of pie.
    static void DrawCircleSectorImmediate(Vec3 position, Quat rotation, float innerRadius, float outerRadius,
                                          float startAngle, float endAngle, float maxEdgeLength, Colour fillColour,
                                          Colour edgeColour, const PointFunction& transformPointFn = {});
    /// Whether faces can be drawn.
    static bool CheckMaterial();

private:
    class Bracket;

    static DDrawLineFunc _drawLineFunc();
    static void _OnBegin() { ++*_drawLineOverrideLock; }
    static void _OnEnd();

    static constexpr std::array<DDrawLineFunc, 3> _drawLineFuncs{nullptr, DrawLine_Debug, DrawLine_Gizmos};
    static constexpr EDrawLineFunc _defaultDrawLineFunc = EDrawLineFunc::Debug;
    static inline PerRun<EDrawLineFunc> _overrideDrawLineFunc;
    /// How many drawing calls are under way, one inside the other.
    static inline PerRun<int> _drawLineOverrideLock;
};
