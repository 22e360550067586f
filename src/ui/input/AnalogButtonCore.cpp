#include "ui/input/AnalogButtonCore.h"

#include <algorithm>

namespace TovixEngine {

void AnalogButtonCore::Update(bool down, float dt) {
    _buttonDown = down;
    if (down) {
        _currTime = _params._pDownTime() > 0 ? std::min(_currTime + dt / _params._pDownTime(), 1.0f) : 1;
    } else {
        _currTime = _params._pUpTime() > 0 ? std::max(_currTime - dt / _params._pUpTime(), 0.0f) : 0;
    }
}

void AnalogButtonCore::SetFullyUp() {
    _buttonDown = false;
    _currTime = 0;
}

float AnalogButtonCore::_pValue() const {
    return (_buttonDown ? _params._pDownCurve() : _params._pUpCurve()).At(_currTime);
}

}  // namespace TovixEngine
