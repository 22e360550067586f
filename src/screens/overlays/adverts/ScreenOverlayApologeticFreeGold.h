#pragma once

#include "platform/base/PerRun.h"
#include "screens/ScreenBaseProject.h"

/// Gold for a player who was sent back to the first café.
class ScreenOverlayApologeticFreeGold final : public ScreenBaseProject {
public:
    static Ref<ScreenOverlayApologeticFreeGold> _pInstance() { return _instance; }

    void OnCreate() override;

private:
    static inline PerRun<Ref<ScreenOverlayApologeticFreeGold>> _instance;

    FIELDS(ScreenBaseProject)
};
