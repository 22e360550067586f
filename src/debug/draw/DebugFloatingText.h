#pragma once

#include <string_view>

#include "debug/draw/DebugRenderPrefabPool.h"
#include "platform/base/Colour.h"
#include "platform/object/Component.h"

class RichText;

/// A label in the world that faces a camera.
class DebugFloatingText final : public Component {
public:
    /// For this frame only. The offset is in the camera's own axes, and does not count without a camera.
    static void Draw(Vec3 position, Vec3 camSpaceOffset, std::string_view text, Colour colour,
                     Ref<SceneObject> cameraTrans);

    void SetText(std::string_view newText);
    void SetColour(Colour newColour);
    void SetCamera(Ref<SceneObject> newCameraTrans);

    void OnLateUpdate() override;

private:
    void FaceCamera();

    Ref<RichText> _uiText;
    Ref<SceneObject> _cameraTrans;

    FIELDS(Component, _uiText, _cameraTrans)
};

class DebugFloatingTextPool final
    : public TovixEngine::DebugRenderPrefabPool<DebugFloatingTextPool, DebugFloatingText> {
protected:
    Ref<SceneObject> _pPrefab() const override;

private:
    static constexpr const char* PREFAB_NAME = "DebugFloatingText";
};
