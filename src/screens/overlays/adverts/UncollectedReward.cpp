#include "screens/overlays/adverts/UncollectedReward.h"

#include <fmt/format.h>

#include <cmath>
#include <string>

#include "flow/GameController.h"
#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

namespace {
std::string UncollectedKey(std::string_view placement) {
    return fmt::format("UNCOLLECTED_AD_REWARD_{}_{}", EnumText(GameController::_pCurrentCafe()), placement);
}
}  // namespace

void UncollectedReward::Remember(std::string_view placement, double amount) {
    SaveManager::SaveField(UncollectedKey(placement), NumberText::RoundTrip(amount));
    OnApplicationPauseManager::RequestSave();
}

std::optional<double> UncollectedReward::Find(std::string_view placement) {
    const std::string key = UncollectedKey(placement);
    if (!SaveManager::HasKey(key)) return {};
    const std::optional<double> amount = NumberText::ToDouble(SaveManager::LoadField<std::string>(key));
    if (amount && std::isfinite(*amount) && *amount >= 0) return amount;
    Log::Warning(fmt::format("The saved value of {} is no amount, and is dropped", key));
    Forget(placement);
    return {};
}

void UncollectedReward::Forget(std::string_view placement) { SaveManager::DeleteKey(UncollectedKey(placement)); }
