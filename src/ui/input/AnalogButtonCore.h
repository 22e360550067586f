#pragma once

#include "ui/input/AnalogButtonParams.h"

namespace TovixEngine {

/// The timing of an analog button, without an object.
class AnalogButtonCore {
public:
    void SetParams(const AnalogButtonParams& params) { _params.CopyFrom(params); }
    void Update(bool down, float dt);
    void SetFullyUp();
    float _pValue() const;

private:
    AnalogButtonParams _params;
    bool _buttonDown = false;
    /// From 0, fully up, to 1.
    float _currTime = 0;
};

}  // namespace TovixEngine
