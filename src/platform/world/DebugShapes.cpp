#include "platform/world/DebugShapes.h"

#include <vector>

#include "platform/base/PerRun.h"
#include "platform/frame/App.h"
#include "platform/scene/Resources.h"

namespace {
struct DebugShapesState {
    std::vector<FlatVertex> lines, triangles;
    std::string shaderSource;
    bool areGizmosShown = false;
};
PerRun<DebugShapesState> debugShapes;

const FrameStep clearDebugShapes(App::Phase::PUBLISH, [] {
    debugShapes->lines.clear();
    debugShapes->triangles.clear();
});
}  // namespace

void DebugShapes::Line(Vec3 from, Vec3 to, Colour colour) {
    for (const Vec3 end : {from, to}) debugShapes->lines.push_back({end, colour});
}

void DebugShapes::Triangle(Vec3 a, Vec3 b, Vec3 c, Colour colour) {
    for (const Vec3 corner : {a, b, c}) debugShapes->triangles.push_back({corner, colour});
}

void DebugShapes::GizmoLine(Vec3 from, Vec3 to, Colour colour) {
    if (debugShapes->areGizmosShown) Line(from, to, colour);
}

void DebugShapes::ShowGizmos(bool areShown) { debugShapes->areGizmosShown = areShown; }

bool DebugShapes::FindShader() {
    std::string& source = debugShapes->shaderSource;
    if (source.empty()) source = Resources::Text(SHADER_NAME).value_or("");
    return !source.empty();
}

const std::string& DebugShapes::ShaderSource() { return debugShapes->shaderSource; }
std::span<const FlatVertex> DebugShapes::Lines() { return debugShapes->lines; }
std::span<const FlatVertex> DebugShapes::Triangles() { return debugShapes->triangles; }
