/*
 * Moves money to the vault in rounds: walk to the collection point, count there, carry the bags
 * over, count again, bank the money and go idle. SwitchState does what a state needs on entry, and
 * UpdateState checks in each frame whether it is over. StartIdle asks Management for the next
 * round. Carrying and banking also start routines, which run on beside the frame updates.
 */
#include "cafe/people/Manager.h"

#include <algorithm>

#include "cafe/CafeController.h"
#include "cafe/areas/Management.h"
#include "cafe/areas/MoneyCollectionPointController.h"
#include "cafe/people/IKControl.h"
#include "economy/currency/CurrencyController.h"
#include "flow/GameController.h"
#include "gamedata/GameData.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/object/Registration.h"
#include "platform/ui/RichText.h"
#include "platform/walking/PathfindingAgent.h"
#include "platform/world/ModelRenderer.h"
#include "screens/hud/ScreenCafeRoot.h"
#include "tutorial/FtueController.h"

REGISTER(Manager)

void Manager::OnCreate() {
    Character::OnCreate();
    _renderer = Object().GetBelow<ModelRenderer>();
    SwitchState(EState::IDLE);
}

void Manager::OnStart() {
    Character::OnStart();
    RegisterWithController();
}

void Manager::OnDestroy() {
    Character::OnDestroy();
    UnregisterFromController();
}

void Manager::SwitchState(EState state) {
    Character::SwitchState(state);
    const Ref<MoneyCollectionPointController> moneySpot = MoneyCollectionPointController::_pInstance();
    const Ref<Management> office = Management::_pInstance();
    // If one of these is absent, the state still goes to the base class but its entry action is
    // dropped.
    if (!moneySpot || !office || !ScreenCafeRoot::_pInstance() || !CafeController::_pExists()) return;
    switch (state) {
        case EState::IDLE:
            return StartIdle();
        case EState::WALK_TO_MONEY_COLLECTION_POINT:
            return SetDestination(moneySpot->_pMoneyCollectionPoint()->Position());
        case EState::COLLECTING_MONEY:
            ToggleAgentActive(false);
            office->OnMangerReachCollectionPoint();
            return ShowPopup();
        case EState::TAKE_MONEY_TO_VAULT:
            return StartCarrying();
        case EState::DEPOSIT_MONEY:
            office->OnManagerReachVault();
            return ShowPopup();
        default:
            return;
    }
}

void Manager::StartIdle() {
    ToggleAgentActive(false);
    if (_moneyCanvas) _moneyCanvas->SetActive(false);
    if (_ikControl) _ikControl->SetIkActive(false);
    // The bags stay in view through the count at the vault and are hidden only here, when the
    // round is over.
    for (const Ref<SceneObject>& bag : _moneyBags) {
        if (bag) bag->SetActive(false);
    }
    Management::_pInstance()->TryTriggerManagerCollectMoney();
}

void Manager::StartCarrying() {
    if (_ikControl) _ikControl->SetIkActive(true);
    SetDestination(Management::_pInstance()->_pVaultPoint()->Position());
    int numBags = 0;
    MoneyCollectionPointController::_pInstance()->RemoveMoneyBags(numBags);
    // RemoveMoneyBags has filled in numBags. With 12 bags and 8 models, 8 are shown; the cap also
    // keeps StackBags within the list.
    StartRoutine(StackBags(std::min(static_cast<std::size_t>(numBags), _moneyBags.size())));
}

Routine Manager::StackBags(std::size_t count) {
    for (std::size_t i = 0; i < count; ++i) {
        if (_moneyBags[i]) _moneyBags[i]->SetActive(true);
        // Eight bags take 0.4 seconds, as the wait follows the last one too.
        co_await WaitSeconds(SECONDS_BETWEEN_BAGS);
    }
    ToggleAgentActive(true);
}

void Manager::ShowPopup() {
    StartJob(GameController::_pGameData()->_pManagerJobTime());
    // Set afresh for both counts, since DoWork clears it at the end of each.
    _isCounting = true;
    ShowJobPopup(Popup::EPopupType::MANAGER, {});
}

void Manager::OnCharacterUpdate() {
    Character::OnCharacterUpdate();
    UpdateState();
    MovePopupOverhead();
}

void Manager::UpdateState() {
    const Ref<MoneyCollectionPointController> moneySpot = MoneyCollectionPointController::_pInstance();
    if (!moneySpot || !CurrencyController::_pExists() || !Management::_pInstance()) return;
    // Looked up in every frame, so a block also takes hold in the middle of a walk. A count under
    // way still goes on.
    ToggleAgentActive(!FtueController::_pBlockManager());
    switch (_state) {
        case EState::IDLE:
            RotateToTargetPosition(moneySpot->Position(), ROTATION_SPEED);
            break;
        case EState::WALK_TO_MONEY_COLLECTION_POINT:
            if (_isAtDestination) SwitchState(EState::COLLECTING_MONEY);
            break;
        case EState::COLLECTING_MONEY:
            if (DoWork()) SwitchState(EState::TAKE_MONEY_TO_VAULT);
            break;
        case EState::TAKE_MONEY_TO_VAULT:
            if (_isAtDestination) SwitchState(EState::DEPOSIT_MONEY);
            break;
        case EState::DEPOSIT_MONEY:
            if (DoWork()) BankMoney();
            break;
        default:
            break;
    }
}

bool Manager::DoWork() {
    // While BankAndShutVault waits for the door, the state is still DEPOSIT_MONEY and this is
    // called in every frame. The cleared flag keeps it from answering true again, which would
    // start a second banking routine. The multiplier of 1 means that dish buffs do not hurry the
    // manager.
    if (!_isCounting || !AdvanceJob(1)) return false;
    _isCounting = false;
    RemovePopup();
    return true;
}

void Manager::BankMoney() { StartRoutine(BankAndShutVault()); }

Routine Manager::BankAndShutVault() {
    const Ref<MoneyCollectionPointController> moneySpot = MoneyCollectionPointController::_pInstance();
    // Money is credited only for a deposit on its way, which is marked as banked first. The door
    // and the return to idle follow in either case.
    if (moneySpot->IsDepositOnItsWay()) {
        moneySpot->MarkDepositAsBanked();
        CurrencyController::_pInstance()->BankMoneyFromManager();
    }
    // A door clip that is still playing is allowed to end before the closing one starts; without a
    // door there is no wait.
    const Ref<ClipPlayer> door = Management::_pInstance()->_pVaultDoorAnimation();
    while (door && door->IsPlaying()) co_await NextFrame();
    Management::_pInstance()->PlayVaultDoorAnimation(false);
    SwitchState(EState::IDLE);
}

void Manager::SetMoveSpeed() {
    const Ref<Management> office = Management::_pInstance();
    if (!_agent || !office) return;
    const float speed = static_cast<float>(office->_pManagerMoveSpeed()) * CafeSpeedFactor();
    const bool isInLesson = FtueController::IsModuleRunning(FtueModuleBase::EModuleType::GAME_LOOP);
    // In the lesson the manager walks at 6 whatever the office's speed. Otherwise a speed of 2 at
    // factor 2 gives 4, and 4 at factor 2 is held to 6.
    _agent->_pMaxSpeed(isInLesson ? MAX_SPEED : std::min(speed, MAX_SPEED));
    AddSpeedBoostModifier();
}
