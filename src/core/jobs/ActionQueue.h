#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "core/jobs/Identity.h"
#include "core/jobs/SimpleIntegerIdGenerator.h"
#include "platform/base/Enum.h"
#include "platform/base/PerRun.h"
#include "platform/object/Event.h"

namespace TovixEngine {

/// Runs actions in order, as many at a time as its owner allows. An asynchronous action goes on until its completion is
/// reported. Actions, events and callbacks may add, complete and cancel actions.
class ActionQueue {
public:
    MEMBER_ENUM(EActionState, NULL_ = 0, WAITING = 1, ACTIVE = 2, COMPLETE = 3, CANCELLED = 4)
    /// Last of all, before everything that waits, or that and started at once.
    MEMBER_ENUM(EActionStart, LAST = 0, NEXT = 1, NOW = 2)
    /// When ended actions leave the list: all at once, each by itself, or not before a reset.
    MEMBER_ENUM(EActionRemovePolicy, ON_ALL_ENDED = 0, ON_ONE_ENDED = 1, UNMANAGED = 2)

    using Action = std::function<void()>;

    explicit ActionQueue(std::string name = QUEUE_NAME_DEFAULT) : _name(std::move(name)) {}
    ActionQueue(const ActionQueue&) = delete;
    ActionQueue& operator=(const ActionQueue&) = delete;

    /// With the id of the action. Cancelled actions end, too.
    Event<int> _pOnActionStarted;
    Event<int> _pOnActionEnded;
    Event<> _pOnAllActionsEnded;

    /// Answers the action's id, unique among all queues, or -1 for an empty action. onActionAdded gets the id before
    /// the action can start.
    int AddAction(Action action, const std::function<void(int actionId)>& onActionAdded = {},
                  bool isAsyncAction = false, std::string name = {}, const Identity& groupId = {},
                  EActionStart start = EActionStart::LAST);
    /// The end of an asynchronous action. One that was cancelled is left alone.
    void OnActionComplete(int actionId);

    /// Starts waiting actions while it is allowed; the question comes before each.
    void DoActions(const std::function<bool()>& isNextActionAllowed = {});
    /// Starts waiting actions until this many have been started, those already active included.
    void DoActions(int maxActions);
    void DoActions(double maxSeconds, const std::function<double()>& getSystemSeconds);

    void CancelAction(int actionId);
    void CancelActions(const Identity& groupId);
    /// Without a group, whether the whole queue has nothing left. True for an unknown group.
    bool IsAllActionsEnded(const Identity& groupId) const;

    /// Forgets every action. Nobody is told.
    void Reset();
    void SetActionRemovePolicy(EActionRemovePolicy removePolicy) { _removePolicy = removePolicy; }

    /// Nothing waits.
    bool _pIsEmpty() const { return !_pIsNextAction(); }
    /// Nothing waits and nothing is active.
    bool _pIsAllActionsEnded() const { return _pIsEmpty() && _numActive == 0; }
    /// Ended actions included, as long as they are in the list.
    int _pTotalCount() const { return static_cast<int>(_nodes.size()); }
    int _pActiveCount() const { return _numActive; }

private:
    static constexpr const char* QUEUE_NAME_DEFAULT = "unnamed queue";
    static constexpr const char* ACTION_NAME_DEFAULT = "unnamed action";

    struct Node {
        int _actionId;
        Action _action;
        bool _isAsync;
        std::string _name;
        EActionState _state = EActionState::NULL_;
    };
    using NodeRef = std::shared_ptr<Node>;

    bool _pIsNextAction() const { return _nextNode < _nodes.size(); }
    std::string _pLogTag() const { return "[ActionQueue:" + _name + "] "; }

    NodeRef FindNode(int actionId) const;
    std::vector<int>* FindGroup(const Identity& groupId);
    void DoNextAction();
    void EndAction(const NodeRef& node, EActionState state);
    bool TellWhenAllEnded();
    void LogUnexpectedState(const Node& node) const;

    static inline PerRun<SimpleIntegerIdGenerator> _sActionIdGenerator;

    std::string _name;
    EActionRemovePolicy _removePolicy = EActionRemovePolicy::ON_ALL_ENDED;
    std::vector<NodeRef> _nodes;
    std::vector<std::pair<Identity, std::vector<int>>> _actionGroups;
    std::size_t _nextNode = 0;
    int _numActive = 0;
};

}  // namespace TovixEngine
