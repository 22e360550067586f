#pragma once

#include "platform/base/PerRun.h"
#include "screens/ScreenBaseProject.h"

class Image;
class RichText;

/// What a café shows, with the top bar and the HUD as its layers. A splash covers the café while it gets going.
class ScreenCafeRoot final : public ScreenBaseProject {
public:
    static Ref<ScreenCafeRoot> _pInstance() { return _instance; }
    bool _pIsShowingLoadingScreen() const;

    void OnNewScreensRegistered() override;
    void OnCreate() override;
    void OnUpdate() override;

protected:
    void OnShowScreen() override;
    void OnExitScreen() override;

private:
    static constexpr float LOADING_SCREEN_DISPLAY_TIME = 3;

    static inline PerRun<Ref<ScreenCafeRoot>> _instance;

    void UpdateLoadingScreen();

    Ref<CanvasGroup> _splashLoadCanvasGroup;
    Ref<SceneObject> _spinner;
    Ref<Image> _imgLogo, _imgLoadingBg;
    Ref<RichText> _versionText;
    float _loadingScreenStartShowTime = 0;

    FIELDS(ScreenBaseProject, _splashLoadCanvasGroup, _spinner, _imgLogo, _imgLoadingBg, _versionText)
};
