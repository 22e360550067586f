#pragma once

#include <array>

#include "platform/base/Maths.h"

/// Where the world is looked at from, and how.
struct CameraView {
    Vec3 position{0};
    Quat rotation = NO_TURN;
    bool isOrthographic = false;
    /// From bottom to top, in degrees.
    float fieldOfView = 60;
    /// Of an orthographic camera: from bottom to top, in metres.
    float height = 10;
    float nearest = 0.3f, farthest = 1000;

    Mat4 View() const;
    Mat4 Projection(float widthByHeight) const;

    /// Shares of the picture from its bottom left corner, and the distance in front of the camera in metres:
    /// below 0 for a point behind it.
    Vec3 ToViewport(Vec3 world, float widthByHeight) const;
    /// The point that lies so far in front of the camera at that place of the picture.
    Vec3 ToWorld(Vec3 picture, float widthByHeight) const;
};

/// The planes round what a camera sees.
class Frustum {
public:
    explicit Frustum(const Mat4& viewProjection);
    bool SeesBall(Vec3 centre, float radius) const {
        for (const Vec4& plane : _planes) {
            if (plane.x * centre.x + plane.y * centre.y + plane.z * centre.z + plane.w < -radius) return false;
        }
        return true;
    }
    bool SeesBox(Vec3 low, Vec3 high) const;

private:
    /// Pointing inwards, of length 1.
    std::array<Vec4, 6> _planes;
};
