/*
 * Keeps a single instance of the component and merges the facade's global parameters into a
 * caller's event data.
 */
#include "services/analytics/backends/AnalyticsSystem_PublisherKit.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/object/Registration.h"
#include "services/analytics/AnalyticsFacade.h"

namespace TovixEngine::Analytics {

REGISTER(AnalyticsSystem_PublisherKit)

void AnalyticsSystem_PublisherKit::OnCreate() {
    WithInstance::OnCreate();
    // Asked after the base's OnCreate; an object that is not the instance destroys itself.
    if (IsInstance()) return;
    Log::Info(fmt::format("{}Instance already exists", LOG_TAG));
    SceneObject::Destroy(*this);
}

void AnalyticsSystem_PublisherKit::AddGlobalDataToDict(EventData& dict) {
    const Ref<AnalyticsFacade> facade = AnalyticsFacade::_pInstance();
    // Without a facade the dictionary stays as it was.
    if (!facade) return;
    for (const auto& [key, value] : facade->_pGlobalData()) {
        // Checked before Update, since afterwards the key would be present every time.
        if (dict.Contains(key))
            Log::Warning(fmt::format("{}AddGlobalDataToDict: Dict already contains key: {}", LOG_TAG, key));
        dict.Update(key, value);
    }
}

}  // namespace TovixEngine::Analytics
