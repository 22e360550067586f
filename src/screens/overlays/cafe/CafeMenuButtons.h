#pragma once

#include "platform/object/Component.h"

class RichText;

/// The buttons for a menu with pages for drinks, staff and food. No screen has such pages yet: the buttons lead
/// nowhere, and there is nothing to count.
class CafeMenuButtons final : public Component {
public:
    void UpdateDrinksMenuButton();
    void UpdateFoodMenuButton();

    void MenuUIItem_OnPurchased();
    void MenuUIItem_OnUpgraded() { MenuUIItem_OnPurchased(); }
    void MenuController_OnCreatedMenu();

    void BtnOnDrinks() {}
    void BtnOnStaff() {}
    void BtnOnFood() {}

    void OnCreate() override;

private:
    void OnScreenAnimationStart() { _isDisabled = true; }
    void OnScreenAnimationFinish() { _isDisabled = false; }

    Ref<RichText> _drinksMenuAmountText, _foodMenuAmountText;
    /// While a screen slides.
    bool _isDisabled = false;

    FIELDS(Component, _drinksMenuAmountText, _foodMenuAmountText)
    HANDLERS(BtnOnDrinks, BtnOnStaff, BtnOnFood)
};
