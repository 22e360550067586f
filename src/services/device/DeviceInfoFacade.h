#pragma once

#include "core/startup/InitialisationObject.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"

/// Phone, tablet or desktop. The game counts as mobile wherever it runs, and is on a phone until this job has run.
class DeviceInfoFacade final : public InitialisationObject {
public:
    static inline PerRun<Event<>> _pOnIsMobileChanged;
    static inline PerRun<Event<>> _pOnIsDesktopChanged;

    /// Making one of the two true makes the other false.
    static bool _pIsMobile();
    static void _pIsMobile(bool isMobile);
    static bool _pIsDesktop();
    static void _pIsDesktop(bool isDesktop);

    /// Both throw on a device that is not mobile.
    static float _pMobileScreenDpi();
    static float _pMobileScreenSizeInches();

    static bool _pIsTabletSize();
    static bool _pIsTablet() { return _pIsTabletSize(); }

    static void Initialise();

protected:
    void startInitialising() override;

private:
    static constexpr bool IS_MOBILE_DEFAULT = true;
    static constexpr bool IS_DESKTOP_DEFAULT = false;
    /// In inches. A density that makes a side shorter or longer than these two is not believed.
    static constexpr float MOBILE_SCREEN_SIZE_MIN = 1.5f;
    static constexpr float MOBILE_SCREEN_SIZE_MAX = 20;
    /// Diagonals, in inches.
    static constexpr float MOBILE_SCREEN_SIZE_DEFAULT = 5;
    static constexpr float TABLET_SCREEN_SIZE_MIN = 6.9f;

    struct Facts {
        bool _isMobile = IS_MOBILE_DEFAULT;
        bool _isDesktop = IS_DESKTOP_DEFAULT;
        float _mobileScreenDpi = 0;
    };
    static Facts& Known();

    static float GetMobileScreenDpi();
    static float GuestimateMobileScreenDpi();

    FIELDS(InitialisationObject)
};
