#pragma once

#include <memory>

#include "cafe/people/Character.h"

class IKControl;
class JobBase;

/// Works on one job at a time, always the oldest of the café's queue, and strolls between the tables while there is
/// none.
class Waiter final : public Character {
public:
    static constexpr float BASE_MOVE_SPEED = 3;

    void OnCharacterUpdate() override;

    /// On: the order pad is in the hand. Off: it is tossed over the counter.
    void SetOrderVisualObj(bool isActive);
    void ShowMoneyBag(bool isShown);
    void RemoveMoneyBag() { ShowMoneyBag(false); }
    /// Holds the tray in both hands, or puts it away.
    void CarryTray(bool isCarrying);
    /// Finishes the job at once and drops it.
    void ForceStopJob();
    bool IsWorkingTakeOrderJobAtTable() const;
    bool IsWorkingTakePaymentJobAtTable() const;

    std::shared_ptr<Order> _pOrder() const override { return nullptr; }
    const std::shared_ptr<JobBase>& CurrentJob() const { return _currentJob; }
    Ref<SceneObject> _pFoodCarryPoint() const { return _foodCarryPoint; }
    Ref<SceneObject> _pHand() const { return _hand; }
    Ref<IKControl> _pIkControl() const { return _ikControl; }
    Ref<SceneObject> _pOrderObj() const { return _orderObj; }
    void _pOrderObj(Ref<SceneObject> orderObj) { _orderObj = orderObj; }

    void OnCreate() override;
    void OnStart() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    void SetMoveSpeed() override;

private:
    void ShowOrderPad();
    void TossOrderPad();
    void TakeQueuedJob();
    void StartJob(std::shared_ptr<JobBase> job);
    void OnJobFinish();

    Ref<SceneObject> _foodCarryPoint;
    Ref<SceneObject> _hand;
    Ref<IKControl> _ikControl;
    Ref<SceneObject> _orderObj;
    Ref<SceneObject> _moneyBagObj;
    Ref<SceneObject> _trayObj;
    std::shared_ptr<JobBase> _currentJob;
    /// Where the order pad rests.
    Vec3 _orderOriginalPosition{0};
    Ref<SceneObject> _orderParent;
    Quat _orderOriginalRotation = NO_TURN;

    FIELDS(Character, _foodCarryPoint, _hand, _ikControl, _orderObj, _moneyBagObj, _trayObj)
};
