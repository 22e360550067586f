#include "ui/input/OverridableInput.h"

#include "platform/object/Registration.h"

namespace TovixEngine {

REGISTER(OverridableInput)

int OverridableInput::TouchCount() {
    return _getTouchCountOverride ? _getTouchCountOverride() : TouchSource::TouchCount();
}

Touch OverridableInput::GetTouch(int index) {
    // A copy, since an override may remove itself.
    const auto function = _getTouchOverride;
    return function ? function(index) : TouchSource::GetTouch(index);
}

}  // namespace TovixEngine
