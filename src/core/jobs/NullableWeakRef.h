#pragma once

#include <memory>

/// Knows an object without keeping it alive.
template <class T>
class NullableWeakRef {
public:
    /// Empty when nothing was set, and once the object has gone.
    std::shared_ptr<T> _pTarget() const { return _ref.lock(); }
    void _pTarget(const std::shared_ptr<T>& target) { _ref = target; }

private:
    std::weak_ptr<T> _ref;
};
