#pragma once

#include "cafe/areas/CafeAreaBase.h"
#include "core/singletons/WithInstance.h"

/// The desk at the head of the queue. Every few seconds it sends the front guest to the first free seat. Its level
/// shortens that time, and its ATTRACT track the promoter's.
class FrontOfHouse final : public WithInstance<FrontOfHouse, CafeAreaBase> {
public:
    /// Never raised.
    static inline PerRun<Event<>> _OnSeatCustomer;

    /// Seconds from one attempt to seat somebody to the next.
    float _pJobTime() const { return _jobTime; }

    void Initialise() override;
    void RestoreAreaUpgrade(EAreaUpgradeType upgradeType, int level) override;
    void ProcessAreaUpgrade(EAreaUpgradeType upgradeType, int level) override;
    void OnPressed() override;
    double GetAreaUpgradeCost() const override;

    void OnUpdate() override;

protected:
    void OnLevelUp() override;

private:
    void ReadSeatingSpeed();
    void ToggleTapHere(bool isShown);
    void UpdateSeatCustomer();
    void SeatCustomer();

    Ref<SceneObject> _tapHereText;
    bool _isActive = false;
    bool _isInitialised = false;
    float _currentJobTime = 0;
    float _jobTime = 0;

    FIELDS(CafeAreaBase, _tapHereText, _currentJobTime)
};
