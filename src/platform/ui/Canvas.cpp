/*
 * Registers with Interface while enabled, fits a topmost screen canvas to the window, and converts
 * between window pixels and places in the world. The root's mode decides the way of converting:
 * UiCamera for the screen, the world's camera view otherwise. Hiding goes through a flag on the
 * rectangle, which the life cycle methods keep in step.
 */
#include "platform/ui/Canvas.h"

#include <cmath>

#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/ui/Interface.h"
#include "platform/ui/SortingLayers.h"
#include "platform/ui/UiCamera.h"

REGISTER(Canvas)

void Canvas::SetMode(Mode mode) {
    if (_mode == mode) return;
    _mode = mode;
    FillScreen();
}

void Canvas::SetSortingLayer(std::string_view name) {
    if (_sortingLayer == name) return;
    _sortingLayer = name;
    // LayerPlace looks the name up again when next asked.
    _layerPlace.reset();
}

int Canvas::LayerPlace() const {
    if (!_layerPlace) _layerPlace = SortingLayers::PlaceOf(_sortingLayer);
    return *_layerPlace;
}

const Canvas& Canvas::Root() const {
    const Canvas* root = this;
    // Goes on to the very top, so the last canvas found wins, not the nearest.
    for (const UiRect* rect = Rectangle().Parent(); rect; rect = rect->Parent()) {
        if (const auto* canvas = rect->Part<Canvas>(Role::CANVAS)) root = canvas;
    }
    return *root;
}

std::optional<Vec3> Canvas::ToWorld(Vec2 pixels) const {
    const Canvas& root = Root();
    if (root._mode == Mode::SCREEN) return UiCamera::ToWorld(pixels);
    const Vec2 screen = Screen::Size(), share = pixels / screen;
    const CameraView& view = Interface::WorldView();
    // Two points on the line of sight, at depths 1 and 2; their difference is the way for one unit
    // of depth.
    const Vec3 from = view.ToWorld(Vec3(share, 1), screen.x / screen.y),
               way = view.ToWorld(Vec3(share, 2), screen.x / screen.y) - from;
    const Vec3 normal = root.Object().Forward();
    const float approach = glm::dot(way, normal);
    if (std::abs(approach) < 1e-4f) return std::nullopt;
    // With the canvas 5 ahead and facing along the view, 4 remain from the first point: distance
    // is 1 + 4 / 1 = 5, and the result lies 4 ways further on. The sign of the normal cancels out.
    const float distance = 1 + glm::dot(root.Position() - from, normal) / approach;
    if (distance <= 0) return std::nullopt;
    return from + way * (distance - 1);
}

Vec3 Canvas::ToPixels(Vec3 world) const {
    // The fixed 1 counts as in front of the camera.
    if (Root()._mode == Mode::SCREEN) return Vec3(UiCamera::ToPixels(world), 1);
    const Vec2 screen = Screen::Size();
    const Vec3 place = Interface::WorldView().ToViewport(world, screen.x / screen.y);
    return {Vec2(place) * screen, place.z};
}

void Canvas::FillScreen() {
    const Ref<SceneObject> parent = Object().Parent();
    // Canvases that sort, or lie below another, keep their own size.
    if (_mode != Mode::SCREEN || _isSorting || (parent && parent->GetAbove<Canvas>())) return;
    UiRect& rect = Rectangle();
    Object().SetLocalPosition(Vec3(0));
    Object().SetLocalScale(Vec3(1 / UNITS_PER_METRE));
    rect.SetPivot(Vec2(0.5f));
    rect.SetAnchors(Vec2(0.5f), Vec2(0.5f));
    // Both anchors are the same point, so this is the whole size: pixels turned into units.
    rect.SetSizeDelta(Screen::Size() / UiCamera::PixelsPerUnit());
}

// A canvas that is there but switched off hides its object.
void Canvas::OnCreate() {
    UiPart::OnCreate();
    // Hidden until OnEnable, which does not come for a canvas that starts switched off.
    Rectangle()._isHidden = true;
    FillScreen();
}

void Canvas::OnEnable() {
    UiPart::OnEnable();
    Rectangle()._isHidden = false;
    // The window may have changed its shape while the canvas was off.
    FillScreen();
    Interface::Add(*this);
}

void Canvas::OnDisable() {
    Interface::Remove(*this);
    Rectangle()._isHidden = true;
    UiPart::OnDisable();
}

void Canvas::OnDestroy() {
    // OnDisable leaves the flag set; an object that loses only its canvas must be seen again.
    Rectangle()._isHidden = false;
    UiPart::OnDestroy();
}

void Canvas::OnFieldsChanged() {
    UiPart::OnFieldsChanged();
    // Edited fields bypass SetSortingLayer, so the remembered place may belong to another name.
    _layerPlace.reset();
}
