#include "screens/overlays/progression/GoalView.h"

#include "economy/goals/Goal.h"
#include "economy/goals/Reward.h"
#include "economy/inventory/ResearchController.h"
#include "gamedata/GlobalDefines.h"
#include "gamedata/LocalisedNode.h"
#include "platform/object/Registration.h"
#include "platform/ui/Image.h"
#include "platform/ui/RichText.h"

REGISTER(GoalView)

void GoalView::Show(const Goal& goal) {
    _txtDescription->SetText(goal.GetDescription());
    _icon->SetSprite(goal._pIcon());

    const Ref<Reward> reward = goal._pReward();
    if (!reward) return ShowAmount(0, false);

    if (reward->_pRewardType() != GameDefines::ERewardType::RANDOM_DISH) {
        const bool isMoney = reward->_pMoneyReward() > 0;
        ShowAmount(isMoney ? reward->_pMoneyReward() : reward->_pGoldReward(), isMoney);
    } else if (ResearchController::IsAllMenuResearchComplete()) {
        ShowAmount(Reward::GOLD_IN_PLACE_OF_A_DISH, false);
    } else {
        ShowDish(*reward);
    }
}

void GoalView::ShowAmount(double amount, bool isMoney) {
    ShowOnly(isMoney ? *_moneyObj : *_goldObj);
    _txtAmount->SetText(GlobalDefines::DoubleToFormattedString(amount, Colour::Hex(0xFFFFFF)));
}

void GoalView::ShowDish(const Reward& reward) {
    ShowOnly(_imgDish->Object());
    _imgDish->SetSprite(reward._pRewardIcon());
    _txtAmount->SetText("1 " + LocalisedNodeText("GOALS_DISH"));
}

void GoalView::ShowOnly(const SceneObject& shown) {
    for (SceneObject* icon : {&*_moneyObj, &*_goldObj, &_imgDish->Object()}) icon->SetActive(icon == &shown);
}
