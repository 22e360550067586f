#include "services/lifecycle/FirstLaunchChecker.h"

#include <fmt/format.h>
#include "persistence/DevicePrefsUtils.h"
#include "platform/base/Log.h"
#include "platform/io/Preferences.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

namespace TovixEngine {

REGISTER(FirstLaunchChecker)

FirstLaunchChecker::StoredFlag::StoredFlag()
    : DevicePrefsValue("FLC_HDFL", DevicePrefsUtils::GetBool, DevicePrefsUtils::SetBool, false) {}

bool FirstLaunchChecker::_pIsFirstLaunch() {
    if (!_pExists())
        Log::Error(fmt::format("{}Missing singleton instance.  Please ensure placement in Main scene.", LOG_TAG));
    CheckSetFirstLaunchValue();
    return _isFirstLaunch->value();
}

void FirstLaunchChecker::CheckSetFirstLaunchValue() {
    if (!_isFirstLaunch->has_value()) SetFirstLaunchValue();
}

void FirstLaunchChecker::SetFirstLaunchValue() {
    const std::string olderKey = _pExists() ? _pInstance()->_altCheckDevicePrefsKey : "";
    const bool hasRunBefore = _hasDoneFirstLaunch->_pValue() || (!olderKey.empty() && Preferences::HasKey(olderKey));
    _isFirstLaunch = !hasRunBefore;
    if (!hasRunBefore) _hasDoneFirstLaunch->_pValue(true);
}

void FirstLaunchChecker::OnCreate() {
    WithInstance::OnCreate();
    if (!IsInstance()) {
        Log::Error(fmt::format("{}Instance already exists", LOG_TAG));
        SceneObject::Destroy(*this);
        return;
    }
    ObjectRegistry::KeepForever(Object());
    CheckSetFirstLaunchValue();
}

void FirstLaunchChecker::OnDestroy() {
    if (IsInstance()) Preferences::Flush();
    WithInstance::OnDestroy();
}

}  // namespace TovixEngine
