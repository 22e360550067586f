/*
 * Keeps actions in one list that _nextNode divides: entries before it have had their turn, those
 * from it on are waiting. DoActions moves the border forward and runs each action, while EndAction
 * is the common way out for completed, failed and cancelled ones. Events and actions may call back
 * into the queue at any of these points, so the code looks at states and positions again after
 * each call out. Nodes are shared, which keeps the one in hand alive even if the list drops it.
 */
#include "core/jobs/ActionQueue.h"

#include <algorithm>

#include "platform/base/Log.h"
#include "platform/object/Errors.h"

namespace TovixEngine {

int ActionQueue::AddAction(Action action, const std::function<void(int actionId)>& onActionAdded, bool isAsyncAction,
                           std::string name, const Identity& groupId, EActionStart start) {
    if (!action) return -1;
    const int id = _sActionIdGenerator->_pNew();
    if (name.empty()) name = ACTION_NAME_DEFAULT;
    if (groupId) {
        if (std::vector<int>* group = FindGroup(groupId)) {
            group->push_back(id);
        } else {
            _actionGroups.push_back({groupId, {id}});
        }
    }
    // Inserting at _nextNode puts the action ahead of all that wait but behind those that had
    // their turn.
    const auto place = start == EActionStart::LAST ? _nodes.end() : _nodes.begin() + static_cast<long>(_nextNode);
    _nodes.insert(place, std::make_shared<Node>(
                             Node{id, std::move(action), isAsyncAction, std::move(name), EActionState::WAITING}));
    if (onActionAdded) onActionAdded(id);
    // The callback may have emptied or reset the queue, so it is asked again whether something
    // waits.
    if (start == EActionStart::NOW && _pIsNextAction()) DoNextAction();
    return id;
}

void ActionQueue::OnActionComplete(int actionId) {
    const NodeRef node = FindNode(actionId);
    if (!node) {
        Log::Warning(_pLogTag() + "Failed to find action " + std::to_string(actionId));
    } else if (node->_state == EActionState::ACTIVE) {
        // Only an active action can complete. A report for a waiting or already completed one is
        // logged and changes nothing.
        EndAction(node, EActionState::COMPLETE);
    } else if (node->_state != EActionState::CANCELLED) {
        LogUnexpectedState(*node);
    }
}

void ActionQueue::DoActions(const std::function<bool()>& isNextActionAllowed) {
    while (_pIsNextAction() && (!isNextActionAllowed || isNextActionAllowed())) DoNextAction();
}

void ActionQueue::DoActions(int maxActions) {
    // The count goes on from the active actions: with 1 active and a maximum of 3, two more turns
    // follow, even if those actions end at once.
    DoActions([maxActions, count = _numActive]() mutable { return count++ < maxActions; });
}

void ActionQueue::DoActions(double maxSeconds, const std::function<double()>& getSystemSeconds) {
    const double start = getSystemSeconds();
    // The time is checked between actions only, so a long one can overrun the limit.
    DoActions([&, start] { return getSystemSeconds() - start < maxSeconds; });
}

void ActionQueue::CancelAction(int actionId) {
    const NodeRef node = FindNode(actionId);
    if (!node || (node->_state != EActionState::WAITING && node->_state != EActionState::ACTIVE)) return;
    EndAction(node, EActionState::CANCELLED);
}

void ActionQueue::CancelActions(const Identity& groupId) {
    const std::vector<int>* group = FindGroup(groupId);
    if (!group) return;
    const std::vector<int> ids = *group;  // the queue may reset itself meanwhile
    for (const int id : ids) CancelAction(id);
}

bool ActionQueue::IsAllActionsEnded(const Identity& groupId) const {
    if (!groupId) return _pIsAllActionsEnded();
    const auto group = std::ranges::find(_actionGroups, groupId, &std::pair<Identity, std::vector<int>>::first);
    return group == _actionGroups.end() || std::ranges::all_of(group->second, [this](int id) {
               const NodeRef node = FindNode(id);
               // An action no longer in the list counts as ended, since ended ones may be removed
               // while their ids stay in the group.
               return !node || node->_state == EActionState::COMPLETE || node->_state == EActionState::CANCELLED;
           });
}

void ActionQueue::Reset() {
    // An action that runs just now must not count when it returns.
    for (const NodeRef& node : _nodes) node->_state = EActionState::CANCELLED;
    _nodes.clear();
    _actionGroups.clear();
    _nextNode = 0;
    _numActive = 0;
}

ActionQueue::NodeRef ActionQueue::FindNode(int actionId) const {
    const auto found = std::ranges::find_if(_nodes, [&](const NodeRef& node) { return node->_actionId == actionId; });
    return found == _nodes.end() ? nullptr : *found;
}

std::vector<int>* ActionQueue::FindGroup(const Identity& groupId) {
    for (auto& [key, ids] : _actionGroups) {
        if (key == groupId) return &ids;
    }
    return nullptr;
}

void ActionQueue::DoNextAction() {
    // The border moves before anything is called, so a nested call takes the following action and
    // not this one again.
    const NodeRef node = _nodes[_nextNode++];
    // An action cancelled while waiting can still be in the list and is passed over when its turn
    // comes.
    if (node->_state == EActionState::CANCELLED) {
        TellWhenAllEnded();  // it may have been all that the end was waiting for
        return;
    }
    if (node->_state != EActionState::WAITING) return LogUnexpectedState(*node);

    node->_state = EActionState::ACTIVE;
    ++_numActive;
    _pOnActionStarted.Raise(node->_actionId);
    // A listener may have cancelled or completed the action, or reset the queue; then it must not
    // run.
    if (node->_state != EActionState::ACTIVE) return;
    const Action action = node->_action;  // it may end, and so release, itself
    const bool isFine = Guarded(_pLogTag() + node->_name, action);
    // The action may have ended itself or reset the queue. Ending it again would lower the active
    // count twice.
    if (node->_state != EActionState::ACTIVE) return;
    if (!isFine) {  // an asynchronous one would never report its end
        EndAction(node, EActionState::CANCELLED);
    } else if (!node->_isAsync) {
        EndAction(node, EActionState::COMPLETE);
    }
}

void ActionQueue::EndAction(const NodeRef& node, EActionState state) {
    // A waiting action was never counted as active, so cancelling it must leave the number alone.
    if (node->_state == EActionState::ACTIVE) --_numActive;
    node->_state = state;
    // The node may stay in the list for long; this lets go of whatever the action has captured.
    node->_action = nullptr;
    _pOnActionEnded.Raise(node->_actionId);
    const bool isTold = TellWhenAllEnded();
    if (_removePolicy != EActionRemovePolicy::ON_ONE_ENDED) return;
    // Looked up only now, because the listeners may have changed or reset the list.
    const auto place = std::ranges::find(_nodes, node);
    if (place == _nodes.end()) return;
    // Removing an entry before the border shifts the rest down: with _nextNode at 3, erasing index
    // 1 makes it 2. Otherwise a waiting action would be skipped.
    if (place - _nodes.begin() < static_cast<long>(_nextNode)) --_nextNode;
    _nodes.erase(place);
    // Cancelling the last waiting action leaves nothing to wait for only once it is erased, so the
    // question is repeated. If the end was already told, it is not told twice.
    if (!isTold) TellWhenAllEnded();
}

/// Whoever is told may add actions: then the queue goes on with them.
bool ActionQueue::TellWhenAllEnded() {
    if (!_pIsAllActionsEnded()) return false;
    _pOnAllActionsEnded.Raise();
    if (_removePolicy == EActionRemovePolicy::ON_ALL_ENDED && _pIsAllActionsEnded()) Reset();
    return true;
}

void ActionQueue::LogUnexpectedState(const Node& node) const {
    Log::Error(_pLogTag() + "Unexpected action state: " + EnumText(node._state));
}

}  // namespace TovixEngine
