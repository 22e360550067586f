#pragma once

#include "core/singletons/Facades.h"
#include "ui/screens/ScreenFacade.h"

/// For screens of which there is one, behind a _pInstance. One that the scene does not have is not showing.
template <class T>
bool IsScreenShowing() {
    const auto screen = T::_pInstance();
    return screen && screen->_pIsShowing();
}

/// False when other screens lie over it, or when the scene does not have it.
template <class T>
bool IsScreenOnTop() {
    const auto screen = T::_pInstance();
    return screen && Facades<ScreenFacade>::Instance()->IsScreenOnTop(*screen);
}

/// Opens it as an overlay. False, without a word, when it is missing or open already.
template <class T>
bool TryShowOverlay() {
    if (!T::_pInstance() || IsScreenShowing<T>()) return false;
    Facades<ScreenFacade>::Instance()->ShowPopupOverlay(T::_pInstance());
    return true;
}
