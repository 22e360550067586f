/*
 * Puts text labels into the world, taken from DebugFloatingTextPool. Draw places and fills a label
 * and gives it a camera, whose rotation the label then copies in every late update.
 */
#include "debug/draw/DebugFloatingText.h"

#include "platform/object/Registration.h"
#include "platform/scene/Resources.h"
#include "platform/ui/RichText.h"

REGISTER(DebugFloatingText)
REGISTER(DebugFloatingTextPool)

void DebugFloatingText::Draw(Vec3 position, Vec3 camSpaceOffset, std::string_view text, Colour colour,
                             Ref<SceneObject> cameraTrans) {
    const Ref<DebugFloatingText> label = DebugFloatingTextPool::_pInstance()->InstantiateTyped();
    if (!label) return;
    // Subtracting the camera's position leaves only the offset, turned into world axes.
    if (cameraTrans) position += cameraTrans->ToWorld(camSpaceOffset) - cameraTrans->Position();
    label->Object().SetPosition(position);
    label->SetText(text);
    label->SetColour(colour);
    label->SetCamera(cameraTrans);
}

void DebugFloatingText::SetText(std::string_view newText) {
    if (_uiText) _uiText->SetText(newText);
}

void DebugFloatingText::SetColour(Colour newColour) {
    if (_uiText) _uiText->SetColour(newColour);
}

void DebugFloatingText::SetCamera(Ref<SceneObject> newCameraTrans) {
    if (newCameraTrans == _cameraTrans) return;
    _cameraTrans = newCameraTrans;
    // Turns the label at once, without waiting for the next late update.
    FaceCamera();
}

void DebugFloatingText::OnLateUpdate() {
    Component::OnLateUpdate();
    FaceCamera();
}

void DebugFloatingText::FaceCamera() {
    // Takes the camera's own direction, not the line from label to camera, so labels stay parallel
    // to the picture.
    if (_cameraTrans) Object().SetRotation(LookRotation(_cameraTrans->Forward(), _cameraTrans->Up()));
}

Ref<SceneObject> DebugFloatingTextPool::_pPrefab() const { return Resources::Template(PREFAB_NAME); }
