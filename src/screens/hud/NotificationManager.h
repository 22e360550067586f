#pragma once

#include "platform/object/Component.h"
#include "platform/object/Event.h"

class CafeData;

/// Counts the staff and menu purchases that the player can afford, for badges. Every change of money or gold begins the
/// counts afresh.
class NotificationManager final : public Component {
public:
    Event<int> _OnStaffNotificationUpdate, _OnMenuNotificationUpdate;

    void UpdateNotificationPips();
    // These count one more when either price can be paid. A price of 0 is none.
    void UpdateStaffNotificationValue(double moneyCost, double goldCost);
    void UpdateMenuNotificationValue(double moneyCost, double goldCost);

    void OnCreate() override;

private:
    static bool CanAfford(double moneyCost, double goldCost);

    int _staffNotificationValue = 0, _menuNotificationValue = 0;
    Ref<CafeData> _cafeData;

    FIELDS(Component, _staffNotificationValue, _menuNotificationValue)
};
