#pragma once

#include <string>

#include "platform/base/Maths.h"

/// A place and an angle (in radians) in the plane. A right-handed one has its x axis mirrored.
class Transform2d {
public:
    static Transform2d Identity() { return {}; }

    Transform2d() = default;
    Transform2d(Vec2 position, float rotation);
    /// Keeps the handedness.
    void SetIdentity();

    Vec2 Position() const { return _position; }
    void Position(Vec2 position) { _position = position; }
    float Rotation() const { return _rotation; }
    void Rotation(float rotation);
    bool IsRightHanded() const { return _isRightHanded; }
    void IsRightHanded(bool isRightHanded);
    bool IsRotated() const { return _rotation != 0; }
    /// False takes the angle back to 0; true does nothing.
    void IsRotated(bool isRotated);

    Vec2 Right() const { return _isRightHanded ? -_xaxis : _xaxis; }
    Vec2 Left() const { return -Right(); }
    Vec2 Up() const { return _yaxis; }
    /// The x axis for 0, the y axis for 1, else zero.
    Vec2 operator[](int axis) const;
    /// One number of an axis. Throws std::out_of_range for a component that vectors do not have.
    float At(int axis, int component) const;

    Vec2 TransformPoint(Vec2 p) const { return _position + TransformDirection(p); }
    Vec2 TransformDirection(Vec2 d) const;
    Vec2 InverseTransformPoint(Vec2 p) const { return InverseTransformDirection(p - _position); }
    Vec2 InverseTransformDirection(Vec2 d) const;

    std::string ToString() const;

private:
    void UpdateAxes();
    bool OnlyMoves() const { return !IsRotated() && !_isRightHanded; }
    Vec2 _transposedXaxis() const { return {_xaxis.x, _yaxis.x}; }
    Vec2 _transposedYaxis() const { return {_xaxis.y, _yaxis.y}; }

    Vec2 _xaxis{1, 0}, _yaxis{0, 1};
    Vec2 _position{0};
    float _rotation = 0;
    bool _isRightHanded = false;
};
