#pragma once

#include <vector>

#include "platform/object/Component.h"

/// Components that move at present; those at rest cost nothing. T has a flag _isListed, and a Step that answers whether
/// it goes on.
template <class T>
class StepList {
public:
    void Add(T& component) {
        if (component._isListed) return;
        component._isListed = true;
        _all.push_back(component);
    }
    void Run() {
        const std::size_t count = _all.size();
        for (std::size_t i = 0; i < count; ++i) {
            const Ref<T> component = _all[i];
            if (!component) continue;
            bool goesOn = false;
            Guarded(*component, [&] { goesOn = component->Step(); });
            if (component && !goesOn) {
                component->_isListed = false;
                _all[i] = {};
            }
        }
        std::erase_if(_all, [](const Ref<T>& component) { return !component; });
    }

private:
    std::vector<Ref<T>> _all;
};
