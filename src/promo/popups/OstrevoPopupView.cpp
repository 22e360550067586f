#include "promo/popups/OstrevoPopupView.h"

#include "platform/animation/Animator.h"
#include "platform/object/Registration.h"

REGISTER(KorvaneOstrevoSDK::OstrevoPopupView)

namespace KorvaneOstrevoSDK {

void OstrevoPopupView::Show() { viewAnimator->SetBool("show", true); }

void OstrevoPopupView::Hide() { viewAnimator->SetBool("show", false); }

}  // namespace KorvaneOstrevoSDK
