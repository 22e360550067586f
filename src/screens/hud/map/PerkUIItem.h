#pragma once

#include <string>

#include "gamedata/GameDefines.h"
#include "platform/base/Enum.h"
#include "platform/object/Component.h"

class RichText;
class SceneObject;

/// A line under the globe that says how much better a café is than the first one. It only shows it.
class PerkUIItem final : public Component {
public:
    MEMBER_ENUM(EBonusType, SPEED = 0, REVENUE = 1, NULL_ = 2)

    void OnCreate() override;
    void OnUpdate() override;

private:
    std::string PerkText() const;

    /// A locked café's line is the current one as soon as so many cafés are unlocked.
    int _index = 0;
    Ref<SceneObject> _gameObjectCurrent, _gameObjectPrevious, _gameObjectLocked;
    Ref<RichText> _textCurrentNumber, _textPreviousNumber, _textLockedNumber;
    Ref<RichText> _textCurrentPerk, _textPreviousPerk, _textLockedPerk;
    GameDefines::ECafe _cafeType = GameDefines::ECafe::NULL_;
    EBonusType _bonusType = EBonusType::NULL_;
    /// Per cent.
    int _bonusIncAmount = 5;

    std::string _cafeName, _bonusTypeString;

    FIELDS(Component, _index, _gameObjectCurrent, _gameObjectPrevious, _gameObjectLocked, _textCurrentNumber,
           _textPreviousNumber, _textLockedNumber, _textCurrentPerk, _textPreviousPerk, _textLockedPerk, _cafeType,
           _bonusType, _bonusIncAmount)
};
