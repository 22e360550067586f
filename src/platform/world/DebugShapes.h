#pragma once

#include <span>
#include <string>

#include "platform/render/FlatPainter.h"

/// Lines and triangles for those who make the game. They lie over the world, and last until the next frame begins.
class DebugShapes {
public:
    /// A text among the resources.
    static constexpr const char* SHADER_NAME = "DebugDrawShader";

    static void Line(Vec3 from, Vec3 to, Colour colour);
    static void Triangle(Vec3 a, Vec3 b, Vec3 c, Colour colour);

    /// Gizmos are lines that stay hidden until somebody asks for them.
    static void GizmoLine(Vec3 from, Vec3 to, Colour colour);
    static void ShowGizmos(bool areShown);

    /// Nothing is drawn without the shader. While it is missing, every call looks for it again.
    static bool FindShader();
    static const std::string& ShaderSource();

    static bool IsEmpty() { return Lines().empty() && Triangles().empty(); }
    static std::span<const FlatVertex> Lines();
    static std::span<const FlatVertex> Triangles();
};
