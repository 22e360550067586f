#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "platform/object/Component.h"

struct Ray {
    Vec3 origin{0};
    Vec3 direction{0, 0, 1};
};

/// A box in the world that can be touched, when nothing of the interface lies over it. Turns and grows with its object.
class HitBox : public Component {
public:
    Vec3 Centre() const;
    /// Of the upright box round the turned one; right also while the object is switched off.
    Vec3 WorldSize() const;
    /// How far along the ray it is entered.
    std::optional<float> Meet(const Ray& ray) const;
    bool Contains(Vec3 position) const;

    /// The ray behind a point of the window; none while no camera shows the world. Set by the camera in use.
    static void SetRaySource(std::function<std::optional<Ray>(Vec2 position)> source);
    /// The nearest one that is on.
    static Ref<HitBox> Nearest(const Ray& ray, float& distance);
    /// All that are on and in the way of another box, which moves so far along its own forward.
    static std::vector<Ref<HitBox>> AllAlong(Vec3 centre, Vec3 halfSize, Quat rotation, float distance);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    Vec3 _centre{0};
    Vec3 _size{1};

    FIELDS(Component, _centre, _size)
};
