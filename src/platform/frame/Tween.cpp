#include "platform/frame/Tween.h"

#include <algorithm>
#include <stdexcept>

#include "platform/base/Log.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/frame/Curve.h"
#include "platform/frame/TweenState.h"
#include "platform/object/ValueType.h"

namespace {
char placeKey, turnKey, sizeKey;

template <auto GET, auto SET>
TweenProperty Of(const char& key) {
    TweenProperty property = detail::Accessors<GET, SET, SceneObject>::PROPERTY;
    property.key = &key;
    return property;
}
const TweenProperty& Place(Tween::Space space) {
    static const TweenProperty world = Of<&SceneObject::Position, &SceneObject::SetPosition>(placeKey);
    static const TweenProperty local = Of<&SceneObject::LocalPosition, &SceneObject::SetLocalPosition>(placeKey);
    return space == Tween::Space::WORLD ? world : local;
}
const TweenProperty& Turning(Tween::Space space) {
    static const TweenProperty world = Of<&SceneObject::Rotation, &SceneObject::SetRotation>(turnKey);
    static const TweenProperty local = Of<&SceneObject::LocalRotation, &SceneObject::SetLocalRotation>(turnKey);
    return space == Tween::Space::WORLD ? world : local;
}
const TweenProperty& Size() {
    static const TweenProperty size = Of<&SceneObject::LocalScale, &SceneObject::SetLocalScale>(sizeKey);
    return size;
}

void GetField(Referable& holder, const void* key, float* numbers) {
    const auto& field = *static_cast<const FieldInfo*>(key);
    field.type->GetNumbers(field.address(&holder), numbers);
}
void SetField(Referable& holder, const void* key, const float* numbers) {
    const auto& field = *static_cast<const FieldInfo*>(key);
    Vec4 present{0};
    GetField(holder, key, &present.x);
    if (std::equal(numbers, numbers + field.type->NumberCount(), &present.x)) return;
    field.type->SetNumbers(field.address(&holder), numbers);
    static_cast<Component&>(holder).OnFieldsChanged();
}

Tween Swinging(Tween tween, TweenState::Shape shape, int vibrations, float looseness) {
    const Ref<TweenState> state = tween.State();
    state->shape = shape;
    state->swings = vibrations;
    state->looseness = looseness;
    state->seed = Random::Bits();
    return tween;
}
}  // namespace

Tween::Tween(TweenState& state) : _state(state) {}

Tween Tween::Make(const detail::TweenHolder& holder, const TweenProperty& property, Vec4 to, float seconds) {
    TweenState& state = Tweens::Current().Add();
    state.holder = holder.holder;
    state.target = holder.target;
    state.isLeaving = holder.isLeaving;
    state.property = property;
    state.to = to;
    state.seconds = std::max(seconds, 0.0f);
    return Tween(state);
}

Tween Tween::MakeForField(Component& target, std::string_view name, Vec4 to, int count, float seconds) {
    const ClassInfo* info = ClassInfo::Of(target);
    const FieldInfo* field = info ? info->Field(name) : nullptr;
    if (!field || field->type->NumberCount() != count) {
        Log::Error(fmt::format("{} has no field {} of {} numbers to move", target.Description(), name, count));
        return {};
    }
    return Make(detail::HolderOf(target), {&GetField, &SetField, field}, to, seconds);
}

// ---- places

Tween Tween::Move(SceneObject& object, Vec3 to, float seconds, Space space) {
    return Make(detail::HolderOf(object), Place(space), Vec4(to, 0), seconds);
}

Tween Tween::MoveBy(SceneObject& object, Vec3 by, float seconds, Space space) {
    const Tween tween = Move(object, by, seconds, space);
    tween._state->shape = TweenState::Shape::BY;
    return tween;
}

Tween Tween::MoveAtSpeed(SceneObject& object, Vec3 to, float speed) {
    return Move(object, to, speed > 0 ? glm::distance(object.Position(), to) / speed : 0).Eased(Ease::LINEAR);
}

Tween Tween::Jump(SceneObject& object, Vec3 to, float height, int hops, float seconds) {
    const Tween tween = Move(object, to, seconds);
    tween._state->shape = TweenState::Shape::JUMP;
    tween._state->height = height;
    tween._state->swings = std::max(hops, 1);
    return tween;
}

Tween Tween::Rotate(SceneObject& object, Quat to, float seconds, Space space) {
    Vec4 numbers;
    detail::ToNumbers(to, &numbers.x);
    return Make(detail::HolderOf(object), Turning(space), numbers, seconds);
}

Tween Tween::LookAt(SceneObject& object, Vec3 point, float seconds) {
    const Tween tween = Make(detail::HolderOf(object), Turning(Space::WORLD), Vec4(point, 0), seconds);
    tween._state->shape = TweenState::Shape::LOOK_AT;
    return tween;
}

Tween Tween::RotateBy(SceneObject& object, Vec3 degrees, float seconds, Space space) {
    const Tween tween = Make(detail::HolderOf(object), Turning(space), Vec4(degrees, 0), seconds);
    tween._state->shape = TweenState::Shape::BY;
    return tween;
}

Tween Tween::Scale(SceneObject& object, Vec3 to, float seconds) {
    return Make(detail::HolderOf(object), Size(), Vec4(to, 0), seconds);
}

Tween Tween::PunchScale(SceneObject& object, Vec3 by, float seconds, int vibrations, float elasticity) {
    return Swinging(Scale(object, by, seconds), TweenState::Shape::PUNCH, vibrations, elasticity);
}

Tween Tween::PunchRotation(SceneObject& object, Vec3 degrees, float seconds, int vibrations, float elasticity) {
    return Swinging(RotateBy(object, degrees, seconds, Space::LOCAL), TweenState::Shape::PUNCH, vibrations, elasticity);
}

Tween Tween::ShakePosition(SceneObject& object, float strength, float seconds, int vibrations, float randomness) {
    return Swinging(Move(object, Vec3(strength), seconds, Space::LOCAL), TweenState::Shape::SHAKE, vibrations,
                    randomness);
}

Tween Tween::ShakeRotation(SceneObject& object, float degrees, float seconds, int vibrations, float randomness) {
    return Swinging(RotateBy(object, Vec3(degrees), seconds, Space::LOCAL), TweenState::Shape::SHAKE, vibrations,
                    randomness);
}

// ---- how

Tween& Tween::Eased(Ease ease) {
    if (TweenState* state = _state.Get()) {
        state->ease = ease;
        state->curve.reset();
    }
    return *this;
}

Tween& Tween::Eased(const Curve& curve) {
    if (TweenState* state = _state.Get()) state->curve = std::make_unique<Curve>(curve);
    return *this;
}

Tween& Tween::Only(Axis axes) {
    if (TweenState* state = _state.Get()) state->axes = static_cast<int>(axes);
    return *this;
}

Tween& Tween::After(float seconds) {
    if (TweenState* state = _state.Get()) state->delay = std::max(seconds, 0.0f);
    return *this;
}

Tween& Tween::Repeat(int passes, Loop loop) {
    TweenState* state = _state.Get();
    if (!state) return *this;
    if (loop == Loop::BACK_AND_FORTH && !state->MovesValue()) throw std::logic_error("a sequence cannot run backwards");
    state->passes = passes == FOREVER ? FOREVER : std::max(passes, 1);
    state->isBackAndForth = loop == Loop::BACK_AND_FORTH;
    return *this;
}

Tween& Tween::Unscaled() {
    if (TweenState* state = _state.Get()) {
        state->isUnscaled = true;
        state->startedAt = Clock::UnscaledTime();
    }
    return *this;
}

Tween& Tween::IgnoreKillAll() {
    if (TweenState* state = _state.Get()) state->ignoresKillAll = true;
    return *this;
}

Tween& Tween::OnComplete(Callback<> call) {
    if (TweenState* state = _state.Get()) state->onComplete = std::move(call);
    return *this;
}

Tween& Tween::OnUpdate(Callback<> call) {
    if (TweenState* state = _state.Get()) state->onUpdate = std::move(call);
    return *this;
}

Tween& Tween::OnKill(Callback<> call) {
    if (TweenState* state = _state.Get()) state->onKill = std::move(call);
    return *this;
}

// ---- its end

void Tween::Kill() {
    if (TweenState* state = _state.Get()) state->Kill();
}

void Tween::Finish() {
    if (TweenState* state = _state.Get()) state->Finish();
}

void Tween::FinishSilently() {
    if (TweenState* state = _state.Get()) state->FinishSilently();
}

int Tween::EndAllOf(const Referable& target, End end) {
    int count = 0;
    Tweens::Current().ForAll([&](TweenState& state) {
        if (!state.Concerns(target)) return;
        ++count;
        if (end == End::KILL) {
            state.Kill();
        } else if (end == End::FINISH) {
            state.Finish();
        } else {
            state.FinishSilently();
        }
    });
    return count;
}

int Tween::KillAll() {
    int count = 0;
    Tweens::Current().ForAll([&](TweenState& state) {
        if (state.ignoresKillAll) return;
        ++count;
        state.Kill();
    });
    return count;
}

int Tween::CountRunning() {
    int count = 0;
    Tweens::Current().ForAll([&](TweenState&) { ++count; });
    return count;
}
