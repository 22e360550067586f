#pragma once

#include <vector>

#include "cafe/areas/CafeAreaBase.h"
#include "core/singletons/WithInstance.h"

class ClipPlayer;
class Customer;
class QueuePoint;

/// The promoter at the door. He owns the queue and sends passers-by into it: when his countdown ends, when he is
/// tapped, and in every frame while the auto-queue boost runs. He has no level and opens no panel.
class AdGuy final : public WithInstance<AdGuy, CafeAreaBase> {
public:
    /// For every tap that is accepted, whether somebody came or not.
    static inline PerRun<Event<>> _OnAttractCustomer;
    /// Somebody was sent into the queue.
    static inline PerRun<Event<>> _OnCustomerEnter;

    // ---- the queue; point 0 is its front

    const std::vector<Ref<QueuePoint>>& _pQueuePoints() const { return _queuePoints; }
    /// -1 for a point of no queue.
    int GetQueuePointIndex(Ref<QueuePoint> point) const;
    Ref<QueuePoint> GetQueuePointAtIndex(int index) const;
    /// Those who are still on their way to the queue count, too.
    bool _pIsAnySpaceInQueue() const;
    /// Points that somebody holds.
    int _pNumCustomersInQueue() const;
    /// Only once it has arrived there.
    Ref<Customer> GetCustomerFromFrontOfQueue() const;
    /// Whether somebody stands at the front, ready to be seated.
    static bool IsCustomerAtEndOfQueue();
    /// Of whoever holds the front point; zero while nobody does.
    static Vec3 _pCustomerInQueuePosition();

    // ---- attracting

    float _pJobTime() const { return _jobTime; }
    /// A shorter interval cuts the running countdown, a longer one leaves it.
    void SetAttractJobTime(float seconds);
    void SetAutoQueue(bool isAutoQueue) { _isAutoQueue = isAutoQueue; }

    void Initialise() override;
    void OnPressed() override;

    void OnUpdate() override;

private:
    void AddRandomCustomersInQueue();
    void ToggleTapHere(bool isShown);
    void UpdateAttractCustomer();
    void AttractCustomer();
    void SayQuote() const;
    Ref<Customer> CustomerAtFront() const;

    Ref<SceneObject> _tapHereText;
    std::vector<Ref<QueuePoint>> _queuePoints;
    Ref<ClipPlayer> _tapAnimation;
    bool _isTapAreaActive = false;
    bool _isInitialised = false;
    float _currentJobTime = 0;
    bool _isAutoQueue = false;
    float _jobTime = 0;

    FIELDS(CafeAreaBase, _tapHereText, _queuePoints, _tapAnimation, _currentJobTime, _jobTime)
};
