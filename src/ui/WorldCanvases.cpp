#include "platform/frame/App.h"
#include "platform/ui/Interface.h"
#include "platform/world/Camera.h"

namespace {
/// Canvases that stand in the world are seen, and pressed, through the camera in use.
const FrameStep step(
    App::Phase::LAYOUT,
    [] {
        if (const Ref<Camera> camera = Camera::Main()) Interface::SetWorldView(camera->View());
    },
    -100);
}  // namespace
