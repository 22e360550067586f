/*
 * Opens and closes a popup in the connection's orientation and keeps the shown ones on a stack
 * that all popups share. Show picks view and animation and puts the popup on top. Hide only starts
 * the view's closing, and OnHidden has to follow to disable the popup, take it off the stack and
 * tell the caller.
 */
#include "promo/popups/OstrevoPopup.h"

#include <utility>

#include "platform/animation/Animator.h"
#include "platform/input/Input.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"
#include "promo/OstrevoConnect.h"
#include "promo/popups/OstrevoPopupView.h"

REGISTER(KorvaneOstrevoSDK::OstrevoPopup)

namespace KorvaneOstrevoSDK {

void OstrevoPopup::OnCreate() {
    Component::OnCreate();
    landscapeView->Object().SetActive(false);
    portraitView->Object().SetActive(false);
    SetEnabled(false);
}

void OstrevoPopup::OnDestroy() {
    LeaveStack();
    Component::OnDestroy();
}

void OstrevoPopup::Show(OnPopupClosed onClosed) {
    _onClosed = std::move(onClosed);
    _isPortrait =
        (*OstrevoConnect::instance)->orientation() == OstrevoConnect::OstrevoPresentationOrientation::Portrait;
    const Ref<OstrevoPopupView> view = ForOrientation(landscapeView, portraitView);
    // The popup may be shown again in the other orientation without having been closed.
    if (_activeView && _activeView != view) _activeView->Object().SetActive(false);
    _activeView = view;

    const auto& machines = ForOrientation(landscapeAnimators, portraitAnimators);
    // The list needs an entry for the style, or at() throws std::out_of_range.
    ForOrientation(landscapeAnimator, portraitAnimator)->SetMachine(machines.at(static_cast<std::size_t>(style)));
    view->Object().SetActive(true);
    view->Show();

    SetEnabled(true);
    // A popup shown twice moves to the top and stands there once.
    LeaveStack();
    _popupStack->push_back(this);
}

void OstrevoPopup::Hide() {
    if (_activeView) _activeView->Hide();
}

void OstrevoPopup::OnHidden() {
    if (_activeView) _activeView->Object().SetActive(false);
    SetEnabled(false);
    LeaveStack();
    OnViewClosed();
    // Comes last, as a caller that shows the popup again from here would otherwise have its new
    // state undone.
    _onClosed.CallOnce();
}

void OstrevoPopup::OnUpdate() {
    Component::OnUpdate();
    if (!_popupStack->empty() && Input::HasBackGoneDown() && _popupStack->back().Get() == this) Hide();
}

void OstrevoPopup::LeaveStack() { std::erase(*_popupStack, Ref<OstrevoPopup>(this)); }

}  // namespace KorvaneOstrevoSDK
