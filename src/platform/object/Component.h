#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <type_traits>

#include "platform/base/Maths.h"
#include "platform/object/ClassRegistry.h"
#include "platform/object/Hooks.h"
#include "platform/object/PointerEvent.h"
#include "platform/object/Ref.h"

class Routine;
class SceneObject;

/// The base of everything that an object can do or show.
///
/// A component costs nothing for hooks that it does not override. An override calls its base first. What leaves a hook
/// as an exception is logged, and the frame goes on.
class Component : public Referable {
public:
    ~Component() override;

    SceneObject& Object() const { return *_object; }
    /// The object's name.
    const std::string& Name() const;
    /// "Door/Doorbell": for log lines.
    std::string Description() const;

    bool IsEnabled() const { return _isEnabled; }
    void SetEnabled(bool isEnabled);
    /// Enabled, and its object is active together with all above it.
    bool IsActiveAndEnabled() const { return _isOn; }

    /// The first one on the same object, of this class or a derived one, or of an interface.
    template <class T>
    Ref<T> Get() const;

    Vec3 Position() const;
    void SetPosition(Vec3 position);

    /// Runs the routine up to its first wait. It ends with this component, and when the object is switched off.
    /// On an inactive object it logs an error and does nothing. A stopped routine goes on where it was.
    Routine StartRoutine(Routine routine);
    void StopAllRoutines();

    // ---- hooks

    /// Once, when the component is made on an active object, or when that is first switched on.
    virtual void OnCreate() {}
    virtual void OnEnable() {}
    /// Once, before whichever frame, pointer or GUI hook comes first.
    virtual void OnStart() {}
    virtual void OnFixedUpdate() {}
    virtual void OnUpdate() {}
    /// After all updates, routines, tweens and clips. Classes with a lower LATE_ORDER come first.
    virtual void OnLateUpdate() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    virtual void OnAppPause(bool /*isPaused*/) {}
    virtual void OnAppFocus(bool /*hasFocus*/) {}
    virtual void OnAppQuit() {}
    virtual void OnGui() {}

    /// The pointer hooks come to the topmost thing under the touch that has any of them, or to the nearest object above
    /// it.
    virtual void OnPointerEnter(const PointerEvent&) {}
    virtual void OnPointerExit(const PointerEvent&) {}
    virtual void OnPointerDown(const PointerEvent&) {}
    /// To what was pressed, wherever the touch is by now.
    virtual void OnPointerUp(const PointerEvent&) {}
    /// Down and up on the same thing, without a drag in between.
    virtual void OnPointerClick(const PointerEvent&) {}
    /// The touch went down and may become a drag.
    virtual void OnDragReady(const PointerEvent&) {}
    virtual void OnDragStart(const PointerEvent&) {}
    virtual void OnDrag(const PointerEvent&) {}
    virtual void OnDragEnd(const PointerEvent&) {}

    /// A clip or a tool wrote a registered field past its setter.
    virtual void OnFieldsChanged() {}

    /// Places among the components of other classes; override by declaring the same name. Lower comes first.
    static constexpr int UPDATE_ORDER = 0;
    static constexpr int LATE_ORDER = 0;

    /// Which hooks the class overrides.
    struct Traits {
        std::uint16_t hooks = 0;
        bool hasPointerHooks = false;
        bool hasDragHooks = false;
        int updateOrder = 0;
        int lateOrder = 0;
        bool Has(Hook hook) const { return hooks & (1u << static_cast<int>(hook)); }
    };
    template <class T>
    static const Traits& TraitsOf();
    const Traits& ClassTraits() const { return *_traits; }

    /// Calls OnStart when that has not happened yet; for whoever calls a pointer hook.
    void EnsureStarted();
    bool IsMarkedForDestruction() const { return _isMarked; }

    FIELDS_ROOT()

private:
    friend class SceneObject;
    friend class HookList;
    friend class ObjectRegistry;

    void Create();
    void SwitchOn();
    void SwitchOff();
    void LeaveHookLists();

    SceneObject* _object = nullptr;
    const Traits* _traits = nullptr;
    std::array<std::uint32_t, static_cast<int>(Hook::COUNT)> _places{};  // in the hook lists, plus one; 0 = not listed
    bool _isEnabled = true;
    bool _isOn = false;
    bool _isCreated = false;
    bool _isStarted = false;
    bool _isMarked = false;
};

/// Calls a function for a component and logs what it throws, with the component. Answers whether it came through.
template <class F>
bool Guarded(const Component& component, F&& function) {
    try {
        function();
        return true;
    } catch (...) {
        LogCaughtException(component.Description());
        return false;
    }
}

// A hook is overridden when the class's own member is not Component's any more. An override that is private cannot be
// named here, and that, too, says that there is one.
#define HOOK_IS_PLAIN(NAME, ...) \
    requires { requires std::is_same_v<decltype(&T::NAME), void (Component::*)(__VA_ARGS__)>; }

template <class T>
const Component::Traits& Component::TraitsOf() {
    static constexpr Traits traits = [] {
        constexpr auto bit = [](Hook hook) { return static_cast<std::uint16_t>(1u << static_cast<int>(hook)); };
        Traits all;
        if constexpr (!HOOK_IS_PLAIN(OnFixedUpdate)) all.hooks |= bit(Hook::FIXED_UPDATE);
        if constexpr (!HOOK_IS_PLAIN(OnUpdate)) all.hooks |= bit(Hook::UPDATE);
        if constexpr (!HOOK_IS_PLAIN(OnLateUpdate)) all.hooks |= bit(Hook::LATE_UPDATE);
        if constexpr (!HOOK_IS_PLAIN(OnGui)) all.hooks |= bit(Hook::GUI);
        all.hasDragHooks =
            !HOOK_IS_PLAIN(OnDragReady, const PointerEvent&) || !HOOK_IS_PLAIN(OnDragStart, const PointerEvent&) ||
            !HOOK_IS_PLAIN(OnDrag, const PointerEvent&) || !HOOK_IS_PLAIN(OnDragEnd, const PointerEvent&);
        all.hasPointerHooks =
            all.hasDragHooks || !HOOK_IS_PLAIN(OnPointerEnter, const PointerEvent&) ||
            !HOOK_IS_PLAIN(OnPointerExit, const PointerEvent&) || !HOOK_IS_PLAIN(OnPointerDown, const PointerEvent&) ||
            !HOOK_IS_PLAIN(OnPointerUp, const PointerEvent&) || !HOOK_IS_PLAIN(OnPointerClick, const PointerEvent&);
        all.updateOrder = T::UPDATE_ORDER;
        all.lateOrder = T::LATE_ORDER;
        return all;
    }();
    return traits;
}
