#include "services/device/DeviceInfoFacade.h"

#include <algorithm>
#include <stdexcept>

#include "platform/input/Screen.h"
#include "platform/object/Registration.h"
#include "platform/services/Device.h"

REGISTER(DeviceInfoFacade)

DeviceInfoFacade::Facts& DeviceInfoFacade::Known() {
    static PerRun<Facts> facts;
    return facts;
}

bool DeviceInfoFacade::_pIsMobile() { return Known()._isMobile; }

void DeviceInfoFacade::_pIsMobile(bool isMobile) {
    if (Known()._isMobile == isMobile) return;
    Known()._isMobile = isMobile;
    _pOnIsMobileChanged->Raise();
    if (isMobile) _pIsDesktop(false);
}

bool DeviceInfoFacade::_pIsDesktop() { return Known()._isDesktop; }

void DeviceInfoFacade::_pIsDesktop(bool isDesktop) {
    if (Known()._isDesktop == isDesktop) return;
    Known()._isDesktop = isDesktop;
    _pOnIsDesktopChanged->Raise();
    if (isDesktop) _pIsMobile(false);
}

float DeviceInfoFacade::_pMobileScreenDpi() {
    if (!_pIsMobile()) throw std::logic_error("Can't get mobile screen DPI, because device is not mobile");
    return Known()._mobileScreenDpi;
}

float DeviceInfoFacade::_pMobileScreenSizeInches() {
    if (!_pIsMobile()) throw std::logic_error("Can't get mobile screen size, because device is not mobile");
    const float dpi = Known()._mobileScreenDpi;
    return dpi > 0 ? glm::length(Screen::Size()) / dpi : 0;
}

bool DeviceInfoFacade::_pIsTabletSize() { return _pIsMobile() && _pMobileScreenSizeInches() >= TABLET_SCREEN_SIZE_MIN; }

void DeviceInfoFacade::startInitialising() {
    _currentState = InitialisationState::INITIALISING;
    Initialise();
    _currentState = InitialisationState::FINISHED;
}

void DeviceInfoFacade::Initialise() {
    if (_pIsMobile()) Known()._mobileScreenDpi = GetMobileScreenDpi();
}

float DeviceInfoFacade::GetMobileScreenDpi() {
    const float reported = Device::Current().screenDensity;
    if (reported <= 0) return GuestimateMobileScreenDpi();
    const Vec2 inches = Screen::Size() / reported;
    const bool isBelievable = std::min(inches.x, inches.y) >= MOBILE_SCREEN_SIZE_MIN &&
                              std::max(inches.x, inches.y) <= MOBILE_SCREEN_SIZE_MAX;
    return isBelievable ? reported : GuestimateMobileScreenDpi();
}

float DeviceInfoFacade::GuestimateMobileScreenDpi() { return glm::length(Screen::Size()) / MOBILE_SCREEN_SIZE_DEFAULT; }
