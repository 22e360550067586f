#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/frame/Tween.h"

template <class Value>
struct CurveOf;
using Curve = CurveOf<float>;

/// What a Tween is a handle of: a movement, or a sequence of them. Only for the tweens themselves.
struct TweenState final : Referable {
    enum class Shape { TO, BY, JUMP, PUNCH, SHAKE, LOOK_AT };
    struct Entry {
        double at;
        std::unique_ptr<TweenState> tween;
    };

    TweenState();
    ~TweenState() override;

    Ref<Referable> holder;
    Ref<const Referable> target;
    bool (*isLeaving)(const Referable&) = nullptr;
    /// Without a setter it is a sequence, or a call or a wait within one.
    TweenProperty property;
    Shape shape = Shape::TO;
    Vec4 from{0};
    Vec4 to{0};
    int axes = static_cast<int>(Axis::ALL);
    float height = 0;
    /// Hops, or vibrations a second.
    int swings = 0;
    /// Elasticity, or randomness.
    float looseness = 0;
    std::uint64_t seed = 0;

    double startedAt;
    double delay = 0;
    /// Of one pass.
    double seconds = 0;
    int passes = 1;
    bool isBackAndForth = false;
    bool isUnscaled = false;
    bool ignoresKillAll = false;
    Ease ease = Ease::OUT_CUBIC;
    std::unique_ptr<Curve> curve;
    Callback<> onComplete, onUpdate, onKill;

    /// Of a sequence, by their times.
    std::vector<Entry> entries;
    double lastAppended = 0;

    bool hasBegun = false;
    bool isOver = false;

    bool MovesValue() const { return property.set != nullptr; }
    /// With the delay and all passes.
    double Length() const;
    bool Concerns(const Referable& asked) const;

    /// Brings it to so many seconds after its start.
    void Advance(double time);
    void End();
    void Kill();
    void Finish();
    void FinishSilently();

private:
    bool HasLostAll() const;
    void Begin();
    void ReadStart();
    void TakeOver(const TweenState& newest);
    void StartAgain();
    void AdvanceEntries(double time);
    void RunEntries(double time);
    void Write(double time);
    Vec4 ValueAt(float passed) const;
    Vec3 Swing(float passed) const;
    void Call(const Callback<>& callback) const;
    void Silence();

    /// Those of the axes that no newer tween has taken over.
    int _axesLeft = 0;
    int _pass = 0;
    bool _knowsStart = false;
    bool _isFinishing = false;
    bool _isSilent = false;
};

/// All tweens that run by themselves, in the order in which they were made.
class Tweens {
public:
    static Tweens& Current();

    TweenState& Add();
    /// Out of the list and into a sequence; null when it is over or belongs to another one.
    std::unique_ptr<TweenState> Take(const TweenState& tween);
    void Run();

    /// Those that are made meanwhile are passed over.
    template <class F>
    void ForAll(F&& function) {
        const std::size_t count = _all.size();
        for (std::size_t i = 0; i < count; ++i) {
            if (_all[i] && !_all[i]->isOver) function(*_all[i]);
        }
    }

private:
    std::vector<std::unique_ptr<TweenState>> _all;
};
