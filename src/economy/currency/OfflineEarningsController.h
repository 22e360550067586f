#pragma once

#include "core/startup/InstantJob.h"
#include "platform/base/PerRun.h"
#include "platform/object/Component.h"

class CafeData;

/// Works out what a café earned while the player was away. It pays nothing: the overlay that shows the sum does.
class OfflineEarningsController final : public Component, public InstantJob {
public:
    /// Empty until its start-up job has run.
    static Ref<OfflineEarningsController> _pInstance() { return _instance; }

    /// True when the earnings are worth offering. They are set in either case.
    bool TryCalculateOfflineEarningsForCafe(Ref<CafeData> cafeData, double& offlineEarnings);
    /// The longest absence that pays, in seconds, with upgrades and buffs.
    double GetCurrentCafeOfflineEarningsCap() const;
    /// The seconds that the last calculation paid for.
    double _pTotalSecondsPassed() const { return _totalSecondsPassed; }

private:
    void RunStartUpJob() override;
    static double GetCap(GameDefines::ECafe cafe);

    static inline PerRun<Ref<OfflineEarningsController>> _instance;

    double _totalSecondsPassed = 0;

    FIELDS(Component)
};
