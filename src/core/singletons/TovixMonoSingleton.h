#pragma once

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/SceneObject.h"
#include "platform/scene/Resources.h"

/// The base of a component that exists once:
///
///     class Jukebox final : public TovixMonoSingleton<Jukebox> {
///         FIELDS(TovixMonoSingleton<Jukebox>)
///     };
///
/// The first one stays. A second one is destroyed with its whole object, so give singletons objects of their own.
/// With the fields as they are here, the instance outlives its scene, and once it is destroyed there is none for the
/// rest of the run. One that is new in each scene has _dontDestroyOnLoad false and _allowBeingDestroyed true.
template <class T>
class TovixMonoSingleton : public Component {
public:
    /// Found in the loaded scenes, copied from the template of the class's name, or made on an object of its own.
    /// Empty once the instance is gone for good. Where none must be made, as in OnDestroy, ask _pExists first.
    static Ref<T> _pInstance();
    static bool _pExists() { return static_cast<bool>(*_instance); }
    static bool _pIsInitialised() { return _pExists() && _hasBeenInitialised; }

    void OnCreate() override;
    void OnDestroy() override;

protected:
    void Initialise() {
        OnInitialise();
        _hasBeenInitialised = true;
    }
    /// Once for each instance. It may come before the component's own OnCreate, when somebody asks for the instance
    /// early.
    virtual void OnInitialise() {}
    /// Asked of the instance when a second one is made. True when it has dealt with the newcomer itself.
    virtual bool OnResolveSingletonConflict(T& /*newcomer*/) { return false; }

    bool _dontDestroyOnLoad = true;
    bool _isAutoInitialise = true;
    bool _allowBeingDestroyed = false;

private:
    static inline PerRun<Ref<T>> _instance;
    static inline PerRun<bool> _hasBeenInitialised;
    static inline PerRun<bool> _hasBeenFinalDestroyed;

    FIELDS(Component, _dontDestroyOnLoad, _isAutoInitialise, _allowBeingDestroyed)
};

template <class T>
Ref<T> TovixMonoSingleton<T>::_pInstance() {
    if (_hasBeenFinalDestroyed) return {};
    if (_pExists()) return _instance;

    Ref<T> instance = ObjectRegistry::Find<T>();
    if (!instance) {
        if (const Ref<SceneObject> original = Resources::Template(ShortTypeName<T>()))
            instance = SceneObject::Copy(*original).template Get<T>();
    }
    if constexpr (!std::is_abstract_v<T>) {
        if (!instance) instance = SceneObject::Make(FullTypeName<T>()).template Add<T>();
    }
    _instance = instance;
    if (instance && !_hasBeenInitialised) {
        TovixMonoSingleton& singleton = *instance;
        if (singleton._isAutoInitialise) {
            singleton.Initialise();
        } else {
            Log::Error(FullTypeName<T>() + " was not initialised before it's instance was accessed!");
        }
    }
    return instance;
}

template <class T>
void TovixMonoSingleton<T>::OnCreate() {
    Component::OnCreate();
    if (_dontDestroyOnLoad) ObjectRegistry::KeepForever(Object());
    const Ref<T> self = static_cast<T*>(this);
    if (!_pExists()) {
        if (_hasBeenFinalDestroyed) return;
        _instance = self;
        if (_isAutoInitialise && !_hasBeenInitialised) Initialise();
    } else if (!(*_instance == self)) {
        TovixMonoSingleton& first = **_instance;
        if (!first.OnResolveSingletonConflict(*self)) SceneObject::Destroy(Object());
    }
}

template <class T>
void TovixMonoSingleton<T>::OnDestroy() {
    if (*_instance == Ref<T>(static_cast<T*>(this))) {
        _instance = Ref<T>();
        _hasBeenFinalDestroyed = !_allowBeingDestroyed;
        _hasBeenInitialised = false;
    }
    Component::OnDestroy();
}
