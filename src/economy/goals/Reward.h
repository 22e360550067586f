#pragma once

#include "gamedata/GameDefines.h"
#include "platform/base/Maths.h"
#include "platform/object/DataAsset.h"
#include "platform/ui/Sprite.h"

class CafeMenuItem;

/// What a goal pays: money, gold or a dish, and a modifier on top. Shards and tokens are carried, but never paid.
class Reward final : public DataAsset {
public:
    /// In a café that has all its dishes.
    static constexpr double GOLD_IN_PLACE_OF_A_DISH = 1;

    GameDefines::ERewardType _pRewardType() const { return _rewardType; }
    double _pMoneyReward() const { return _money; }
    double _pGoldReward() const { return _gold; }
    double _pShards() const { return _shards; }
    double _pPremiumShards() const { return _premiumShards; }
    double _pResearchTokens() const { return _researchTokens; }
    const Sprite& _pRewardIcon() const { return _rewardIcon; }
    /// The dish that it gave when it was last paid, if it did. Goals share their rewards.
    Ref<CafeMenuItem> _pRewardedFood() const { return _rewardedFood; }

    /// Notes and coins fly from this point of the interface.
    void Pay(Vec3 uiPosition);

private:
    void PayRandomDish(Vec3 uiPosition);

    double _money = 0;
    double _gold = 0;
    GameDefines::EBuffModifierType _buffModifierType = GameDefines::EBuffModifierType::NULL_;
    double _shards = 0, _premiumShards = 0, _researchTokens = 0;
    GameDefines::ERewardType _rewardType{};
    Sprite _rewardIcon;
    Ref<CafeMenuItem> _rewardedFood;

    FIELDS(DataAsset, _money, _gold, _buffModifierType, _shards, _premiumShards, _researchTokens, _rewardType,
           _rewardIcon)
};
