#include "screens/overlays/adverts/UncollectedReward.h"

#include <fmt/format.h>

#include <cmath>
#include <string>

#include "persistence/SaveManager.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "services/lifecycle/OnApplicationPauseManager.h"

using GameDefines::ECafe;

namespace {
std::string UncollectedKey(std::string_view placement, ECafe cafe) {
    return fmt::format("UNCOLLECTED_AD_REWARD_{}_{}", EnumText(cafe), placement);
}
}  // namespace

void UncollectedReward::Remember(std::string_view placement, double amount) {
    SaveManager::SaveField(UncollectedKey(placement, GameController::_pCurrentCafe()), NumberText::RoundTrip(amount));
    OnApplicationPauseManager::RequestSave();
}

std::optional<double> UncollectedReward::Find(std::string_view placement, ECafe cafe) {
    const std::string key = UncollectedKey(placement, cafe);
    if (!SaveManager::HasKey(key)) return {};
    const std::optional<double> amount = NumberText::ToDouble(SaveManager::LoadField<std::string>(key));
    if (amount && std::isfinite(*amount) && *amount >= 0) return amount;
    Log::Warning(fmt::format("The saved value of {} is no amount, and is dropped", key));
    Forget(placement, cafe);
    return {};
}

void UncollectedReward::Forget(std::string_view placement, ECafe cafe) {
    SaveManager::DeleteKey(UncollectedKey(placement, cafe));
}
