#pragma once

#include <functional>

#include "core/singletons/WithInstance.h"
#include "platform/input/TouchSource.h"

namespace TovixEngine {

/// Lets code feed the interface touches that nobody made. Without overrides the real ones pass through.
class OverridableInput final : public WithInstance<OverridableInput, TouchSource> {
public:
    void _pGetTouchCountOverride(std::function<int()> function) { _getTouchCountOverride = std::move(function); }
    void _pGetTouchOverride(std::function<Touch(int)> function) { _getTouchOverride = std::move(function); }

    int TouchCount() override;
    Touch GetTouch(int index) override;

private:
    std::function<int()> _getTouchCountOverride;
    std::function<Touch(int)> _getTouchOverride;

    FIELDS(Component)
};

}  // namespace TovixEngine
