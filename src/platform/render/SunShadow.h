#pragma once

#include <epoxy/gl.h>

#include "platform/base/LoadedAssets.h"
#include "platform/render/WorldLight.h"

namespace render {

/// The shadow map: how far the light of the sun reaches. Still things are drawn into a map of their own once, which is
/// copied below the moving ones from then on.
class SunShadow {
public:
    ~SunShadow() { Delete(); }

    /// Across, in texels; 0 for none.
    void SetSize(int size);
    /// Follows the light. Answers whether the view from the sun is another one now.
    bool Look(const WorldLight& light);

    /// From the world to the picture that is drawn from the sun.
    const Mat4& ToSun() const { return _toSun; }
    /// From the world to places in the map, and the share of its width that is in use.
    const Mat4& ToMap() const { return _toMap; }
    float Share() const { return _share; }
    Vec3 Direction() const { return _direction; }
    bool IsOn() const { return _pixels > 0; }
    int Size() const { return _size; }

    /// Begin drawing still or moving things. Moving ones begin with a copy of the still ones.
    void BeginStill();
    void BeginMoving();
    /// To texture unit 0.
    void Use() const;

private:
    struct Map {
        GLuint framebuffer = 0, texture = 0;
        LoadedAssets::Entry listed;
    };
    void Make();
    void Delete();

    Map _still, _all;
    bool _canCopy = false;
    int _size = 0;
    GLsizei _pixels = 0;
    Mat4 _toSun{0}, _toMap{1};
    Vec3 _direction{UP};
    float _share = 1;
};

}  // namespace render
