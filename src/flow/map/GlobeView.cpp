#include "flow/map/GlobeView.h"

#include <algorithm>
#include <cmath>

#include "flow/map/CafeOnMap.h"
#include "flow/map/MapController.h"
#include "platform/frame/Clock.h"
#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/world/Camera.h"
#include "platform/world/LightSettings.h"
#include "platform/world/ModelRenderer.h"

REGISTER(GlobeView)

namespace {
constexpr float CLOUD_FADE_SECONDS = 0.25f;

void SetOpacity(SceneObject& object, float opacity) {
    for (const Ref<ModelRenderer>& model : object.GetAllBelow<ModelRenderer>(SceneObject::Which::ALL)) {
        model->SetEnabled(opacity > 0);
        model->SetBlendMode(opacity < 1 ? BlendMode::MASKED : BlendMode::OPAQUE);
        model->SetTint(model->Tint().WithAlpha(opacity));
    }
}
}  // namespace

void GlobeView::OnCreate() {
    Component::OnCreate();
    _usualFieldOfView = _camera->FieldOfView();
}

void GlobeView::OnLateUpdate() {
    Component::OnLateUpdate();
    Object().SetEuler({0, _cameraPivot->Euler().y, 0});
    FitFieldOfView();
    FadeClouds();
    PlaceHalo();
}

/// A tall phone shows more sky instead of less globe, just as it shows more canvas.
void GlobeView::FitFieldOfView() {
    const Vec2 shape = Screen::Size() / Canvas::LEAST_SIZE;
    const float taller = std::max(shape.y / shape.x, 1.0f);
    _camera->SetFieldOfView(2 * glm::degrees(std::atan(std::tan(glm::radians(_usualFieldOfView) / 2) * taller)));
}

void GlobeView::FadeClouds() {
    const float step = Clock::Delta() / CLOUD_FADE_SECONDS;
    const float share = std::clamp(_orbitShare + (MapController::_pIsOrbitCameraStopped() ? -step : step), 0.0f, 1.0f);
    if (share == _orbitShare) return;
    _orbitShare = share;
    for (const Ref<SceneObject>& clouds : _clouds) SetOpacity(*clouds, share);
    SetOpacity(*_poleCafe->_pCafeObject(), MapController::_pFocusedCafe() == _poleCafe ? 1 : share);
    for (const Ref<SceneObject>& detail : _closeUpOnly) detail->SetActive(share == 0);
}

void GlobeView::PlaceHalo() {
    const Vec3 middle = Object().Position();
    const Vec2 centre(_camera->ToScreen(middle));
    const Vec2 rim(_camera->ToScreen(middle + _camera->Object().Right() * _haloRadius));
    const Vec2 screen = Screen::Size();
    _light->SetHaloPlace(Vec2(centre.x, screen.y - centre.y) / screen.x,
                         glm::distance(centre, rim) / screen.x * _orbitShare);
}
