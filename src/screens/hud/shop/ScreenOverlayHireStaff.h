#pragma once

#include <string_view>

#include "core/singletons/WithInstance.h"
#include "gamedata/GameDefines.h"
#include "screens/hud/shop/ShopItemsPopup.h"

class RichText;

/// Offers more hours of earnings while the player is away, and tells how many there are now.
class ScreenOverlayHireStaff final : public WithInstance<ScreenOverlayHireStaff, ShopItemsPopup> {
public:
    void SetCurrentLimitText();
    void OnApplyBuffModifier(GameDefines::EBuffModifierType) { SetCurrentLimitText(); }

    void OnCreate() override;

private:
    static constexpr std::string_view LOCALISED_NODE_CUR_LIMIT = "HIRE_STAFF_CURRENT_LIMIT";
    static constexpr std::string_view LOCALISED_NODE_HR = "SHARED_HOUR";

    void ShowOffer() override { SetCurrentLimitText(); }

    Ref<RichText> _txtCurrentLimit;

    FIELDS(ShopItemsPopup, _txtCurrentLimit)
};
