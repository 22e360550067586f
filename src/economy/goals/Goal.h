#pragma once

#include <string>
#include <string_view>

#include "gamedata/GameDefines.h"
#include "platform/base/Enum.h"
#include "platform/object/DataAsset.h"
#include "platform/ui/Sprite.h"

class Reward;

/// One task, with its reward.
class Goal final : public DataAsset {
public:
    MEMBER_ENUM(EGoalType, UPGRADE_SEATING, UPGRADE_DECOR, UPGRADE_CUTLERY, UPGRADE_INTERIOR_DESIGN, UPGRADE_LIGHTING,
                ATTRACT, SPEED_UP_COOKING, PURCHASE_TABLE, UNLOCK_FOOD_ITEM, RESEARCH, UPGRADE_PLANTS)

    EGoalType _pType() const { return _type; }
    /// From 1, in the order of purchase.
    int _pTableNumber() const { return _tableNumber; }
    /// A count, or a level as the player reads it: from 1.
    double _pTargetValue() const { return _targetValue; }
    Ref<Reward> _pReward() const { return _reward; }
    const Sprite& _pIcon() const { return _icon; }

    /// What it is saved as: "UPGRADE_SEATING23". Goals that ask for the same share it. It never changes.
    std::string Id() const;
    /// Empty when it has no text.
    std::string GetDescription() const;
    /// Without colour tags.
    std::string GetDescriptionRaw() const;

    EGoalType _type{};
    int _tableNumber = 0;
    double _targetValue = 0;
    Ref<Reward> _reward;
    std::string _descriptionNode;
    Sprite _icon;
    /// For a goal that has come to ask for something else: the id that it had before.
    std::string _firstId;

private:
    std::string Describe(std::string_view highlightStart, std::string_view highlightEnd) const;

    FIELDS(DataAsset, _type, _tableNumber, _targetValue, _reward, _descriptionNode, _icon, _firstId)
};
