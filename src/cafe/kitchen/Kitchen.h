#pragma once

#include "cafe/kitchen/KitchenBase.h"
#include "platform/object/Event.h"

/// Where the chefs cook the food.
class Kitchen final : public KitchenBase {
public:
    /// After every tap that no lesson blocks.
    Event<> _OnPressed;

    static Ref<Kitchen> _pInstance() { return _instance; }

    void OnPressed() override;
    double GetAreaUpgradeCost() const override;

    void OnCreate() override;
    void OnDestroy() override;

protected:
    void UpdateOrders() override;
    void SetStoreRoomLevel(int level) override;
    double GetPrepSpeedForLevel() const override;

private:
    static inline PerRun<Ref<Kitchen>> _instance;
};
