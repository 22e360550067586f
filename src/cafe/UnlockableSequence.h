#pragma once

#include "platform/base/Enum.h"
#include "platform/frame/Routine.h"
#include "platform/object/Callback.h"
#include "platform/object/Component.h"
#include "platform/object/SceneEvent.h"

class ClipPlayer;
class ParticleEffect;
class Sequence;
class Tween;

/// Makes its object appear or disappear with a short effect.
class UnlockableSequence final : public Component {
public:
    MEMBER_ENUM(EUnlockableType, DISABLE, MOTION_SCALE_POP_IN, MOTION_SCALE_POP_OUT, MOTION_DROP_IN, ANIMATION, EFFECT,
                MOTION_DROP_DOWN)

    /// An effect that still runs goes on, but only the newest callback is called.
    void PlaySequence(Callback<> onSequenceComplete = {});
    void SetUnlockableType(EUnlockableType type) { _unlockableType = type; }
    void SetDelay(float seconds) { _delay = seconds; }
    /// For files, which cannot pass a callback.
    void Play() { PlaySequence(); }

private:
    static constexpr float OUT_OF_SCREEN_HEIGHT = 30;
    static constexpr float SHAKE_STRENGTH = 0.5f;
    static constexpr float SHARE_UNTIL_FIRST_BOUNCE = 0.25f;

    void PopIn();
    void PopOut();
    void DropIn();
    void DropDown();
    Sequence PlayAfterDelay(const Tween& tween);
    /// A clip or a particle effect.
    template <class Player>
    Routine PlayToItsEnd(Ref<Player> player);
    void Complete();

    EUnlockableType _unlockableType = EUnlockableType::DISABLE;
    Ref<ClipPlayer> _animation;
    Ref<ParticleEffect> _particleSystem;
    float _tweenDuration = 0.5f;
    float _delay = 0;
    SceneEvent<> _onComplete;
    Callback<> _OnSequenceComplete;

    FIELDS(Component, _unlockableType, _animation, _particleSystem, _tweenDuration, _delay, _onComplete)
    HANDLERS(Play)
};
