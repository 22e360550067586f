#include "platform/frame/Sequence.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/frame/TweenState.h"

Sequence::Sequence() : Tween(Tweens::Current().Add()) {}

void Sequence::Put(double at, Tween tween) {
    TweenState* state = State().Get();
    const Ref<TweenState> added = tween.State();
    if (!state || !added) return;
    std::unique_ptr<TweenState> taken;
    if (!state->hasBegun && !added->hasBegun && &*added != state) taken = Tweens::Current().Take(*added);
    if (!taken) {
        Log::Error("A tween can join a sequence only before either has begun");
        return;
    }
    state->seconds = std::max(state->seconds, at + taken->Length());
    const auto place = std::ranges::upper_bound(state->entries, at, {}, &TweenState::Entry::at);
    state->entries.insert(place, TweenState::Entry{at, std::move(taken)});
}

Sequence& Sequence::Append(Tween tween) {
    if (TweenState* state = State().Get()) {
        state->lastAppended = state->seconds;
        Put(state->lastAppended, tween);
    }
    return *this;
}

Sequence& Sequence::Join(Tween tween) {
    if (TweenState* state = State().Get()) Put(state->lastAppended, tween);
    return *this;
}

Sequence& Sequence::Insert(float at, Tween tween) {
    Put(at, tween);
    return *this;
}

Sequence& Sequence::Wait(float seconds) {
    if (TweenState* state = State().Get()) {
        state->lastAppended = state->seconds;
        state->seconds += seconds;
    }
    return *this;
}

Sequence& Sequence::Call(Callback<> call) {
    Tween moment = Sequence();
    moment.OnComplete(std::move(call));
    return Append(moment);
}
