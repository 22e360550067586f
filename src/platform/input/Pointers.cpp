#include "platform/input/Pointers.h"

#include <algorithm>
#include <memory>

#include "platform/base/PerRun.h"
#include "platform/input/Input.h"
#include "platform/input/Screen.h"
#include "platform/input/TouchSource.h"
#include "platform/object/Component.h"
#include "platform/object/SceneObject.h"

namespace {
/// What one touch is about.
struct Press {
    long long id = 0;
    PointerEvent event;
    Ref<SceneObject> pressed, dragged;
    /// Those that were told that the touch is over them.
    std::vector<Ref<SceneObject>> entered;
    bool isOver = false;
};
struct PointerState {
    std::vector<HitTester*> testers[2];
    /// Shared, since a hook may switch pointers off, and so end the press that it belongs to.
    std::vector<std::shared_ptr<Press>> presses;
    Ref<TouchSource> source;
    bool isEnabled = true;
};
PerRun<PointerState> pointers;

std::vector<Touch> TouchesOfThisFrame() {
    const Ref<TouchSource> source = pointers->source;
    if (!source) return Input::Touches();
    std::vector<Touch> touches;
    for (int i = 0, count = source->TouchCount(); i < count; ++i) touches.push_back(source->GetTouch(i));
    return touches;
}

using HookCall = void (Component::*)(const PointerEvent&);

bool HasHook(const SceneObject& object, bool Component::Traits::*kind) {
    return std::any_of(object.Components().begin(), object.Components().end(), [&](const auto& component) {
        return component->ClassTraits().*kind && component->IsActiveAndEnabled() &&
               !component->IsMarkedForDestruction();
    });
}

Ref<SceneObject> Nearest(const Ref<SceneObject>& from, bool Component::Traits::*kind) {
    for (SceneObject* object = from.Get(); object; object = object->Parent().Get()) {
        if (HasHook(*object, kind)) return object;
    }
    return {};
}

void Call(const Ref<SceneObject>& target, HookCall hook, const PointerEvent& event) {
    if (!target || target->IsMarkedForDestruction()) return;
    std::vector<Ref<Component>> components;
    for (const auto& component : target->Components()) {
        if (component->ClassTraits().hasPointerHooks && component->IsActiveAndEnabled())
            components.push_back(component.get());
    }
    for (const Ref<Component>& component : components) {
        if (!component || component->IsMarkedForDestruction() || !component->IsActiveAndEnabled()) continue;
        Guarded(*component, [&] {
            component->EnsureStarted();
            (*component.*hook)(event);
        });
    }
}

void Enter(Press& press, const HitTester::Hits& hits) {
    std::vector<Ref<SceneObject>> now = hits.passed;
    if (const Ref<SceneObject> taken = Nearest(hits.object, &Component::Traits::hasPointerHooks)) now.push_back(taken);
    const std::vector<Ref<SceneObject>> before = std::exchange(press.entered, now);
    const auto isIn = [](const std::vector<Ref<SceneObject>>& list, const Ref<SceneObject>& object) {
        return std::find(list.begin(), list.end(), object) != list.end();
    };
    for (const Ref<SceneObject>& object : before) {
        if (!isIn(now, object)) Call(object, &Component::OnPointerExit, press.event);
    }
    for (const Ref<SceneObject>& object : now) {
        if (!isIn(before, object)) Call(object, &Component::OnPointerEnter, press.event);
    }
}

void Begin(Press& press, const HitTester::Hits& hits) {
    press.pressed = Nearest(hits.object, &Component::Traits::hasPointerHooks);
    press.dragged = Nearest(hits.object, &Component::Traits::hasDragHooks);
    press.event.pressed = press.pressed;
    Call(press.pressed, &Component::OnPointerDown, press.event);
    if (!press.isOver) Call(press.dragged, &Component::OnDragReady, press.event);
}

void Drag(Press& press) {
    PointerEvent& event = press.event;
    if (!event.isDragging) {
        const bool isFar = glm::distance(event.position, event.pressPosition) >= Pointers::DragThreshold();
        if (!isFar || !press.dragged) return;
        event.isDragging = true;
        if (press.pressed != press.dragged) Call(std::exchange(press.pressed, {}), &Component::OnPointerUp, event);
        Call(press.dragged, &Component::OnDragStart, event);
    }
    if (!press.isOver) Call(press.dragged, &Component::OnDrag, event);
}

void End(Press& press, const HitTester::Hits& hits, bool canClick) {
    press.isOver = true;
    const PointerEvent& event = press.event;
    const Ref<SceneObject> pressed = press.pressed;
    const bool isOnSame = pressed && Nearest(hits.object, &Component::Traits::hasPointerHooks) == pressed;
    Call(pressed, &Component::OnPointerUp, event);
    if (canClick && isOnSame && !event.isDragging) Call(pressed, &Component::OnPointerClick, event);
    if (event.isDragging) Call(press.dragged, &Component::OnDragEnd, event);
    Enter(press, {});
}
}  // namespace

void Pointers::Add(HitTester& tester, Place place) { pointers->testers[static_cast<int>(place)].push_back(&tester); }

void Pointers::Remove(HitTester& tester) {
    for (auto& testers : pointers->testers) std::erase(testers, &tester);
}

HitTester::Hits Pointers::HitTest(Vec2 position) {
    HitTester::Hits all;
    for (const auto& testers : pointers->testers) {
        for (HitTester* tester : testers) {
            HitTester::Hits hits = tester->HitTest(position);
            all.passed.insert(all.passed.end(), hits.passed.begin(), hits.passed.end());
            if (!hits.object) continue;
            all.object = hits.object;
            all.worldPosition = hits.worldPosition;
            return all;
        }
    }
    return all;
}

float Pointers::DragThreshold() { return glm::max(4.0f, Screen::Size().x * 0.012f); }

void Pointers::UseSource(TouchSource& source) { pointers->source = source; }

bool Pointers::IsEnabled() { return pointers->isEnabled; }

void Pointers::SetEnabled(bool isEnabled) {
    pointers->isEnabled = isEnabled;
    if (isEnabled) return;
    const auto open = std::exchange(pointers->presses, {});
    for (const std::shared_ptr<Press>& press : open) End(*press, {}, false);
}

void Pointers::Dispatch() {
    PointerState& state = *pointers;
    for (const Touch& touch : TouchesOfThisFrame()) {
        if (!state.isEnabled) return;  // by one of the hooks
        const auto isSame = [&](const std::shared_ptr<Press>& press) { return press->id == touch.id; };
        const auto found = std::find_if(state.presses.begin(), state.presses.end(), isSame);
        const bool isNew = touch.phase == Touch::Phase::BEGAN;
        // A touch that was already there when pointers were switched on again presses nothing.
        if (found == state.presses.end() && !isNew) continue;
        const std::shared_ptr<Press> press = isNew ? std::make_shared<Press>() : *found;
        press->id = touch.id;
        if (isNew) state.presses.push_back(press);

        const HitTester::Hits hits = HitTest(touch.position);
        PointerEvent& event = press->event;
        event.pointer = touch.id;
        event.position = touch.position;
        event.delta = touch.delta;
        event.pressPosition = touch.start;
        event.over = hits.object;
        event.worldPosition = hits.worldPosition;

        Enter(*press, hits);
        if (isNew && !press->isOver) Begin(*press, hits);
        if (touch.delta != Vec2(0) && !press->isOver) Drag(*press);
        if (touch.phase == Touch::Phase::ENDED && !press->isOver) {
            std::erase(state.presses, press);
            End(*press, hits, true);
        }
    }
}
