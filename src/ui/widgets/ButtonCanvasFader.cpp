#include "ui/widgets/ButtonCanvasFader.h"

#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/CanvasGroup.h"

REGISTER(ButtonCanvasFader)

void ButtonCanvasFader::OnEnable() {
    Component::OnEnable();
    if (_canvasGroup) return;
    _btnParent = Get<Button>();
    _canvasGroup = Get<CanvasGroup>();
    if (!_canvasGroup) _canvasGroup = Object().Add<CanvasGroup>();
}

void ButtonCanvasFader::OnUpdate() {
    Component::OnUpdate();
    if (_btnParent && _canvasGroup) _canvasGroup->SetAlpha(_btnParent->IsInteractable() ? 1 : _disabledAlpha);
}
