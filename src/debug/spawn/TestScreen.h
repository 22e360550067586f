#pragma once

#include "platform/base/PerRun.h"
#include "platform/object/Component.h"

class RichText;

/// Tells how many figures SpawnTest has made, and the frame rate.
class TestScreen final : public Component {
public:
    static inline PerRun<int> _units;

    void OnUpdate() override;

private:
    static constexpr float REFRESH_SECONDS = 0.2f;

    Ref<RichText> _unitCount, _fpsCount;
    float _freshTimer = 0;
    double _lastPictureTime = 0;
    int avgFrameRate = 0;

    FIELDS(Component, _unitCount, _fpsCount)
};
