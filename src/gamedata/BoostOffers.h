#pragma once

#include <initializer_list>

#include "gamedata/RemoteField.h"
#include "platform/object/DataAsset.h"

class Json;

/// Which boosts are offered for an advert, what they give, and what they cost in gold instead.
class BoostOffers : public DataAsset {
public:
    bool _pShowSpeedBoostTab() const { return _showSpeedBoostTab; }
    double _pSpeedBoostSkipGoldCost() const { return _speedBoostSkipGoldCost; }
    bool _pShowFreeMoneyTab() const { return _showFreeMoneyTab; }
    double _pFreeMoneySkipGoldCost() const { return _freeMoneySkipGoldCost; }
    float _pFreeMoneyIdleSecs() const { return _freeMoneyIdleSecs; }
    bool _pShowFreeGoldTab() const { return _showFreeGoldTab; }
    double _pFreeGoldAmount() const { return _freeGoldAmount; }
    bool _pShowFeedingFrenzyTab() const { return _showFeedingFrenzyTab; }
    double _pFeedingFrenzySkipGoldCost() const { return _feedingFrenzySkipGoldCost; }

protected:
    /// Reads the section "RewardedAdverts" into the offers and the given fields. Answers whether one changed.
    bool ProcessSection(const Json& section, std::initializer_list<RemoteField> timing);

private:
    bool _showSpeedBoostTab = false;
    double _speedBoostSkipGoldCost = 0;
    bool _showFreeMoneyTab = false;
    double _freeMoneySkipGoldCost = 0;
    /// The free money is the idle income of so many seconds.
    float _freeMoneyIdleSecs = 0;
    bool _showFreeGoldTab = false;
    double _freeGoldAmount = 0;
    bool _showFeedingFrenzyTab = false;
    double _feedingFrenzySkipGoldCost = 0;

    FIELDS(DataAsset, _showSpeedBoostTab, _speedBoostSkipGoldCost, _showFreeMoneyTab, _freeMoneySkipGoldCost,
           _freeMoneyIdleSecs, _showFreeGoldTab, _freeGoldAmount, _showFeedingFrenzyTab, _feedingFrenzySkipGoldCost)
};
