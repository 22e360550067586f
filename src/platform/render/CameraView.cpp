/*
 * Turns a camera's place, rotation and lens into matrices, converts points between world and
 * picture, and tests shapes against the planes of a combined matrix. The camera looks along
 * positive z, and clip depth runs from -1 to 1. ToWorld undoes ToViewport for points in front of
 * the camera, given the same widthByHeight.
 */
#include "platform/render/CameraView.h"

Mat4 CameraView::View() const {
    const Mat3 turn = glm::mat3_cast(glm::conjugate(rotation));
    Mat4 view(turn);
    // The position is turned back as well, so that the camera's own place lands at 0.
    view[3] = Vec4(-(turn * position), 1);
    return view;
}

Mat4 CameraView::Projection(float widthByHeight) const {
    if (isOrthographic) {
        const float up = height / 2, across = up * widthByHeight;
        return glm::orthoLH_NO(-across, across, -up, up, nearest, farthest);
    }
    return glm::perspectiveLH_NO(glm::radians(fieldOfView), widthByHeight, nearest, farthest);
}

Vec3 CameraView::ToViewport(Vec3 world, float widthByHeight) const {
    const Vec3 seen = glm::conjugate(rotation) * (world - position);
    // Half the height seen at that distance: 60 degrees at 10 metres give 10 * tan(30 degrees),
    // about 5.77.
    const float up = isOrthographic ? height / 2 : std::abs(seen.z) * std::tan(glm::radians(fieldOfView) / 2);
    if (up < 1e-9f) return {0.5f, 0.5f, seen.z};
    return {seen.x / (up * widthByHeight) / 2 + 0.5f, seen.y / up / 2 + 0.5f, seen.z};
}

Vec3 CameraView::ToWorld(Vec3 picture, float widthByHeight) const {
    const float up = isOrthographic ? height / 2 : picture.z * std::tan(glm::radians(fieldOfView) / 2);
    return position +
           rotation * Vec3((picture.x - 0.5f) * 2 * up * widthByHeight, (picture.y - 0.5f) * 2 * up, picture.z);
}

Frustum::Frustum(const Mat4& m) {
    const auto row = [&](int i) { return Vec4(m[0][i], m[1][i], m[2][i], m[3][i]); };
    for (int i = 0; i < 3; ++i) {
        // A point is inside when -w <= x <= w, so the last row plus or minus the first gives the
        // left and right planes.
        _planes[static_cast<std::size_t>(i * 2)] = row(3) + row(i);
        _planes[static_cast<std::size_t>(i * 2 + 1)] = row(3) - row(i);
    }
    // Divides the fourth component too, which makes plane distances comparable with the radius in
    // SeesBall.
    for (Vec4& plane : _planes) plane /= glm::length(Vec3(plane));
}

bool Frustum::SeesBox(Vec3 low, Vec3 high) const {
    for (const Vec4& plane : _planes) {
        // The corner farthest along the plane's normal: when even that one is outside, the whole
        // box is.
        const Vec3 farthest(plane.x > 0 ? high.x : low.x, plane.y > 0 ? high.y : low.y, plane.z > 0 ? high.z : low.z);
        if (glm::dot(Vec3(plane), farthest) + plane.w < 0) return false;
    }
    return true;
}
