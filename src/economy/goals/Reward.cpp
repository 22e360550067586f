/*
 * Pays out one reward at a point of the interface: first money, gold or a dish, as its type says,
 * then a modifier, which can go with any of them. The currency, research and modifier controllers
 * do the giving, and only the dish is remembered here.
 */
#include "economy/goals/Reward.h"

#include "cafe/CafeSound.h"
#include "economy/buffs/BuffModifierController.h"
#include "economy/currency/CurrencyController.h"
#include "economy/inventory/ResearchController.h"
#include "gamedata/CafeMenuItem.h"
#include "platform/object/Registration.h"

REGISTER(Reward)

namespace {
constexpr auto GOAL_REWARD_REASON = GameDefines::EAddCurrencyReason::REWARD;

void PayGoalGold(double amount, Vec3 uiPosition) {
    CurrencyController::_pInstance()->AddGoldFromUiPositionWithExplosionPfx(amount, uiPosition, GOAL_REWARD_REASON);
}
}  // namespace

void Reward::Pay(Vec3 uiPosition) {
    using enum GameDefines::ERewardType;
    // Cleared at every payment, or a reward that now pays something else could still show an
    // earlier dish.
    _rewardedFood = nullptr;
    if (_rewardType == SOFT_CURRENCY) {
        CurrencyController::_pInstance()->AddMoneyFromUiPositionWithExplosionPfx(_money, uiPosition,
                                                                                 GOAL_REWARD_REASON);
        PlayCafeSound("CASH");
    } else if (_rewardType == HARD_CURRENCY) {
        PayGoalGold(_gold, uiPosition);
    } else if (_rewardType == RANDOM_DISH) {
        PayRandomDish(uiPosition);
    }
    if (_buffModifierType != GameDefines::EBuffModifierType::NULL_)
        BuffModifierController::AddBuffModifierByType(_buffModifierType);
}

void Reward::PayRandomDish(Vec3 uiPosition) {
    // Without a research controller nothing is paid here, not even the gold.
    if (!ResearchController::_pExists()) return;
    if (ResearchController::IsAllMenuResearchComplete()) {
        PayGoalGold(GOLD_IN_PLACE_OF_A_DISH, uiPosition);
    } else {
        _rewardedFood = ResearchController::_pInstance()->ResearchFoodItemImmediately();
    }
}
