#pragma once

#include "platform/base/PerRun.h"
#include "screens/ScreenBaseProject.h"

/// The counter at the lower edge of a café's screen, and the buttons at its sides.
class ScreenLayerMainHUD final : public ScreenBaseProject {
public:
    static Ref<ScreenLayerMainHUD> _pInstance() { return _instance; }

    void OnBtnSettingsPressed();
    void PlayHapticAndAudio();

    void OnCreate() override;

private:
    static inline PerRun<Ref<ScreenLayerMainHUD>> _instance;

    void OnSlideStart() { _isDisabled = true; }
    void OnSlideFinish() { _isDisabled = false; }

    /// A panel slides over the screen: buttons wait.
    bool _isDisabled = false;

    FIELDS(ScreenBaseProject)
    HANDLERS(OnBtnSettingsPressed, PlayHapticAndAudio)
};
