#pragma once

#include <memory>
#include <vector>

#include "cafe/people/TimedWorker.h"
#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"

class IKControl;
class KitchenBase;
class Order;
class WorkStation;

/// A chef or barista: fetches an order's stock, prepares it at a work station and puts it on the pass.
class KitchenWorker final : public TimedWorker {
public:
    MEMBER_ENUM(EWorkArea, KITCHEN, BAR)

    static inline PerRun<Event<Popup&>> _OnShowPopup;
    /// With every tap on a cooking popup.
    static inline PerRun<Event<KitchenWorker&>> _OnJobTimeBoosted;

    /// The order in hand, or else the last one.
    std::shared_ptr<Order> _pOrder() const override { return _order; }

    void StartWork(const std::shared_ptr<Order>& order);
    void SwitchState(EState state) override;

    void OnCreate() override;
    void OnStart() override;
    void OnCharacterUpdate() override;
    void OnDestroy() override;

protected:
    void SetMoveSpeed() override;
    void OnJobBoosted() override;

private:
    static constexpr float BASE_MOVE_SPEED = 3;
    static constexpr int REMOVE_ANGRY_STATE_STORE_ROOM_COUNT = 6;
    /// How far along the store room cooks spread out, to either side of its collection point.
    static constexpr float COLLECTION_POINT_SPREAD = 1.5f;
    static constexpr float SECONDS_BETWEEN_ITEMS = 0.1f;

    bool IsAtBar() const { return _workArea == EWorkArea::BAR; }
    int NumCustomers() const;

    void StartIdle();
    void StartWandering();
    void StartAngry();
    void StartWalkToStoreRoom();
    void StartCooking();
    void PickUpItems();
    void PutDownItems();

    void UpdateWandering();
    void UpdateAngry();
    void UpdateWalkToStoreRoom();
    void UpdateFindWorkStation();
    void UpdateWalkToWorkStation();
    void UpdateCooking();
    void FinishCooking();

    void FaceCamera();
    float ApplyJobSpeedBuffs() const;

    EWorkArea _workArea = EWorkArea::KITCHEN;
    Ref<IKControl> _ikControl;
    /// What the hands carry: one for each guest of the largest table.
    std::vector<Ref<SceneObject>> _foodItems;

    float _moveSpeed = 0;
    Vec3 _foodItemScale{1};
    Ref<KitchenBase> _kitchen;
    std::shared_ptr<Order> _order;
    Ref<WorkStation> _workstation;
    bool _hasPlayerSpedUpCooking = false;

    FIELDS(Character, _workArea, _ikControl, _foodItems)
};
