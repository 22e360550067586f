#pragma once

#include <cstddef>
#include <memory>

#include "cafe/jobs/JobBase.h"
#include "platform/base/Maths.h"
#include "platform/frame/Routine.h"

class Order;
class Waiter;

/// Fetches a cooked order from the pass and hands one dish to each of its customers.
class TakeFoodToTableJob final : public JobBase {
public:
    enum class EJobStage { WALK_TO_KITCHEN_TO_GET_FOOD, TAKE_FOOD_TO_TABLE, SERVER_FOOD };

    explicit TakeFoodToTableJob(std::shared_ptr<Order> order);

    void OnStart(Character& character, Callback<> onStart, Callback<> onFinish) override;
    void OnUpdate() override;

    EJobStage _pJobStage() const { return _jobStage; }

private:
    /// From the food on the pass to where the waiter stands.
    static constexpr Vec3 FOOD_PICK_POSITION_OFFSET{0, 0, -1.5f};
    static constexpr float ROTATION_SPEED = 4;

    // Routines outlive the call, so they hold their job.
    static Routine LoadTray(std::shared_ptr<TakeFoodToTableJob> job);
    static Routine FinishAfter(std::shared_ptr<TakeFoodToTableJob> job, float seconds);

    void SwitchStage(EJobStage stage);
    void UpdateStage();
    void PickUpFood();
    void MoveFoodToServer();
    void SetTableDestination();
    void MoveFoodToCustomersAndFinishJob();
    void ReportMissingFood() const;
    void HandOut(std::size_t index);
    std::shared_ptr<TakeFoodToTableJob> Self();

    bool _isCarryingFood = false;
    std::shared_ptr<Order> _order;
    EJobStage _jobStage = EJobStage::WALK_TO_KITCHEN_TO_GET_FOOD;
    Ref<Waiter> _server;
};
