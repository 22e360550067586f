#pragma once

#include "platform/object/Component.h"

class Goal;
class Image;
class Reward;
class RichText;

/// A goal's picture, text and reward, as the list's lines and the popup of a completed goal show them.
class GoalView final : public Component {
public:
    void Show(const Goal& goal);

private:
    void ShowAmount(double amount, bool isMoney);
    void ShowDish(const Reward& reward);

    Ref<RichText> _txtDescription, _txtAmount;
    /// One of these three stands before the amount.
    Ref<SceneObject> _moneyObj, _goldObj;
    Ref<Image> _imgDish;
    Ref<Image> _icon;

    FIELDS(Component, _txtDescription, _txtAmount, _moneyObj, _goldObj, _imgDish, _icon)
};
