/*
 * Fills in a goal's text, icon and reward. The reward takes one of two forms, an amount beside the
 * money or gold picture, or a dish with its own icon. Both forms switch all three pictures,
 * because a view is filled again for other goals and would otherwise keep the last one's.
 */
#include "screens/overlays/progression/GoalView.h"

#include "economy/goals/Goal.h"
#include "economy/goals/Reward.h"
#include "economy/inventory/ResearchController.h"
#include "gamedata/LocalisedNode.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"
#include "screens/Elements.h"
#include "ui/AmountTexts.h"

REGISTER(GoalView)

void GoalView::Show(const Goal& goal) {
    Elements::SetText(_txtDescription, goal.GetDescription());
    Elements::SetSprite(_icon, goal._pIcon());

    const Ref<Reward> reward = goal._pReward();
    if (!reward) return ShowAmount(0, false);

    if (reward->_pRewardType() != GameDefines::ERewardType::RANDOM_DISH) {
        // Money wins when there is any. With 0 money and 5 gold, the 5 stands beside the gold
        // picture.
        const bool isMoney = reward->_pMoneyReward() > 0;
        ShowAmount(isMoney ? reward->_pMoneyReward() : reward->_pGoldReward(), isMoney);
    } else if (ResearchController::IsAllMenuResearchComplete()) {
        // Once the whole menu is researched there is no dish left to win, so a fixed amount of
        // gold is shown.
        ShowAmount(Reward::GOLD_IN_PLACE_OF_A_DISH, false);
    } else {
        ShowDish(*reward);
    }
}

void GoalView::ShowAmount(double amount, bool isMoney) {
    Elements::SetActive(_moneyObj, isMoney);
    Elements::SetActive(_goldObj, !isMoney);
    Elements::SetActive(_imgDish, false);
    Elements::SetText(_txtAmount, AmountText(amount));
}

void GoalView::ShowDish(const Reward& reward) {
    Elements::SetActive(_moneyObj, false);
    Elements::SetActive(_goldObj, false);
    Elements::SetActive(_imgDish, true);
    Elements::SetSprite(_imgDish, reward._pRewardIcon());
    Elements::SetText(_txtAmount, "1 " + LocalisedNodeText("GOALS_DISH"));
}
