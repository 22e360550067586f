#pragma once

#include "platform/object/Ref.h"

namespace TovixEngine {

/// Holds the first instance that it is given, until that one is taken back.
template <class T>
class Singleton {
public:
    Ref<T> _pInstance() const { return _instance; }
    /// An empty reference clears the holder.
    void _pInstance(Ref<T> instance) {
        if (IsSet(instance)) {
            Set(instance);
        } else {
            Unset(_instance);
        }
    }
    /// Also when the instance has been destroyed meanwhile.
    bool _pExists() const { return IsSet(_instance); }

    bool Set(Ref<T> instance) { return Set(*this, instance); }
    bool Unset(Ref<T> instance) { return Unset(*this, instance); }

    /// False when the holder has one already, or when there is nothing to hold.
    static bool Set(Singleton& holder, Ref<T> instance) {
        if (!IsSet(instance) || holder._pExists()) return false;
        holder._instance = instance;
        return true;
    }
    /// Only what is held can be taken back.
    static bool Unset(Singleton& holder, Ref<T> instance) {
        if (!IsSet(instance) || !(instance == holder._instance)) return false;
        holder._instance = {};
        return true;
    }

private:
    static bool IsSet(const Ref<T>& instance) { return !(instance == Ref<T>()); }

    Ref<T> _instance;
};

}  // namespace TovixEngine
