#pragma once

#include <string_view>

#include "gamedata/GameDefines.h"
#include "platform/base/PerRun.h"
#include "screens/hud/shop/ShopItemsPopup.h"

class RichText;

/// Offers more hours of earnings while the player is away, and tells how many there are now.
class ScreenOverlayHireStaff final : public ShopItemsPopup {
public:
    static Ref<ScreenOverlayHireStaff> _pInstance() { return _instance; }

    void SetCurrentLimitText();
    void OnApplyBuffModifier(GameDefines::EBuffModifierType) { SetCurrentLimitText(); }

    void OnCreate() override;

private:
    static constexpr std::string_view LOCALISED_NODE_CUR_LIMIT = "HIRE_STAFF_CURRENT_LIMIT";
    static constexpr std::string_view LOCALISED_NODE_HR = "SHARED_HOUR";

    void ShowOffer() override { SetCurrentLimitText(); }

    static inline PerRun<Ref<ScreenOverlayHireStaff>> _instance;

    Ref<RichText> _txtCurrentLimit;

    FIELDS(ShopItemsPopup, _txtCurrentLimit)
};
