#include "ui/widgets/WorldSpaceUI.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Canvas.h"

REGISTER(WorldSpaceUI)

void WorldSpaceUI::OnCreate() {
    Component::OnCreate();
    if (_canvas) _canvas->SetMode(Canvas::Mode::WORLD);
}
