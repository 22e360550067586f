#pragma once

#include "platform/frame/Curve.h"
#include "platform/object/ClassRegistry.h"

namespace TovixEngine {

/// How long an analog button takes to go down and to come up, in seconds, and its value on the way. Both curves run
/// from 0, fully up, to 1, fully down.
class AnalogButtonParams {
public:
    float _pDownTime() const { return _downTime; }
    void _pDownTime(float seconds) { _downTime = seconds; }
    float _pUpTime() const { return _upTime; }
    void _pUpTime(float seconds) { _upTime = seconds; }
    Curve& _pDownCurve() { return _downCurve; }
    const Curve& _pDownCurve() const { return _downCurve; }
    Curve& _pUpCurve() { return _upCurve; }
    const Curve& _pUpCurve() const { return _upCurve; }
    void CopyFrom(const AnalogButtonParams& source) { *this = source; }

    RECORD(_downTime, _downCurve, _upTime, _upCurve)

private:
    float _downTime = 0;
    Curve _downCurve;
    float _upTime = 0;
    Curve _upCurve;
};

}  // namespace TovixEngine
