#include "cafe/UnlockableSequence.h"

#include <utility>

#include "cafe/CafeSound.h"
#include "gamedata/GlobalDefines.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/frame/Sequence.h"
#include "platform/object/Registration.h"
#include "platform/world/ParticleEffect.h"

REGISTER(UnlockableSequence)

void UnlockableSequence::PlaySequence(Callback<> onSequenceComplete) {
    _OnSequenceComplete = std::move(onSequenceComplete);
    switch (_unlockableType) {
        case EUnlockableType::DISABLE:
            Object().SetActive(false);
            Complete();
            break;
        case EUnlockableType::MOTION_SCALE_POP_IN:
            PopIn();
            break;
        case EUnlockableType::MOTION_SCALE_POP_OUT:
            PopOut();
            break;
        case EUnlockableType::MOTION_DROP_IN:
            DropIn();
            break;
        case EUnlockableType::MOTION_DROP_DOWN:
            DropDown();
            break;
        case EUnlockableType::ANIMATION:
            if (_animation) StartRoutine(PlayToItsEnd(_animation));
            break;
        case EUnlockableType::EFFECT:
            if (_particleSystem) StartRoutine(PlayToItsEnd(_particleSystem));
            break;
    }
}

void UnlockableSequence::PopIn() {
    const Vec3 scale = Object().LocalScale();
    Object().SetLocalScale(Vec3(0));
    PlayAfterDelay(Tween::Scale(Object(), scale, _tweenDuration).Eased(Ease::OUT_BOUNCE));
}

void UnlockableSequence::PopOut() {
    PlayAfterDelay(Tween::Scale(Object(), 0, _tweenDuration).Eased(Ease::IN_BOUNCE))
        .Join(Tween::ShakePosition(Object(), SHAKE_STRENGTH, _tweenDuration))
        .Join(Tween::ShakeRotation(Object(), SHAKE_STRENGTH, _tweenDuration));
}

void UnlockableSequence::DropIn() {
    const Vec3 place = Position();
    SetPosition(place + UP * OUT_OF_SCREEN_HEIGHT);
    PlayAfterDelay(Tween::Move(Object(), place, _tweenDuration).Eased(Ease::OUT_BOUNCE));
    PlayCafeSound(GlobalDefines::AUDIOGROUP_SFX_POP, _delay + _tweenDuration * SHARE_UNTIL_FIRST_BOUNCE);
}

void UnlockableSequence::DropDown() {
    PlayAfterDelay(Tween::Move(Object(), Position() - UP * OUT_OF_SCREEN_HEIGHT, _tweenDuration));
}

Sequence UnlockableSequence::PlayAfterDelay(const Tween& tween) {
    Sequence sequence;
    sequence.Wait(_delay).Append(tween).OnComplete(Callback<>::To<&UnlockableSequence::Complete>(*this));
    return sequence;
}

template <class Player>
Routine UnlockableSequence::PlayToItsEnd(Ref<Player> player) {
    co_await WaitSeconds(_delay);
    player->Play();
    co_await WaitWhile([player] { return player && player->IsPlaying(); });
    Complete();
}

void UnlockableSequence::Complete() {
    _OnSequenceComplete();
    _onComplete.Raise();
}
