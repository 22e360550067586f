#pragma once

#include "platform/base/PerRun.h"
#include "screens/ScreenBaseProject.h"

/// The bar along the top of a café.
class ScreenLayerTopMain final : public ScreenBaseProject {
public:
    static Ref<ScreenLayerTopMain> _pInstance() { return _instance; }

    void OnCreate() override;

private:
    static inline PerRun<Ref<ScreenLayerTopMain>> _instance;

    FIELDS(ScreenBaseProject)
};
