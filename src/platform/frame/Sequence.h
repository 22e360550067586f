#pragma once

#include "platform/frame/Tween.h"

/// Tweens one after the other, or together:
///
///     Sequence()
///         .Wait(0.5f)
///         .Append(Tween::Jump(food, place, 1.5f, 1, 0.25f))
///         .Join(Tween::Rotate(food, turn, 0.25f))
///         .Call(*this, [this] { _isServed = true; })
///         .OnComplete(Callback<>::To<&Customer::OnServed>(*this));
///
/// Like a Tween it is only a handle, and can be kept as one. It goes on when some of its targets are gone, and ends
/// silently with the last of them. An empty one completes, too. It can be repeated, but not run backwards.
class Sequence final : public Tween {
public:
    Sequence();

    /// After everything so far.
    Sequence& Append(Tween tween);
    /// Together with what was appended last.
    Sequence& Join(Tween tween);
    /// So many seconds after the start of the sequence.
    Sequence& Insert(float at, Tween tween);
    Sequence& Wait(float seconds);
    /// After everything so far.
    Sequence& Call(Callback<> call);
    template <class F>
    Sequence& Call(const Owner& owner, F call) {
        return Call(Callback<>(owner, std::move(call)));
    }

private:
    void Put(double at, Tween tween);
};
