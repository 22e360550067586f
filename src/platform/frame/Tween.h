#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <type_traits>

#include "platform/base/Colour.h"
#include "platform/base/Ease.h"
#include "platform/base/Maths.h"
#include "platform/frame/Routine.h"
#include "platform/object/Callback.h"
#include "platform/object/SceneObject.h"

template <class Value>
struct CurveOf;
using Curve = CurveOf<float>;
struct TweenState;

enum class Axis : std::uint8_t { X = 1, Y = 2, Z = 4, W = 8, ALPHA = 8, ALL = 15 };
constexpr Axis operator|(Axis a, Axis b) { return static_cast<Axis>(static_cast<int>(a) | static_cast<int>(b)); }

/// A value up to four numbers wide that tweens can move.
struct TweenProperty {
    void (*get)(Referable& target, const void* key, float* numbers) = nullptr;
    void (*set)(Referable& target, const void* key, const float* numbers) = nullptr;
    /// Properties with the same key are the same value, seen in different ways.
    const void* key = nullptr;
    int count = 0;
    bool isRotation = false;
};

namespace detail {

/// Whose tween it is, and whose value moves.
struct TweenHolder {
    Referable* holder;
    const Referable* target;
    bool (*isLeaving)(const Referable& holder);
};

template <class T>
const Referable& TweenTarget(const T& target) {
    if constexpr (requires { requires T::IS_TRANSFORM; }) {
        return target.Object();
    } else {
        return target;
    }
}

template <class T>
TweenHolder HolderOf(T& holder) {
    return {&holder, &TweenTarget(holder), [](const Referable& held) {
                if constexpr (requires { holder.IsMarkedForDestruction(); }) {
                    return static_cast<const T&>(held).IsMarkedForDestruction();
                } else {
                    return false;
                }
            }};
}

}  // namespace detail

/// A movement of a value over time. It begins by itself with the present frame's tweens:
///
///     Tween::Scale(panel, 1, 0.75f).Eased(Ease::OUT_BOUNCE).OnComplete(*this, [this] { _isShowing = true; });
///     Tween::To<&CanvasGroup::Alpha, &CanvasGroup::SetAlpha>(group, 0, 0.5f);
///     Tween::To<&IKControl::_weight>(*this, 1, 0.5f);
///
/// It reads where it starts from when its turn comes, runs while its target is inactive, and ends silently with it.
/// Where two move one value, the newer one writes; the older one runs on unseen to its completion. Completions run
/// once, never inside the call that made the tween. Without another word it moves with OUT_CUBIC, in scaled time.
///
/// Several in a row or together are a Sequence. A Tween is only a handle, to be kept or not. `co_await tween;` waits
/// for its end, however it ends: make the tween in a line of its own first.
class Tween {
public:
    Tween() = default;

    // ---- places, in the world or (LOCAL) within the parent

    enum class Space { WORLD, LOCAL };
    static Tween Move(SceneObject& object, Vec3 to, float seconds, Space space = Space::WORLD);
    static Tween MoveBy(SceneObject& object, Vec3 by, float seconds, Space space = Space::WORLD);
    /// So many units a second, from where the object stands now, without speeding up or slowing down.
    static Tween MoveAtSpeed(SceneObject& object, Vec3 to, float speed);
    /// Hops there; each hop rises so high above the straight way.
    static Tween Jump(SceneObject& object, Vec3 to, float height, int hops, float seconds);
    /// The short way round.
    static Tween Rotate(SceneObject& object, Quat to, float seconds, Space space = Space::WORLD);
    static Tween Rotate(SceneObject& object, Vec3 degrees, float seconds, Space space = Space::WORLD) {
        return Rotate(object, FromEuler(degrees), seconds, space);
    }
    /// Turns until it faces the point, as seen from where it stands when its turn comes.
    static Tween LookAt(SceneObject& object, Vec3 point, float seconds);
    /// About the axes of the space; 360 is a full turn.
    static Tween RotateBy(SceneObject& object, Vec3 degrees, float seconds, Space space = Space::WORLD);
    static Tween Scale(SceneObject& object, Vec3 to, float seconds);
    static Tween Scale(SceneObject& object, float to, float seconds) { return Scale(object, Vec3(to), seconds); }

    /// Swings about the present value, ever less, and ends there. Vibrations are half swings a second; an elasticity of
    /// 0 never swings past the value to the other side.
    static Tween PunchScale(SceneObject& object, Vec3 by, float seconds, int vibrations = 10, float elasticity = 1);
    static Tween PunchRotation(SceneObject& object, Vec3 degrees, float seconds, int vibrations = 10,
                               float elasticity = 1);
    /// Trembles at random about the present value, ever less, and ends there. A randomness of 0 shakes along one line,
    /// 90 in all directions.
    static Tween ShakePosition(SceneObject& object, float strength, float seconds, int vibrations = 10,
                               float randomness = 90);
    static Tween ShakeRotation(SceneObject& object, float degrees, float seconds, int vibrations = 10,
                               float randomness = 90);

    // ---- any other value: a number, a vector, a colour or a Quat

    /// Through a getter and a setter of the target: methods, or lambdas without captures that take the target first.
    template <auto GET, auto SET, class T, class Value>
    static Tween To(T& target, Value to, float seconds);
    /// A member variable.
    template <auto FIELD, class T, class Value>
    static Tween To(T& target, Value to, float seconds);
    /// A registered field by name. Without such a field it logs a line, and the tween is over.
    template <class Value>
    static Tween ToField(Component& target, std::string_view field, Value to, float seconds);

    // ---- how

    Tween& Eased(Ease ease);
    Tween& Eased(const Curve& curve);
    /// Only these axes move, the others are free for whoever writes them: Only(Axis::Y), Only(Axis::ALPHA).
    Tween& Only(Axis axes);
    Tween& After(float seconds);
    static constexpr int FOREVER = -1;
    enum class Loop { RESTART, BACK_AND_FORTH };
    /// So many passes in all; there and back are two.
    Tween& Repeat(int passes, Loop loop = Loop::RESTART);
    /// Frozen game time does not stop it.
    Tween& Unscaled();
    /// KillAll passes it over: for movements of screens, whose ends their flows wait for.
    Tween& IgnoreKillAll();

    /// Calls end with their owner. They may end this tween, and everything else.
    Tween& OnComplete(Callback<> call);
    template <class F>
    Tween& OnComplete(const Owner& owner, F call) {
        return OnComplete(Callback<>(owner, std::move(call)));
    }
    /// After each step.
    Tween& OnUpdate(Callback<> call);
    template <class F>
    Tween& OnUpdate(const Owner& owner, F call) {
        return OnUpdate(Callback<>(owner, std::move(call)));
    }
    /// When it was killed before its end. Not when its target went.
    Tween& OnKill(Callback<> call);

    // ---- its end

    /// Made, and not over yet. False when its completion is called.
    bool IsRunning() const { return static_cast<bool>(_state); }
    /// Stops where it is, without a completion.
    void Kill();
    /// Jumps to its end and completes, inside this call. An endless one stops where it is.
    void Finish();
    /// The same without any calls.
    void FinishSilently();

    /// These end all tweens of a target, and all sequences that it takes part in, and answer how many. An object's
    /// tweens are those of its place, turn and scale. Its components are targets of their own, but for one that says of
    /// itself `static constexpr bool IS_TRANSFORM = true;`: that one is the same target as its object.
    template <class T>
    static int KillAllOf(const T& target) {
        return EndAllOf(detail::TweenTarget(target), End::KILL);
    }
    template <class T>
    static int FinishAllOf(const T& target) {
        return EndAllOf(detail::TweenTarget(target), End::FINISH);
    }
    template <class T>
    static int FinishAllSilentlyOf(const T& target) {
        return EndAllOf(detail::TweenTarget(target), End::FINISH_SILENTLY);
    }
    static int KillAll();
    static int CountRunning();

    auto operator co_await() const {
        return WaitWhile([tween = *this] { return tween.IsRunning(); });
    }

    /// For sequences.
    Ref<TweenState> State() const { return _state; }

protected:
    explicit Tween(TweenState& state);

private:
    enum class End { KILL, FINISH, FINISH_SILENTLY };
    static int EndAllOf(const Referable& target, End end);
    static Tween Make(const detail::TweenHolder& holder, const TweenProperty& property, Vec4 to, float seconds);
    static Tween MakeForField(Component& target, std::string_view field, Vec4 to, int count, float seconds);

    Ref<TweenState> _state;
};

// ---- implementation

namespace detail {

template <class T>
concept TweenNumber = std::is_arithmetic_v<T>;

template <class T>
constexpr int TweenWidth() {
    if constexpr (TweenNumber<T>) {
        return 1;
    } else {
        static_assert(std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3> || std::is_same_v<T, Vec4> ||
                          std::is_same_v<T, Colour> || std::is_same_v<T, Quat>,
                      "tweens move numbers, vectors, colours and turns");
        return static_cast<int>(sizeof(T) / sizeof(float));
    }
}
template <class T>
void ToNumbers(const T& value, float* numbers) {
    if constexpr (TweenNumber<T>) {
        *numbers = static_cast<float>(value);
    } else {
        std::copy_n(reinterpret_cast<const float*>(&value), TweenWidth<T>(), numbers);
    }
}
template <class T>
T FromNumbers(const float* numbers) {
    if constexpr (std::is_integral_v<T>) {
        return SaturatingCast<T>(std::round(*numbers));
    } else if constexpr (TweenNumber<T>) {
        return static_cast<T>(*numbers);
    } else {
        T value;
        std::copy_n(numbers, TweenWidth<T>(), reinterpret_cast<float*>(&value));
        return value;
    }
}

/// One for each pair of getter and setter, whose address tells it from others.
template <auto GET, auto SET, class T>
struct Accessors {
    using Value = std::remove_cvref_t<std::invoke_result_t<decltype(GET), T&>>;
    static void Get(Referable& target, const void*, float* numbers) {
        ToNumbers<Value>(std::invoke(GET, static_cast<T&>(target)), numbers);
    }
    static void Set(Referable& target, const void*, const float* numbers) {
        std::invoke(SET, static_cast<T&>(target), FromNumbers<Value>(numbers));
    }
    static constexpr char KEY = 0;
    static constexpr TweenProperty PROPERTY{&Get, &Set, &KEY, TweenWidth<Value>(), std::is_same_v<Value, Quat>};
};

}  // namespace detail

template <auto GET, auto SET, class T, class Value>
Tween Tween::To(T& target, Value to, float seconds) {
    using Accessors = detail::Accessors<GET, SET, T>;
    using Moved = typename Accessors::Value;
    Vec4 numbers{0};
    detail::ToNumbers<Moved>(static_cast<Moved>(to), &numbers.x);
    return Make(detail::HolderOf(target), Accessors::PROPERTY, numbers, seconds);
}

template <auto FIELD, class T, class Value>
Tween Tween::To(T& target, Value to, float seconds) {
    static_assert(std::is_member_object_pointer_v<decltype(FIELD)>);
    using Moved = std::remove_cvref_t<decltype(target.*FIELD)>;
    return To<FIELD, [](T& holder, Moved value) { holder.*FIELD = value; }>(target, to, seconds);
}

template <class Value>
Tween Tween::ToField(Component& target, std::string_view field, Value to, float seconds) {
    Vec4 numbers{0};
    detail::ToNumbers<Value>(to, &numbers.x);
    return MakeForField(target, field, numbers, detail::TweenWidth<Value>(), seconds);
}
