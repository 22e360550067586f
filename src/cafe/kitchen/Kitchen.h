#pragma once

#include "cafe/kitchen/KitchenBase.h"
#include "core/singletons/WithInstance.h"
#include "platform/object/Event.h"

/// Where the chefs cook the food.
class Kitchen final : public WithInstance<Kitchen, KitchenBase> {
public:
    /// After every tap that no lesson blocks.
    Event<> _OnPressed;

    void OnPressed() override;
    double GetAreaUpgradeCost() const override;

    void OnCreate() override;

protected:
    void UpdateOrders() override;
    void SetStoreRoomLevel(int level) override;
    double GetPrepSpeedForLevel() const override;
};
