#include "flow/map/GlobeDragArea.h"

#include <algorithm>

#include "flow/map/MapController.h"
#include "platform/input/Pointers.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(GlobeDragArea)

bool GlobeDragArea::IsUnder(Vec2 position) {
    return std::ranges::any_of(Pointers::HitTest(position).passed, [](const Ref<SceneObject>& object) {
        return static_cast<bool>(object->Get<GlobeDragArea>());
    });
}

void GlobeDragArea::OnPointerEnter(const PointerEvent&) { MapController::_pCanDragGlobe(true); }

void GlobeDragArea::OnPointerExit(const PointerEvent&) { MapController::_pCanDragGlobe(false); }
