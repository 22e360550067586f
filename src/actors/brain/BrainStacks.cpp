// The half of BrainActorBase that keeps the stacks of behaviours. A hook of a behaviour may push and pop, so no top is
// remembered across one.

#include <algorithm>

#include <fmt/format.h>

#include "actors/behaviours/BehaveAttackMeleeCore.h"
#include "actors/behaviours/BehaveAttackRangedCore.h"
#include "actors/behaviours/BehaveMoveToPosition.h"
#include "actors/behaviours/BehaveMoveToTarget.h"
#include "actors/behaviours/BehaveMoveWithinRange.h"
#include "actors/behaviours/BehavePool.h"
#include "actors/behaviours/BehaveReturnHome.h"
#include "actors/behaviours/ZCSBehaveAtNodeDefault.h"
#include "actors/behaviours/ZCSBehaveTraverseLinkWaitOnThreat.h"
#include "actors/brain/BrainActorBase.h"
#include "actors/parts/ActorLogicBase.h"
#include "actors/paths/PathNodeGroup.h"
#include "platform/base/Log.h"

namespace TovixActor {

namespace {
/// Null for what is no behaviour.
BrainActorBase::Behaviour MakeBuiltInBehaviour(eBehaviourCore kind) {
    switch (kind) {
        using enum eBehaviourCore;
        case ATTACK_RANGED_CORE:
            return std::make_shared<BehaveAttackRangedCore>();
        case MOVE_WITHIN_RANGE:
            return std::make_shared<BehaveMoveWithinRange>();
        case MOVE_TO_TARGET:
            return std::make_shared<BehaveMoveToTarget>();
        case ATTACK_MELEE_CORE:
            return std::make_shared<BehaveAttackMeleeCore>();
        case MOVE_TO_POSIITON:
            return std::make_shared<BehaveMoveToPosition>();
        case ZCS_AT_NODE_DEFAULT:
            return std::make_shared<ZCSBehaveAtNodeDefault>();
        case ZCS_TRAVERS_LINK_DEFAULT:
            return std::make_shared<ZCSBehaveTraverseLinkDefault>();
        case ZCS_TRAVERS_LINK_WAIT_ON_THREAT:
            return std::make_shared<ZCSBehaveTraverseLinkWaitOnThreat>();
        case RETURN_HOME:
            return std::make_shared<BehaveReturnHome>();
        // Values that name no behaviour, such as NONE, end here, and CreateBehaviour reports the
        // null as an error.
        default:
            return nullptr;
    }
}

void GiveBack(BehaveBase& behaviour) {
    // Shutdown runs while the behaviour is still lent; once freed, the pool may lend it to another
    // brain.
    behaviour.Shutdown();
    BehavePool::_pInstance().FreeBehaviour(behaviour._pBehaviourType(), behaviour._pIdBehave());
}

void WarnOfPushWithoutStack(const std::string& behaviour) {
    Log::Warning(
        fmt::format("{}PushBehaviour - not type was specified so we dont know which list to add the new behaviour to, "
                    "nothing will be done. behaviour: {}",
                    BrainActorBase::DEBUG_LOG_PREFIX, behaviour));
}
}  // namespace

// ---- kinds

eBehaviourCore BrainActorBase::GetBehaviourEnumFromNameString(std::string_view name) const {
    using enum eBehaviourCore;
    const auto kind = EnumFromText<eBehaviourCore>(name);
    // These entries parse but are no kinds to run. USE_DEFAULT as a stored default would make
    // RevertToDefaultBehaviours and PushBehaviour call each other without end.
    if (kind && kind != USE_DEFAULT && kind != NO_CHANGE && kind != NUM_BEHAVIOURS) return *kind;
    Log::Warning(fmt::format("{}GetBehaviourEnumFromNameString - enum entry not found: {}", DEBUG_LOG_PREFIX, name));
    return NONE;
}

void BrainActorBase::CreateBehaviour(eBehaviourCore kind, Behaviour& behaviour) {
    behaviour = MakeBuiltInBehaviour(kind);
    if (behaviour) return;
    Log::Error(
        fmt::format("{}CreateBehaviour - ERROR, unknown Behaviour type: {}", DEBUG_LOG_PREFIX, static_cast<int>(kind)));
}

// ---- questions

std::span<const eBType> BrainActorBase::StacksMeantBy(eBType type) {
    const std::span<const eBType> all = ALL_STACKS;
    // The value of the type serves as index, so ALL_STACKS has to keep the order of the enum. Any
    // value that is not one stack means all of them, not just NUM_BTYPE.
    return IsOneStack(type) ? all.subspan(static_cast<std::size_t>(type), 1) : all;
}

BrainActorBase::Behaviour BrainActorBase::GetCurrentBehaviourOfType(eBType type) const {
    // The size is 0 for a type that is no stack, which keeps StackOf from indexing outside the
    // array.
    return GetBehaviourStackSizeOfType(type) > 0 ? StackOf(type).back() : nullptr;
}

eBehaviourCore BrainActorBase::GetCurrentBehaviourIdFromType(eBType type) const {
    const Behaviour top = GetCurrentBehaviourOfType(type);
    return top ? top->_pBehaviourType() : eBehaviourCore::NONE;
}

eBehaviourCore BrainActorBase::GetDefaultBehaviourOfType(eBType type) const {
    return IsOneStack(type) ? _defaultBehaviours[static_cast<std::size_t>(type)] : eBehaviourCore::NONE;
}

int BrainActorBase::GetBehaviourStackSizeOfType(eBType type) const {
    return IsOneStack(type) ? static_cast<int>(StackOf(type).size()) : 0;
}

bool BrainActorBase::_pBehaveControllingOrientation() const {
    return std::ranges::any_of(_behaviour, [](const Stack& stack) {
        return !stack.empty() && stack.back()->_pBehaviourControllingOrientation();
    });
}

eBType BrainActorBase::FindRunning(eBehaviourCore kind, eBType among) const {
    for (const eBType type : StacksMeantBy(among)) {
        // Only tops are compared: a paused behaviour of that kind further down does not count as
        // running.
        if (!StackOf(type).empty() && StackOf(type).back()->_pBehaviourType() == kind) return type;
    }
    return eBType::NUM_BTYPE;
}

// ---- changes

void BrainActorBase::InitialiseBehaviours() {
    RemoveBehaviour(eBType::NUM_BTYPE);
    // Defaults from an earlier Initialise must not survive where the blueprint has no such
    // property.
    _defaultBehaviours.fill(eBehaviourCore::NONE);
    _hasStacks = true;
}

void BrainActorBase::RunTops(void (BehaveBase::*step)()) {
    for (const eBType type : ALL_STACKS) {
        // Each top is looked up at its turn, so what the MOVE top pushes onto ATTACK still runs in
        // this pass. The local copy keeps a behaviour alive that pops itself during its step.
        if (const Behaviour top = GetCurrentBehaviourOfType(type)) (*top.*step)();
    }
}

BrainActorBase::Behaviour BrainActorBase::PushBehaviour(eBehaviourCore kind, eBType type, bool replace,
                                                        const Arguments& initData) {
    if (!IsOneStack(type)) {
        WarnOfPushWithoutStack(std::to_string(static_cast<int>(kind)));
        return nullptr;
    }
    if (!_hasStacks) return nullptr;
    // NONE and USE_DEFAULT are orders to the stack rather than kinds. They return null although
    // they did their work, so null alone does not mean failure.
    if (kind == eBehaviourCore::NONE) {
        RemoveBehaviour(type);
        return nullptr;
    }
    if (kind == eBehaviourCore::USE_DEFAULT) {
        RevertToDefaultBehaviours(type);
        return nullptr;
    }
    // Checked before replace is considered: a kind on top of MOVE is refused for ATTACK, and for
    // MOVE itself too.
    if (const eBType running = FindRunning(kind, eBType::NUM_BTYPE); IsOneStack(running)) {
        Log::Info(
            fmt::format("{}PushBehaviour - Behaviour not added because we already have one of that kind running. "
                        "Behaviour Requested: {}, Type Requested: {}, Type Already Running: {}",
                        DEBUG_LOG_PREFIX, static_cast<int>(kind), EnumText(type), EnumText(running)));
        return nullptr;
    }

    // Borrowed before the stack is touched: otherwise a failure would leave the old top paused for good.
    Behaviour behaviour;
    BehavePool::_pInstance().GetBehaviour(kind, behaviour, *this);
    if (!behaviour) return nullptr;
    // Popping unpauses the one beneath, and the next line pauses it again: replacing B by C in [A,
    // B] gives [A, C], with A paused.
    if (replace) PopTop(type);
    PauseTop(type);
    behaviour->InitialiseData(initData);
    behaviour->_pBType(type);
    StackOf(type).push_back(behaviour);
    return behaviour;
}

BrainActorBase::Behaviour BrainActorBase::PushBehaviour(Behaviour behaviour, eBType type, bool replace,
                                                        const Arguments& initData) {
    if (!behaviour) return nullptr;
    BehaveBase& pushed = *behaviour;
    if (!IsOneStack(type)) {
        WarnOfPushWithoutStack(ShortTypeName(typeid(pushed)));
        return nullptr;
    }
    if (!_hasStacks) return nullptr;
    if (replace) PopTop(type);
    // Runs after the replacing pop and may take a second one: pushing another X onto [X, B] with
    // replace removes B, then the X that surfaced.
    PopBehaviour(pushed._pBehaviourType(), eBType::NUM_BTYPE);
    PauseTop(type);
    // Has to follow the pops: if the pushed object was itself a running top, GiveBack has just
    // returned it to the pool.
    BehavePool::_pInstance().MarkAsLent(pushed, *this);
    pushed._pOwnerBrain(*this);
    StackOf(type).push_back(behaviour);
    pushed._pBType(type);
    // Here the behaviour is already the top when its data arrives, unlike in the overload by kind,
    // which adds it afterwards.
    pushed.InitialiseData(initData);
    return behaviour;
}

void BrainActorBase::PauseTop(eBType type) {
    if (const Behaviour top = GetCurrentBehaviourOfType(type)) top->Pause();
}

// When no stack matches, FindRunning answers NUM_BTYPE, for which PopTop finds no top and does
// nothing.
void BrainActorBase::PopBehaviour(eBehaviourCore kind, eBType type) { PopTop(FindRunning(kind, type)); }

void BrainActorBase::PopTop(eBType type) {
    const Behaviour popped = GetCurrentBehaviourOfType(type);
    if (!popped) return;
    // Taken off before its Shutdown, so the hook already sees the stack without it.
    StackOf(type).pop_back();
    GiveBack(*popped);
    if (const Behaviour top = GetCurrentBehaviourOfType(type)) top->UnPause();
}

void BrainActorBase::RemoveBehaviour(eBType type) {
    for (const eBType each : StacksMeantBy(type)) {
        Stack& stack = StackOf(each);
        // Empties from the bottom, so no paused behaviour is woken just to be removed. The count
        // is fixed at the start: if A of [A, B] pushes C while shutting down, B goes next and C
        // stays, and the loop still ends.
        for (std::size_t left = stack.size(); left > 0 && !stack.empty(); --left) {
            const Behaviour bottom = stack.front();
            stack.erase(stack.begin());
            GiveBack(*bottom);
        }
    }
}

void BrainActorBase::RevertToDefaultBehaviours(eBType type) {
    for (const eBType each : StacksMeantBy(type)) {
        const eBehaviourCore kind = GetDefaultBehaviourOfType(each);
        // Only a default on top is spared. With [default, X] both are removed and the default is
        // borrowed afresh.
        if (FindRunning(kind, each) == each) continue;
        RemoveBehaviour(each);
        if (kind != eBehaviourCore::NONE) PushBehaviour(kind, each);
    }
}

// ---- path-node scripts

bool BrainActorBase::ZanderConstructorScriptEnter(Ref<PathNodeGroup> pathNodeGroup) {
    if (!_ownerActor || !pathNodeGroup || !_hasStacks) return false;
    if (!_zcsInfo) _zcsInfo = std::make_shared<ZcsInfo>();
    const std::shared_ptr<PathNode> head = pathNodeGroup->GetHeadNode();
    _zcsInfo->_pathNodePrevious = nullptr;
    _zcsInfo->_pathNodeCurrent = head;
    // Without a usable head the actor is not moved, though the info already points to this group's
    // head.
    if (!head || head->_atNodeBehaviour == eBehaviourCore::NONE) return false;
    _ownerActor->_pPosition(head->_pWorldPos());
    StopAllMovement(false);  // or it would set off for the place where it last stopped
    return ZanderConstructorScriptPushBehaviour(head->_atNodeBehaviour, false);
}

bool BrainActorBase::ZanderConstructorScriptPushBehaviour(eBehaviourCore zcsBehave, bool replace) {
    if (!_hasStacks) return false;
    Behaviour behaviour;
    BehavePool::_pInstance().GetBehaviour(zcsBehave, behaviour, *this);
    if (!behaviour) return false;
    auto* const scripted = dynamic_cast<ZCSBehaveBase*>(behaviour.get());
    if (scripted && scripted->_pIsZcsBehaviour()) {
        // Set before the push, because that calls InitialiseData, which can then use the nodes.
        scripted->_pZcsInfo(_zcsInfo);
    } else {
        Log::Warning(
            fmt::format("{}ZanderConstructorScriptPushBehaviour - was are entering a ZCScript but are popping a "
                        "non Zcs behaviour this should not happen, Behaviour: {}",
                        DEBUG_LOG_PREFIX, static_cast<int>(zcsBehave)));
    }
    // Pushes the object rather than the kind, so a running behaviour of the same kind makes way
    // instead of blocking the next node's.
    PushBehaviour(behaviour, eBType::MOVE, replace);
    return true;
}

void BrainActorBase::ZanderConstructorScriptExit() {
    if (!_zcsInfo) return;
    // Taken before the info is reset; without a current node the old home stays. The info object
    // itself is kept for the next script.
    if (_zcsInfo->_pathNodeCurrent) _homePosition = _zcsInfo->_pathNodeCurrent->_pWorldPos();
    _zcsInfo->Reset();
}

}  // namespace TovixActor
