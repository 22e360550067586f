#pragma once

#include "core/singletons/WithInstance.h"
#include "screens/hud/loading/ScreenLoading.h"

class ClipPlayer;
class Image;
class RichText;

/// The first thing that the player sees, and what covers the way from one café to another.
class ScreenLoadingInitial final : public WithInstance<ScreenLoadingInitial, ScreenLoading> {
public:
    void OnCreate() override;

protected:
    void OnShowScreen() override;

private:
    Ref<RichText> _versionText;
    Ref<Image> _imgLogo, _background;
    /// Out of the empty window, when the game starts.
    Ref<ClipPlayer> _fadeAnimation;
    bool _hasDoneInitialBlackFade = false;

    FIELDS(ScreenLoading, _versionText, _imgLogo, _background, _fadeAnimation)
};
