#pragma once

#include <vector>

#include "platform/object/Component.h"

class CafeOnMap;
class Camera;
class LightSettings;
class SceneObject;

/// Keeps the globe looking its best wherever the camera is, and on a screen of any shape.
///
/// Its own object takes the camera's heading: the sun hangs on it, so that it is always morning where the player looks,
/// and the café on the pole, whose door always greets the player.
class GlobeView final : public Component {
public:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    void FitFieldOfView();
    void FadeClouds();
    void PlaceHalo();

    Ref<Camera> _camera;
    Ref<SceneObject> _cameraPivot;
    Ref<LightSettings> _light;
    /// Of the glow behind the globe, in metres.
    float _haloRadius = 19;
    /// All models below these fade while a café is shown, which they might hide.
    std::vector<Ref<SceneObject>> _clouds;
    /// Fades with them while another café is shown: it would seem to stand on that one's roof.
    Ref<CafeOnMap> _poleCafe;
    /// Too small to be worth showing from the orbit.
    std::vector<Ref<SceneObject>> _closeUpOnly;

    float _usualFieldOfView = 0;
    /// 1 in the orbit, 0 at a café.
    float _orbitShare = 1;

    FIELDS(Component, _camera, _cameraPivot, _light, _haloRadius, _clouds, _poleCafe, _closeUpOnly)
};
