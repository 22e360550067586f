// Shows what a recipe of data/models looks like, in a picture, and prints its size:
//     model-viewer NAME OUT.png [WIDTH HEIGHT]

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "platform/render/Display.h"
#include "platform/render/ModelLibrary.h"
#include "platform/render/WorldRenderer.h"

namespace {
constexpr int USUAL_SIZE = 800;

/// From above, at an angle.
CameraView CameraOn(Vec3 centre, float radius) {
    // The camera steps back 4.4 radii against its own view. A ball of that radius then takes about
    // 13 degrees to each side, within the 16 that a field of view of 32 gives, and lies between
    // 3.4 and 5.4 radii away, well inside the range of 1 to 10.
    const Quat turn = FromEuler({35, 20, 0});
    return {.position = centre - turn * FORWARD * radius * 4.4f,
            .rotation = turn,
            .fieldOfView = 32,
            .nearest = radius,
            .farthest = radius * 10};
}

/// A sunny day without fog.
WorldLight LightOn(Vec3 centre, float radius) {
    WorldLight light;
    light.shadowCentre = centre;
    light.shadowReach = radius * 2;
    // Starts beyond the camera's farthest distance for a model of less than 1000 in radius.
    light.fogRange = {1e4f, 2e4f};
    return light;
}
}  // namespace

int main(int count, char** words) {
    if (count < 3) {
        std::fputs("model-viewer NAME OUT.png [WIDTH HEIGHT]\n", stderr);
        return 2;
    }
    // Width and height count only together: with a width alone, count is 4 and both stay at 800.
    const int width = count > 4 ? std::atoi(words[3]) : USUAL_SIZE,
              height = count > 4 ? std::atoi(words[4]) : USUAL_SIZE;
    const auto display = Display::Open({.width = width, .height = height, .isOffscreen = true});
    if (!display) return 1;

    ModelLibrary models({.dataFolder = Files::DataFolder()});
    const Model& model = models.Get(words[1]);
    const Vec3 centre = model.bounds.Centre(), size = model.bounds.Size();
    // A model of next to no size would otherwise put the camera inside it, with a nearest distance
    // of 0.
    const float radius = std::max(model.bounds.Radius(), 0.1f);
    fmt::print("{}: {} triangles, {:.2f} x {:.2f} x {:.2f} m\n", words[1], model.Triangles(), size.x, size.z, size.y);

    WorldRenderer renderer({});
    renderer.Add(model, Mat4(1));
    renderer.Draw(CameraOn(centre, radius), LightOn(centre, radius), 0, 0, width, height);
    return display->Read().WritePng(words[2]) ? 0 : 1;
}
