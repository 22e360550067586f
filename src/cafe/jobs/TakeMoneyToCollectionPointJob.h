#pragma once

#include "cafe/jobs/JobBase.h"
#include "platform/base/Maths.h"

class MoneyCollectionPointController;
class Waiter;

/// Carries a paid bill to where the manager collects it. It is never queued: the waiter who took the payment starts it.
class TakeMoneyToCollectionPointJob final : public JobBase {
public:
    enum class EJobStage { WALKING_TO_MONEY_POINT, DROP_MONEY };

    void OnStart(Character& character, Callback<> onStart, Callback<> onFinish) override;
    void OnUpdate() override;

    EJobStage _pJobStage() const { return _jobStage; }

private:
    void SwitchStage(EJobStage stage);
    void UpdateStage();
    void DropMoney(Waiter& waiter);

    Ref<MoneyCollectionPointController> _moneyCollectionPointController;
    Vec3 _destination{0};
    EJobStage _jobStage = EJobStage::WALKING_TO_MONEY_POINT;
};
