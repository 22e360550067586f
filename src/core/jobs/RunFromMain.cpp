/*
 * Records in a static flag that the component was created, so the question makes sense only after
 * its OnCreate.
 */
#include "core/jobs/RunFromMain.h"

#include "platform/base/Log.h"
#include "platform/object/Registration.h"

namespace TovixEngine {

REGISTER(RunFromMain)

bool RunFromMain::_pDidRunFromMain() {
    if (!*_didRunFromMain) Log::Warning("[RunFromMain] Did not run from Main");
    return _didRunFromMain;
}

void RunFromMain::OnCreate() {
    Component::OnCreate();
    _didRunFromMain = true;
}

}  // namespace TovixEngine
