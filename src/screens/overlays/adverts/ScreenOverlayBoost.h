#pragma once

#include "platform/base/PerRun.h"
#include "screens/ScreenBaseProject.h"

/// Offers double earnings for an advert.
class ScreenOverlayBoost final : public ScreenBaseProject {
public:
    static Ref<ScreenOverlayBoost> _pInstance() { return _instance; }

    void OnCreate() override;

private:
    static inline PerRun<Ref<ScreenOverlayBoost>> _instance;

    FIELDS(ScreenBaseProject)
};
