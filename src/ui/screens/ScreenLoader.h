#pragma once

#include <vector>

#include "core/startup/InitialisationObject.h"

class ScreenBase;

/// A screen that a scene brings along.
struct ScreenLoaderInfo {
    Ref<ScreenBase> screenBase;
    bool immediatelyShowOnLoad = false;
    RECORD(screenBase, immediatelyShowOnLoad)
};

/// The start-up job that makes the screens of a scene, one a frame, and shows the first one that is marked for it.
/// Destroyed with its scene, it takes the screens along.
class ScreenLoader final : public InitialisationObject {
public:
    void LoadScreens();

    void OnCreate() override;
    void OnUpdate() override;
    void OnDestroy() override;

protected:
    void startInitialising() override;

private:
    bool dontDestroyOnLoad = true;
    std::vector<ScreenLoaderInfo> screensToLoad;
    std::vector<Ref<ScreenBase>> _made;
    std::size_t _currentScreenLoad = 0;
    std::size_t _numScreensToLoad = 0;
    bool _isLoading = false;

    FIELDS(InitialisationObject, dontDestroyOnLoad, screensToLoad)
};
