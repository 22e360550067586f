/*
 * Runs one endless routine that waits for an order, or skips that when it has a fixed goal, then
 * shows the load, walks it there and hides it again, while the hands follow the load whenever it
 * is active.
 */
#include "ShowWaiter.h"

#include "ShowHost.h"
#include "platform/base/Random.h"
#include "platform/object/Registration.h"

REGISTER(ShowWaiter)

namespace {
constexpr float FACING_PLAYER = 180;
/// Where the load is, seen from the body's joint.
constexpr Vec3 BEFORE_THE_CHEST{0, 0.37f, 0.42f};
}  // namespace

void ShowWaiter::OnStart() {
    ShowPerson::OnStart();
    Animator()._OnPlaceHands.Add<&ShowWaiter::PlaceHands>(*this);
    StartRoutine(Work());
}

void ShowWaiter::PlaceHands() {
    if (!_load->IsActive()) return;
    const Mat4 body = Object().GetBelow<FigureRenderer>()->JointPlace("body");
    for (const auto& [hand, side] :
         {std::pair(FigureAnimator::Hand::LEFT, -1), std::pair(FigureAnimator::Hand::RIGHT, 1)}) {
        Animator().HoldAt(hand, Vec3(body * Vec4(BEFORE_THE_CHEST + RIGHT * (_grip * static_cast<float>(side)), 1)), 1);
    }
}

Routine ShowWaiter::Work() {
    for (;;) {
        co_await WalkTo(_from, 0);
        // With a fixed goal no order is taken and the table stays -1. Otherwise a negative answer
        // means no order yet, and the question is repeated every 0.2 seconds.
        int table = -1;
        while (!_to && (table = Host().TakeOrder()) < 0) co_await WaitSeconds(0.2);
        co_await WaitSeconds(Random::Range(0.5f, 1.5f));
        _load->SetActive(true);
        const Vec3 goal = _to ? *_to : Host().OrderPoint(table);
        co_await WalkTo(goal, _to ? 0 : FACING_PLAYER);
        co_await WaitSeconds(0.4);
        _load->SetActive(false);
        if (!_to) Host().ServeTable(table);
        co_await WaitSeconds(0.5);
    }
}
