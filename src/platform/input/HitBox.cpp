/*
 * Finds which touchable boxes a ray or a moving box meets. Boxes enter a shared list when they are
 * enabled and leave it when disabled, and the searches walk that list. A pointer position becomes
 * a ray through the ray source, and goes by way of Nearest and CastRay to Meet, which tests a
 * single box. Without a ray source, or when it gives no ray, pointers hit nothing here.
 */
#include "platform/input/HitBox.h"

#include <array>

#include "platform/base/PerRun.h"
#include "platform/input/Pointers.h"
#include "platform/input/RayCast.h"
#include "platform/object/Registration.h"

REGISTER(HitBox)

namespace {
/// The boxes that are on, and the tester that finds them behind the interface.
class Boxes final : public HitTester {
public:
    Boxes() { Pointers::Add(*this, Pointers::Place::WORLD); }

    Hits HitTest(Vec2 position) override {
        const std::optional<Ray> ray = raySource ? raySource(position) : std::nullopt;
        if (!ray) return {};
        float distance = 0;
        const Ref<HitBox> box = HitBox::Nearest(*ray, distance);
        if (!box) return {};
        // The distance counts in lengths of the ray's direction, so this is right for a direction
        // of any length.
        return {.object = box->Object(), .worldPosition = ray->origin + ray->direction * distance};
    }

    std::vector<Ref<HitBox>> boxes;
    std::function<std::optional<Ray>(Vec2)> raySource;
};
PerRun<Boxes> all;

/// Half of the three edges that meet in a corner.
using Edges = std::array<Vec3, 3>;

/// Two boxes are apart when they are so along the normal of a face, or along what is upright on an edge of each.
bool DoMeet(const Edges& a, const Edges& b, Vec3 between) {
    // Adds up how far the half edges of both boxes reach along the axis and compares that with the
    // distance of the centres. The axis need not have length 1, since both sides grow with it.
    // Parallel edges give a zero axis, which never counts as apart, and boxes that just touch
    // meet.
    const auto areApart = [&](Vec3 axis) {
        float reach = 0;
        for (const Edges* edges : {&a, &b}) {
            for (const Vec3& edge : *edges) reach += std::abs(glm::dot(axis, edge));
        }
        return std::abs(glm::dot(axis, between)) > reach;
    };
    for (std::size_t i = 0; i < 3; ++i) {
        const std::size_t next = (i + 1) % 3;
        // The normals are crossed from the edges rather than taken as the edges themselves,
        // because a box skewed by its parents has no right angles.
        if (areApart(glm::cross(a[i], a[next])) || areApart(glm::cross(b[i], b[next]))) return false;
        for (const Vec3& edge : b) {
            if (areApart(glm::cross(a[i], edge))) return false;
        }
    }
    return true;
}
}  // namespace

void HitBox::SetRaySource(std::function<std::optional<Ray>(Vec2 position)> source) {
    all->raySource = std::move(source);
}

void HitBox::OnEnable() {
    Component::OnEnable();
    all->boxes.push_back(*this);
}

void HitBox::OnDisable() {
    std::erase(all->boxes, Ref<HitBox>(*this));
    Component::OnDisable();
}

std::optional<RayHit> CastRay(const Ray& ray, float maxDistance, const LayerMask& mask) {
    std::optional<RayHit> nearest;
    for (const Ref<HitBox>& box : all->boxes) {
        if (!box || !mask.Contains(box->Object().Layer())) continue;
        const std::optional<float> met = box->Meet(ray);
        // The distance limit, too, is in lengths of the ray's direction. Of two boxes met at the
        // same distance, the one enabled earlier stays.
        if (!met || *met > maxDistance || (nearest && *met >= nearest->distance)) continue;
        nearest = RayHit{box, ray.origin + ray.direction * *met, *met};
    }
    return nearest;
}

// Leaves the distance untouched when nothing is met.
Ref<HitBox> HitBox::Nearest(const Ray& ray, float& distance) {
    const std::optional<RayHit> hit = CastRay(ray);
    if (!hit) return {};
    distance = hit->distance;
    return hit->box;
}

std::vector<Ref<HitBox>> HitBox::AllAlong(Vec3 centre, Vec3 halfSize, Quat rotation, float distance) {
    // What it passes through is a longer box.
    const Vec3 half = halfSize + FORWARD * (distance / 2);
    // With a half depth of 0.5 and a distance of 4, the half depth becomes 2.5 and the middle lies
    // 2 ahead, so the box covers 0.5 behind the old centre to 4.5 before it.
    const Vec3 middle = centre + rotation * FORWARD * (distance / 2);
    const Edges way{rotation * RIGHT * half.x, rotation * UP * half.y, rotation * FORWARD * half.z};
    std::vector<Ref<HitBox>> met;
    for (const Ref<HitBox>& box : all->boxes) {
        const Mat3 axes(box->Object().WorldMatrix());
        const Vec3 size = box->_size / 2.0f;
        // The columns of the matrix are the object's axes with its scale in them, so times half
        // the size they are the half edges in the world.
        if (DoMeet(way, {axes[0] * size.x, axes[1] * size.y, axes[2] * size.z}, box->Centre() - middle))
            met.push_back(box);
    }
    return met;
}

Vec3 HitBox::Centre() const { return Object().ToWorld(_centre); }

Vec3 HitBox::WorldSize() const {
    const Mat3 axes(Object().WorldMatrix());
    // Each turned edge adds its share to every world axis: a cube of size 1 turned by 45 degrees
    // about one axis is about 1.41 wide along the other two.
    return glm::abs(axes[0]) * _size.x + glm::abs(axes[1]) * _size.y + glm::abs(axes[2]) * _size.z;
}

bool HitBox::Contains(Vec3 position) const {
    const Vec3 inside = glm::abs(Object().ToLocal(position) - _centre) * 2.0f;
    // Twice the distance from the centre is held against the full size; points on a face are
    // inside.
    return inside.x <= _size.x && inside.y <= _size.y && inside.z <= _size.z;
}

std::optional<float> HitBox::Meet(const Ray& ray) const {
    // In the object's own space the box is upright. Shares of the ray's length stay the same there.
    const Mat4 toLocal = glm::inverse(Object().WorldMatrix());
    // The 1 lets a point follow the object's position, the 0 keeps a direction free of it. The
    // direction must not be normalised here, or the result would no longer fit the world's ray.
    const Vec3 origin = Vec3(toLocal * Vec4(ray.origin, 1)) - _centre;
    const Vec3 direction = Vec3(toLocal * Vec4(ray.direction, 0));
    // Starting at 0 makes a ray from inside the box enter at 0, and rules out boxes that lie
    // behind the origin.
    float enter = 0, leave = std::numeric_limits<float>::max();
    for (int axis = 0; axis < 3; ++axis) {
        const float half = _size[axis] / 2;
        // Along this axis the ray hardly moves and the division below would fail: it either stays
        // between the two faces or misses the box.
        if (std::abs(direction[axis]) < 1e-9f) {
            if (std::abs(origin[axis]) > half) return std::nullopt;
            continue;
        }
        float near = (-half - origin[axis]) / direction[axis], far = (half - origin[axis]) / direction[axis];
        if (near > far) std::swap(near, far);
        // The ray is inside only after entering the last pair of faces and before leaving the
        // first. From 5 before a box with a half size of 0.5, it enters at 4.5 and leaves at 5.5.
        enter = glm::max(enter, near);
        leave = glm::min(leave, far);
    }
    if (enter > leave) return std::nullopt;
    return enter;
}
