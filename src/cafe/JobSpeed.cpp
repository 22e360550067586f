#include "cafe/JobSpeed.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "cafe/people/OncePerFrame.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/inventory/InventoryController.h"
#include "flow/GameController.h"
#include "flow/TimedEventController.h"
#include "platform/base/PerRun.h"

namespace {

constexpr auto FRENZY = GameDefines::EBuffModifierType::MOD_FEEDING_FRENZY;
constexpr auto NUM_DISH_BUFFS = static_cast<std::size_t>(GameDefines::EMenuItemBuffType::INVALID) + 1;

/// Every table, cook and eating guest asks in every frame, and all get the same answer.
struct KnownSpeeds {
    std::array<OncePerFrame<float>, NUM_DISH_BUFFS> dishes;
    OncePerFrame<float> frenzy;
    /// The countdown's name, and the café that it was put together for.
    std::string frenzyEventId;
    GameDefines::ECafe cafe = GameDefines::ECafe::NULL_;
};
PerRun<KnownSpeeds> knownSpeeds;

float LookUpFrenzy() {
    const GameDefines::ECafe cafe = GameController::_pCurrentCafe();
    if (std::exchange(knownSpeeds->cafe, cafe) != cafe)
        knownSpeeds->frenzyEventId = BuffModifierController::GetEventId(cafe, FRENZY);
    if (!TimedEventController::IsTimedEventActive(knownSpeeds->frenzyEventId)) return 1;
    return static_cast<float>(BuffModifierController::GetBuffMultiplier(FRENZY));
}

}  // namespace

float JobSpeed::FromDishes(GameDefines::EMenuItemBuffType buffType) {
    return knownSpeeds->dishes.at(static_cast<std::size_t>(buffType)).Get([buffType] {
        const double bonus =
            InventoryController::TotalCollectedMenuItemBuffAmount(buffType, GameController::_pCurrentCafe());
        return static_cast<float>(1 + std::max(bonus, 0.0));
    });
}

float JobSpeed::FromDishesAndFrenzy(GameDefines::EMenuItemBuffType buffType) {
    return FromDishes(buffType) * knownSpeeds->frenzy.Get(LookUpFrenzy);
}
