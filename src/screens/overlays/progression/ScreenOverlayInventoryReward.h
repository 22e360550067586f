#pragma once

#include <string>

#include "core/singletons/WithInstance.h"
#include "platform/ui/Sprite.h"
#include "screens/ScreenBaseProject.h"

class ClipPlayer;
class Image;
class RichText;

/// Shows a style that interior design has just unlocked. The player owns it already.
class ScreenOverlayInventoryReward final : public WithInstance<ScreenOverlayInventoryReward, ScreenBaseProject> {
public:
    /// Before it is shown.
    void Setup(Sprite icon, const std::string& name);

    void BtnOnCollect();

private:
    void OnShowScreen() override;

    Ref<Image> _image;
    Ref<RichText> _txtName;
    Ref<ClipPlayer> _animation;
    bool _isComplete = false;

    FIELDS(ScreenBaseProject, _image, _txtName, _animation)
    HANDLERS(BtnOnCollect)
};
