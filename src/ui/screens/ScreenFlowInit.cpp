#include "ui/screens/ScreenFlowInit.h"

#include "core/singletons/Facades.h"
#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "ui/screens/ScreenFacade.h"

REGISTER(ScreenFlowInit)

void ScreenFlowInit::startInitialising() {
    _currentState = InitialisationState::INITIALISING;
    const Ref<ScreenFacade> facade = Facades<ScreenFacade>::Instance();
    if (!facade) {
        Log::Error("[ScreenFlowInit] Screen Facade not found!");
        return;
    }
    facade->ShowScreen(_screenName, _doClearHistory, !_doClearHistory);
    _currentState = InitialisationState::FINISHED;
}
