#pragma once

#include <cstddef>
#include <memory>
#include <vector>

#include "cafe/people/TimedWorker.h"
#include "platform/frame/Routine.h"

class IKControl;
class RichText;

/// Carries the money bags from their spot to the vault, and counts them at both ends.
class Manager final : public TimedWorker {
public:
    std::shared_ptr<Order> _pOrder() const override { return nullptr; }

    void SwitchState(EState state) override;
    /// Credits the deposit, shuts the vault and goes idle.
    void BankMoney();

    void OnCreate() override;
    void OnStart() override;
    void OnCharacterUpdate() override;
    void OnDestroy() override;

protected:
    void SetMoveSpeed() override;

private:
    static constexpr float SECONDS_BETWEEN_BAGS = 0.05f;

    void StartIdle();
    void StartCarrying();
    void ShowPopup();
    void UpdateState();
    /// One frame of counting. Answers true once, when it is done.
    bool DoWork();

    Routine StackBags(std::size_t count);
    Routine BankAndShutVault();

    Ref<RichText> _moneyText;
    Ref<SceneObject> _moneyCanvas;
    Ref<IKControl> _ikControl;
    std::vector<Ref<SceneObject>> _moneyBags;
    bool _isCounting = false;

    FIELDS(Character, _moneyText, _moneyCanvas, _ikControl, _moneyBags)
};
