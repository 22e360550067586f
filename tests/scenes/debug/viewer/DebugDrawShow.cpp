/*
 * Lays out a grid of debug shapes anew in every update, with a name floating over each and some of
 * them turning with the clock. The order of the calls decides the grid, because asking for a place
 * also uses it up.
 */
#include "DebugDrawShow.h"

#include "debug/draw/DebugDraw.h"
#include "debug/draw/DebugFloatingText.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"
#include "platform/world/Camera.h"

REGISTER(DebugDrawShow)

namespace {
constexpr Colour EDGE = Colour::Hex(0x202060), FACE = Colour::Hex(0xFF6040, 0.7f);
constexpr int COLUMNS = 3;
constexpr Vec3 FIRST_PLACE{-4, 1, 8}, SPACING{4, 0, -5.5f};
}  // namespace

void DebugDrawShow::OnUpdate() {
    Component::OnUpdate();
    int count = 0;
    const auto place = [&count](const char* name) {
        // Fills rows of three from the left: count 4 is column 1 of row 1, so it lands at x -4 + 4
        // = 0 and z 8 - 5.5 = 2.5.
        const Vec3 at = FIRST_PLACE + SPACING * Vec3(count % COLUMNS, 0, count / COLUMNS);
        ++count;
        DebugFloatingText::Draw(at, UP * 1.7f, name, {}, Camera::Main()->Object());
        return at;
    };
    const Quat spin = FromEuler(UP * static_cast<float>(Clock::Time()) * 30.0f);

    DebugDraw::DrawTransform(place("Transform"), spin, Vec3(1.4f));
    DebugDraw::DrawPlane(place("Plane"), UP, 3, EDGE, spin * FORWARD, 0.5f);
    DebugDraw::DrawBox(place("Box"), Vec3(0.9f), EDGE);
    DebugDraw::DrawStar(place("Star"), 0.35f, 1.4f, EDGE);
    DebugDraw::DrawCylinder(place("Cylinder"), 1, 1.6f, 0.4f, EDGE);
    DebugDraw::DrawRectangleXZ(place("Rectangle"), 2.6f, 1.8f, EDGE);
    DebugDraw::DrawCircle(place("Circle"), 1.2f, 0.2f, EDGE);
    DebugDraw::DrawCircleXZ(place("Circle XZ"), 1.2f, 0.2f, EDGE);
    DebugDraw::DrawCircleSectorImmediate(place("Sector"), NO_TURN, 0.6f, 1.4f, 0, 4.5f, 0.2f, FACE, EDGE);
    // Makes a function that turns a shape's own points about its centre. It copies the centre and
    // the turn, since it is called after this lambda has returned.
    const auto about = [spin](Vec3 centre) { return [=](Vec3 point) { return centre + spin * point; }; };
    DebugDraw::DrawTriImmediate(-RIGHT, RIGHT, FORWARD * 1.7f, FACE, EDGE, about(place("Triangle")));
    DebugDraw::DrawQuadImmediate(-RIGHT, FORWARD, RIGHT, -FORWARD, FACE, EDGE, about(place("Quad")));
    DebugDraw::DrawCircleSectorImmediate(place("Slice"), NO_TURN, 0, 1.3f, 0.6f, 5.7f, 0.01f, FACE, EDGE);
}
