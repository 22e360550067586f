/*
 * Turns directions and points in the plane through two axes cached from the angle and the
 * handedness. A change to either must end in UpdateAxes, since the transforms read the cached axes
 * and not the angle.
 */
#include "toolbox/geometry/Transform2d.h"

#include <fmt/format.h>

#include "platform/io/NumberText.h"
#include "toolbox/geometry/VectorParts.h"

Transform2d::Transform2d(Vec2 position, float rotation) : _position(position), _rotation(rotation) { UpdateAxes(); }

void Transform2d::SetIdentity() {
    _position = Vec2(0);
    Rotation(0);
}

void Transform2d::Rotation(float rotation) {
    _rotation = rotation;
    UpdateAxes();
}

void Transform2d::IsRightHanded(bool isRightHanded) {
    _isRightHanded = isRightHanded;
    UpdateAxes();
}

void Transform2d::IsRotated(bool isRotated) {
    if (!isRotated) Rotation(0);
}

void Transform2d::UpdateAxes() {
    const float cos = std::cos(_rotation), sin = std::sin(_rotation);
    // At a quarter turn the axes are (0, 1) and (-1, 0); mirrored, the second becomes (1, 0).
    const float mirror = _isRightHanded ? -1 : 1;
    _xaxis = {cos * mirror, sin};
    _yaxis = {-sin * mirror, cos};
}

Vec2 Transform2d::operator[](int axis) const { return axis == 0 ? _xaxis : axis == 1 ? _yaxis : Vec2(0); }

float Transform2d::At(int axis, int component) const { return VectorParts::At((*this)[axis], component); }

Vec2 Transform2d::TransformDirection(Vec2 d) const { return OnlyMoves() ? d : d.x * _xaxis + d.y * _yaxis; }

Vec2 Transform2d::InverseTransformDirection(Vec2 d) const {
    // The axes are perpendicular and of length 1, so the transposed matrix is the inverse,
    // mirrored or not.
    return OnlyMoves() ? d : d.x * _transposedXaxis() + d.y * _transposedYaxis();
}

std::string Transform2d::ToString() const {
    return fmt::format("[{0},{1}]", VectorParts::ToString(_position), NumberText::Of(_rotation));
}
