#include "ui/screens/ScreenOverlayRequests.h"

#include "core/singletons/Facades.h"
#include "ui/screens/ScreenBase.h"
#include "ui/screens/ScreenFacade.h"

ScreenOverlayRequests::ScreenOverlayRequests(Ref<ScreenBase> overlay, ERequestField requestIdFields)
    : BooleanStateRequests([overlay](bool wantShowing) { SetOverlayState(overlay, wantShowing); },
                           [overlay] { return GetOverlayState(overlay); }, false, requestIdFields) {}

bool ScreenOverlayRequests::GetOverlayState(Ref<ScreenBase> overlay) {
    // On its way out it counts as hidden: a new wish brings it back.
    return overlay && overlay->_pIsShowing() && overlay->_pCurrentTweenType() != ScreenBase::ScreenTweenType::TweenOut;
}

void ScreenOverlayRequests::SetOverlayState(Ref<ScreenBase> overlay, bool wantShowing) {
    if (!overlay || GetOverlayState(overlay) == wantShowing) return;
    if (wantShowing) {
        if (const Ref<ScreenFacade> facade = Facades<ScreenFacade>::Instance()) facade->ShowPopupOverlay(overlay);
    } else {
        overlay->EndFlow();
    }
}
