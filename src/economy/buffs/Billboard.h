#pragma once

#include <optional>
#include <string>

#include "gamedata/GameDefines.h"
#include "platform/base/Enum.h"
#include "platform/base/Maths.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/Event.h"

class BuffModifier;
class ClipPlayer;
class FtueModuleBase;
class Image;
class ModelRenderer;

/// A sign in the street that offers the speed boost for an advert. The popup grants the boost; the sign only follows
/// its countdown, and rests for a while when that has run out.
class Billboard : public Component {
public:
    MEMBER_ENUM(EState, DISABLED, IDLE, ACTIVE, COOLDOWN)

    /// No billboard raises these.
    static inline PerRun<Event<>> _OnBillboardStart;
    static inline PerRun<Event<>> _OnBillboardEnd;

    EState _pState() const { return _state; }

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnPointerClick(const PointerEvent& event) override;

protected:
    virtual void SetState(EState state);
    /// Finds what it offers, and answers the name of its countdown in this café.
    virtual std::string FindBoost(GameDefines::ECafe cafe);
    /// The seconds that a full bar stands for. None when the boost is missing.
    virtual std::optional<float> FullSeconds() const;
    virtual void ShowOffer() const;

private:
    static constexpr char ANIMATION_CLIP_PULSE[] = "BillboardPulse";

    void Initialise();
    bool IsBoostRunning() const;
    bool TakesTap() const;
    void StartBillboard();
    void StartCooldown();
    void UpdateGlimmer();
    void OnFtueModuleStart(FtueModuleBase& module);
    void OnFtueModuleFinish(FtueModuleBase&) { SetState(EState::IDLE); }

    Ref<ClipPlayer> _animation;
    Ref<Image> _progressBar;
    /// Each is shown in one state only.
    Ref<SceneObject> _progressBarRect, _readyRect, _cooldownRect;
    Ref<ModelRenderer> _renderer;

    Vec3 _originalScale{1};
    Ref<BuffModifier> _modifier;
    GameDefines::ECafe _cafe = GameDefines::ECafe::NULL_;
    EState _state = EState::DISABLED;
    /// When the rest ends, in real seconds since the start.
    double _coolDownTime = 0;
    std::string _eventId;

    FIELDS(Component, _animation, _progressBar, _progressBarRect, _readyRect, _cooldownRect, _renderer)
};
