#pragma once

#include "platform/object/Component.h"

class ClipPlayer;
class Image;

/// At the corner of a button that may be held down. Its ring runs round once for each purchase.
class HoldRing final : public Component {
public:
    /// The share is how far the wait for the next purchase has come.
    void Show(bool canHold, bool isHeld, float share);
    void OnLevelBought();

    void OnDisable() override;

private:
    Ref<SceneObject> _disc;
    Ref<Image> _ring;
    /// The words that fly up.
    Ref<ClipPlayer> _levelUpAnimation;
    /// It also shows before the button is held, to tell that it can be.
    bool _isHint = false;

    FIELDS(Component, _disc, _ring, _levelUpAnimation, _isHint)
};
