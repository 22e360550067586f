#pragma once

#include "platform/object/Component.h"
#include "platform/object/SceneEvent.h"

class Animator;

namespace KorvaneOstrevoSDK {

/// What a popup looks like in one orientation.
class OstrevoPopupView : public Component {
public:
    /// The scene binds the popup's OnHidden to it.
    SceneEvent<> onHidden;

    void Show();
    void Hide();
    /// Called by the end of the hiding clip.
    void OnHidden() { onHidden.Raise(); }

private:
    Ref<Animator> viewAnimator;

    FIELDS(Component, viewAnimator, onHidden)
    HANDLERS(OnHidden)
};

}  // namespace KorvaneOstrevoSDK
