#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/singletons/WithInstance.h"
#include "core/startup/InstantJob.h"
#include "persistence/DevicePrefsValue.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"

namespace TovixEngine {

/// Tells whether this run is the app's first on the device. The answer stands for the whole run.
class FirstLaunchChecker final : public WithInstance<FirstLaunchChecker>, public InstantJob {
public:
    static bool _pIsFirstLaunch();
    /// Decides, unless that is done.
    static void CheckSetFirstLaunchValue();

    void OnCreate() override;
    void OnDestroy() override;

private:
    static constexpr std::string_view LOG_TAG = "[FirstLaunchChecker] ";

    struct StoredFlag : DevicePrefsValue<bool> {
        StoredFlag();
    };

    void RunStartUpJob() override { CheckSetFirstLaunchValue(); }
    static void SetFirstLaunchValue();

    static inline PerRun<std::optional<bool>> _isFirstLaunch;
    static inline PerRun<StoredFlag> _hasDoneFirstLaunch;

    /// An older preference whose presence also means that the app has run before. May be empty.
    std::string _altCheckDevicePrefsKey;

    FIELDS(Component, _altCheckDevicePrefsKey)
};

}  // namespace TovixEngine
