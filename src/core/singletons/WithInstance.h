#pragma once

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"

/// Which one the game knows when there are several.
enum class KeepInstance { FIRST, LAST };

/// Goes between a component and its base, and makes it known by its class from its OnCreate to its OnDestroy:
///
///     class Kitchen final : public WithInstance<Kitchen, KitchenBase> {
///         FIELDS(KitchenBase, _stoves)
///     };
///
/// Where the class has these two hooks itself, they call WithInstance::OnCreate() and WithInstance::OnDestroy(), which
/// call the base's. Nothing is made by asking: for that there is TovixMonoSingleton.
template <class T, class Base = Component, KeepInstance KEPT = KeepInstance::FIRST>
class WithInstance : public Base {
public:
    using Base::Base;

    static Ref<T> _pInstance() { return _instance; }
    static bool _pExists() { return static_cast<bool>(*_instance); }

    void OnCreate() override {
        // First, so that the base's hook can already ask for it.
        if (KEPT == KeepInstance::LAST || !_pExists()) _instance = static_cast<T*>(this);
        Base::OnCreate();
    }
    void OnDestroy() override {
        Base::OnDestroy();
        if (IsInstance()) _instance = nullptr;
    }

protected:
    /// False for one too many.
    bool IsInstance() const { return _instance->Get() == this; }

private:
    static inline PerRun<Ref<T>> _instance;
};
