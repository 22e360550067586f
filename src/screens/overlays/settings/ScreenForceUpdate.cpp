/*
 * Hands itself to RemoteConfigFacade as the update popup on creation, and ends its flow on
 * closing.
 */
#include "screens/overlays/settings/ScreenForceUpdate.h"

#include "online/RemoteConfigFacade.h"
#include "platform/object/Registration.h"

REGISTER(ScreenForceUpdate)

void ScreenForceUpdate::OnCreate() {
    ScreenBaseProject::OnCreate();
    TovixEngine::BaaS::RemoteConfigFacade::_pForceUpdatePopup = Ref<ScreenBase>(this);
}

void ScreenForceUpdate::OnClickCloseBtn() {
    // A second press during the out tween is ignored, so the flow is not ended twice.
    if (_pIsShowing() && _pCurrentTweenType() != ScreenTweenType::TweenOut) EndFlow();
}
