#pragma once

#include "cafe/kitchen/KitchenBase.h"
#include "core/singletons/WithInstance.h"
#include "platform/object/Event.h"

/// Where the baristas make the drinks.
class Bar final : public WithInstance<Bar, KitchenBase> {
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
