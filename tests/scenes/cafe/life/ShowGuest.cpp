/*
 * Runs the whole life of a guest as one endless routine: along the street, into the queue, onto a
 * chair, through the meal and out again. The routine stops at two points until somebody else
 * changes a field: CallTo sets the seat, which ends the queuing, and Serve clears the waiting
 * time, which lets the meal begin. The same object then walks on to the end of the street and
 * comes back with another look.
 */
#include "ShowGuest.h"

#include <fmt/format.h>

#include "ShowHost.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/object/Registration.h"

REGISTER(ShowGuest)

namespace {
const int IS_EATING = Animator::Id("IsEating_b"), IS_PAYING = Animator::Id("IsPaying_b"),
          IDLE_INDEX = Animator::Id("IdleIndex");

constexpr int LOOKS = 20;
constexpr float SHORTEST_MEAL = 75, LONGEST_MEAL = 115;
// The burger stands here twice and so is drawn more often than the others.
constexpr const char* DISHES[] = {"food-burger", "food-fries",  "food-soda",  "food-hotdog",
                                  "food-shake",  "food-burger", "food-juice", "food-salad"};
/// Looking at the player, where the queue is.
constexpr float TOWARDS_PLAYER = 180;
}  // namespace

void ShowGuest::Begin(int number, int seat) {
    Dress(number);
    Animator().SetInt(IDLE_INDEX, number % 10);
    _seat = seat;
    if (seat >= 0) {
        SitAt(Host().SeatPlace(seat), Host().SeatTurn(seat));
        // Set before Serve, which does nothing for a guest who is not waiting. The random start
        // gives those who are not served at once different waiting times, by which the host picks
        // a table.
        _waitsSince = Clock::Time() - Random::Value() * 10;
        if (Random::Value() < 0.6f) Serve();
    } else {
        SetPosition(Host().SomewhereInTheStreet());
    }
    // Comes last, because Live looks at the seat first.
    StartRoutine(Live());
}

void ShowGuest::Dress(int look) {
    // Looks 0 to 19 become customer-01 to customer-20. Live adds 7 each time: 19 becomes 26, then
    // 6, which is customer-07. As 7 and 20 share no divisor, all twenty come up before one
    // returns.
    _look = look % LOOKS;
    _skin->SetModel(fmt::format("customer-{:02}", _look + 1));
}

void ShowGuest::Serve() {
    if (!_waitsSince) return;
    _waitsSince.reset();
    _dish->SetModel(DISHES[Random::Range(0, static_cast<int>(std::size(DISHES)))]);
    _dish->Object().SetActive(true);
}

Routine ShowGuest::Live() {
    // Those who sit there from the beginning leave one after the other.
    if (_seat >= 0) co_await Dine(Random::Range(0.0f, LONGEST_MEAL));
    for (;;) {
        // The farther end, so that he crosses the street; if the queue is full he simply walks
        // back across it.
        const Vec3 end = Host().EndOfStreet(Position());
        co_await WalkTo(end, end.x > 0 ? 90 : -90);
        // Nobody sees the end of the street.
        Dress(_look + 7);
        if (!Host().JoinQueue(*this)) continue;
        co_await Queue();
        co_await Dine(Random::Range(SHORTEST_MEAL, LONGEST_MEAL));
    }
}

Routine ShowGuest::Queue() {
    co_await WalkPast(Host().EndOfQueue());
    while (_seat < 0) {
        const int place = Host().PlaceInQueue(*this);
        // While he walks up he cannot be called, so the seat cannot change under way.
        _isWaiting = false;
        co_await WalkTo(Host().QueuePoint(place), place % 2 ? -90 : TOWARDS_PLAYER);
        _isWaiting = true;
        // When those in front move up, his place changes and he walks to the next point. If it
        // changed during the walk, the wait ends at once.
        co_await WaitUntil([this, place] { return _seat >= 0 || Host().PlaceInQueue(*this) != place; });
    }
    _isWaiting = false;
    const Vec3 beside = Host().BesideSeat(_seat, Position());
    co_await WalkTo(
        beside, glm::degrees(std::atan2(Host().SeatPlace(_seat).x - beside.x, Host().SeatPlace(_seat).z - beside.z)));
    co_await HopTo(Host().SeatPlace(_seat), Host().SeatTurn(_seat), true);
    // Only now can the host take his order, not while he is still walking or hopping.
    _waitsSince = Clock::Time();
}

Routine ShowGuest::Dine(float seconds) {
    co_await WaitUntil([this] { return !_waitsSince; });
    Animator().SetBool(IS_EATING, true);
    _bite->SetActive(true);
    co_await WaitSeconds(seconds);
    Animator().SetBool(IS_EATING, false);
    _bite->SetActive(false);
    _dish->Object().SetActive(false);
    ++_meals;

    Animator().SetBool(IS_PAYING, true);
    _coin->SetActive(true);
    co_await WaitSeconds(2);
    Animator().SetBool(IS_PAYING, false);
    _coin->SetActive(false);

    const Vec3 door = Host().Door();
    const Vec3 beside = Host().BesideSeat(_seat, door);
    // Both points are put at the same height, so that he faces level, away from the chair.
    co_await HopTo(beside, LookRotation(beside - Vec3(Position().x, beside.y, Position().z)), false);
    // Freed after the hop, so that nobody is sent to a chair that is still taken. The seat must
    // then be -1, or the next Queue would skip its waiting.
    Host().Free(_seat);
    _seat = -1;
}
