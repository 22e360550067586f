#pragma once

#include "core/singletons/TovixScriptableObjectReference.h"
#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/object/DataAsset.h"
#include "platform/scene/Resources.h"

/// The base of a data asset that exists once: the file of its class's name, or the one that the scene's
/// TovixScriptableObjectReference lists.
template <class T>
class TovixScriptableSingleton : public DataAsset {
public:
    /// When there is none, a fresh one without data, and a warning.
    static Ref<T> _pInstance();
    static bool _pExists() { return static_cast<bool>(*_instance); }

protected:
    /// Before anybody gets the instance.
    virtual void Initialise() {}

private:
    static inline PerRun<Ref<T>> _instance;

    FIELDS(DataAsset)
};

template <class T>
Ref<T> TovixScriptableSingleton<T>::_pInstance() {
    if (_pExists()) return _instance;
    Ref<T> instance = Resources::Asset<T>(ShortTypeName<T>());
    if (!instance) instance = TovixScriptableObjectReference::GetScriptableObject<T>();
    if (!instance) {
        Log::Warning("TovixScriptableSingleton instance of type [" + FullTypeName<T>() +
                     "] couldn't be found. Does it exist? Is it in a Resources folder, or has it been added to the "
                     "TovixScriptableObjectReference?");
        instance = Resources::NewAsset<T>(ShortTypeName<T>());
    }
    _instance = instance;
    static_cast<TovixScriptableSingleton&>(*instance).Initialise();
    return instance;
}
