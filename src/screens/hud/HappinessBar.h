#pragma once

#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/frame/Tween.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class Animator;
class Image;
class SceneObject;

/// In the top bar: how far the café's happiness has come towards its next reward, and the way to the reward road. It
/// shows once the player has learnt to upgrade a table.
class HappinessBar final : public Component {
public:
    /// Before the road opens.
    static inline PerRun<Event<>> _OnClaimButtonPressed;

    Vec3 _pPosClaimButton() const;

    void UpdateVisuals();
    void OnBtnClaim();

    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    static const int ANIMTRIG_ADD, ANIMTRIG_REMOVE, ANIMTRIG_RESET, ANIMTRIG_APPEAR, ANIMBOOL_READY;

    static bool IsUnlocked();
    static bool IsRewardReady();
    void ShowFill(float fill);
    void AnimateButton();

    Ref<SceneObject> _visibleRoot, _goClaimButton;
    Ref<Image> _imgBarFill;
    Ref<Animator> _animsBar, _animsButton;

    bool _shouldShowButton = false, _shouldShowVisuals = false;
    /// Where the picture's fill is gliding to.
    float _fill = 0;
    Tween _fillTween;

    FIELDS(Component, _visibleRoot, _goClaimButton, _imgBarFill, _animsBar, _animsButton)
    HANDLERS(OnBtnClaim)
};
