#pragma once

#include "cafe/jobs/JobBase.h"

/// Walks to a table and waits there while it pays. The waiter then holds the bill's money.
class PayBillJob final : public JobBase {
public:
    enum class EJobStage { WALKING_TO_ORDER_POINT, TAKING_PAYMENT };

    explicit PayBillJob(Ref<Tile> tile);

    void OnStart(Character& character, Callback<> onStart, Callback<> onFinish) override;
    void OnUpdate() override;
    void OnFinish() override;

    EJobStage _pJobStage() const { return _jobStage; }

private:
    void SwitchStage(EJobStage stage);
    void UpdateStage();
    void OnTableFinishingPaying();

    EJobStage _jobStage = EJobStage::WALKING_TO_ORDER_POINT;
};
