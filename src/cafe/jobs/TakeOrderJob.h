#pragma once

#include <memory>
#include <vector>

#include "cafe/jobs/JobBase.h"

class Customer;
class KitchenBase;
class Order;

/// Walks to a table, waits there while it orders, and carries the order to the kitchen or the bar.
class TakeOrderJob final : public JobBase {
public:
    enum class EJobStage { WALKING_TO_ORDER_POINT, TAKING_ORDER, WALK_TO_KITCHEN_WITH_ORDER };

    explicit TakeOrderJob(Ref<Tile> tile);

    void OnStart(Character& character, Callback<> onStart, Callback<> onFinish) override;
    void OnUpdate() override;

    EJobStage _pJobStage() const { return _jobStage; }

private:
    void SwitchStage(EJobStage stage);
    void UpdateStage();
    void OnTableFinishingOrdering(const std::vector<Ref<Customer>>& customersInOrder);
    void ToggleOrderVisualObj(bool isActive);

    Ref<KitchenBase> _kitchen;
    EJobStage _jobStage = EJobStage::WALKING_TO_ORDER_POINT;
    std::shared_ptr<Order> _order;
};
