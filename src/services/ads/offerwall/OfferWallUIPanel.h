#pragma once

#include "platform/object/Component.h"

class CanvasGroup;
class ClipPlayer;

/// The button that opens the offerwall. It is faded, and cannot be pressed, until there are offers.
class OfferWallUIPanel final : public Component {
public:
    void RefreshAppearance();
    void OnBtnGetClicked();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<CanvasGroup> _canvasGroupBtnGet;
    float _disabledAlpha = 0.5f;
    Ref<ClipPlayer> _animBtnGet;
    float _enabledAlpha = 1;

    FIELDS(Component, _canvasGroupBtnGet, _disabledAlpha, _animBtnGet)
    HANDLERS(OnBtnGetClicked)
};
