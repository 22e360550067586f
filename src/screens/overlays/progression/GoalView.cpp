#include "screens/overlays/progression/GoalView.h"

#include "economy/goals/Goal.h"
#include "economy/goals/Reward.h"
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
    const bool isDish = reward && reward->_pRewardType() == GameDefines::ERewardType::RANDOM_DISH;
    const bool isMoney = reward && !isDish && reward->_pMoneyReward() > 0;
    _imgDish->Object().SetActive(isDish);
    _moneyObj->SetActive(isMoney);
    _goldObj->SetActive(!isDish && !isMoney);
    if (isDish) {
        _imgDish->SetSprite(reward->_pRewardIcon());
        _txtAmount->SetText("1 " + LocalisedNodeText("GOALS_DISH"));
    } else {
        const double amount = !reward ? 0 : isMoney ? reward->_pMoneyReward() : reward->_pGoldReward();
        _txtAmount->SetText(GlobalDefines::DoubleToFormattedString(amount, Colour::Hex(0xFFFFFF)));
    }
}
