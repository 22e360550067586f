#pragma once

#include "cafe/kitchen/KitchenBase.h"
#include "platform/object/Event.h"

/// Where the baristas make the drinks.
class Bar final : public KitchenBase {
public:
    /// After every tap that no lesson blocks.
    Event<> _OnPressed;

    static Ref<Bar> _pInstance() { return _instance; }

    void OnPressed() override;
    double GetAreaUpgradeCost() const override;

    void OnCreate() override;
    void OnDestroy() override;

protected:
    void UpdateOrders() override;
    void SetStoreRoomLevel(int level) override;
    double GetPrepSpeedForLevel() const override;

private:
    static inline PerRun<Ref<Bar>> _instance;
};
