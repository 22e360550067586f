#pragma once

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/object/Ref.h"
#include "platform/object/TypeName.h"

/// One facade for each type, registered by itself: Facades<ScreenFacade>::Instance().
template <class T>
class Facades {
public:
    /// Replaces the present one. An empty reference clears the entry.
    static void Register(Ref<T> instance) {
        if (instance && *_instance)
            Log::Warning("Overwritten pre-existing singleton reference for " + FullTypeName<T>());
        _instance = instance;
    }
    /// Empty when there is none, or when it has been destroyed. Nothing is made.
    static Ref<T> Instance() { return _instance; }

private:
    static inline PerRun<Ref<T>> _instance;
};
