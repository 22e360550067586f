#pragma once

#include <algorithm>
#include <limits>
#include <optional>
#include <vector>

#include "platform/input/HitBox.h"

/// A choice among the layers that objects are on. In files: {"layers": [0, 8]}, or {"layers": [5], "isInverted": true}
/// for all but these.
struct LayerMask {
    std::vector<int> layers;
    bool isInverted = false;

    static LayerMask Everything() { return {.isInverted = true}; }
    bool Contains(int layer) const { return (std::ranges::find(layers, layer) != layers.end()) != isInverted; }
    bool operator==(const LayerMask&) const = default;

    RECORD(layers, isInverted)
};

struct RayHit {
    Ref<HitBox> box;
    Vec3 point{0};
    float distance = 0;
};

/// Where the ray first meets a hit box that is on, and whose object is on one of the layers. Distances count in
/// lengths of the ray's direction.
std::optional<RayHit> CastRay(const Ray& ray, float maxDistance = std::numeric_limits<float>::infinity(),
                              const LayerMask& mask = LayerMask::Everything());
