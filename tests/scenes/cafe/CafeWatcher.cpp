/*
 * Compares each person in the café with how he was a frame ago and writes down what looks odd.
 * People are gathered once, at creation. After each frame Watch checks presence, then movement,
 * then how long a state has lasted, and stores the new values for the next comparison. The dearer
 * checks run in every sixth frame. Faults of people and of pools share one counter and one text,
 * while paid tables come in through an event and fill the books.
 */
#include "CafeWatcher.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include <fmt/format.h>

#include "cafe/people/Customer.h"
#include "cafe/people/Waiter.h"
#include "cafe/tables/Tile.h"
#include "core/pools/ObjectPoolProject.h"
#include "economy/buffs/BuffModifierController.h"
#include "flow/GameController.h"
#include "platform/animation/Animator.h"
#include "platform/frame/Clock.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/walking/WalkingGround.h"

namespace {
using EState = Character::EState;

constexpr int MOST_FAULTS = 8;
/// What changes slowly is looked at only in every so many frames.
constexpr int SLOW_LOOK = 6;

/// Metres a second, with room for the hop onto a chair.
constexpr float FASTEST_MOVE = 8;
constexpr float OUT_OF_SIGHT_X = 25;
/// The walkable ground ends an elbow's width before walls and tables.
constexpr float FARTHEST_OFF_THE_GROUND = 0.25f;
constexpr Rect QUEUE_LANE{0, -2.3f, 4, 2};
constexpr float LONGEST_SLIDE = 0.4f;
// Three full turns. Two directions are at most 180 degrees apart, so it takes at least seven looks
// in a row to get beyond this.
constexpr float MOST_DEGREES_ON_THE_SPOT = 1080;
constexpr float LONGEST_WALK = 30;
constexpr float LONGEST_JOB = 45;
constexpr float LONGEST_WAIT = 400;

bool IsSeated(EState state) {
    return state == EState::ORDERING || state == EState::WAITING_FOR_FOOD || state == EState::EATING ||
           state == EState::PAYING;
}

/// How long anybody may be in the state; 0 for as long as they like.
float Patience(EState state) {
    // For waiters the answer is not used: WatchProgress puts LONGEST_JOB in its place.
    switch (state) {
        case EState::IDLE:
        case EState::WANDERING:
        case EState::QUEUING:
        case EState::ANGRY:
            return 0;
        case EState::ORDERING:
        case EState::WAITING_FOR_FOOD:
        case EState::PAYING:
        case EState::FIND_CLOSEST_WORK_STATION:
            return LONGEST_WAIT;
        default:
            return LONGEST_WALK;
    }
}

// Leaves out the height, so that going up or down adds nothing to a speed or a distance.
float Along(Vec3 a, Vec3 b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }
}  // namespace

CafeWatcher& CafeWatcher::Start() { return SceneObject::Make("Watcher").Add<CafeWatcher>(); }

void CafeWatcher::OnCreate() {
    Tile::_OnAnyTileFinishedPaying->Add<&CafeWatcher::OnBillPaid>(*this);
    FindPeople();
}

void CafeWatcher::OnBillPaid(Tile& table, const std::vector<Ref<Customer>>& guests) {
    // Each bill is rounded by itself, which is not the same as rounding the sum: two bills of 10.2
    // make 20.4 in billed and 22 in billedRoundedUp, not 21.
    const double bill = BuffModifierController::ApplyModifersToCurrencyValue(
        GameDefines::ERevenueStream::INGAME_EARNINGS, table._pIncome(), GameController::_pCurrentCafe());
    ++bills;
    guestsPaid += static_cast<int>(guests.size());
    billed += bill;
    billedRoundedUp += std::ceil(bill);
}

void CafeWatcher::FindPeople() {
    std::vector<Ref<Character>> people = ObjectRegistry::FindAll<Character>();
    // Pooled people who are inactive now are taken in as well, so that they are watched as soon as
    // they appear. Nobody is added to the list later.
    for (const auto& guest :
         ObjectPoolProject::_pInstance()->Object().GetAllBelow<Character>(SceneObject::Which::ALL)) {
        if (!guest->Object().IsActiveInScene()) people.push_back(guest);
    }
    for (const Ref<Character>& person : people) {
        _people.push_back({.person = person, .wasThere = person->Object().IsActiveInScene()});
        // Holds only until the next push_back, which may move the whole list.
        Seen& seen = _people.back();
        seen.position = person->Position();
        seen.facing = person->Object().Forward();
        seen.state = person->_pState();
        // Those who already sit or are on their way count at once, because WatchProgress counts
        // only a change to WALK_TO_TABLE.
        if (seen.wasThere && (IsSeated(seen.state) || seen.state == EState::WALK_TO_TABLE)) ++guestsSeated;
    }
}

int CafeWatcher::GuestsInside() const {
    return static_cast<int>(std::ranges::count_if(_people, [](const Seen& seen) {
        return seen.wasThere && (IsSeated(seen.state) || seen.state == EState::WALK_TO_TABLE);
    }));
}

void CafeWatcher::OnLateUpdate() {
    ++_frames;
    for (Seen& seen : _people) Watch(seen);
    if (_frames % SLOW_LOOK == 0) WatchPools();
}

void CafeWatcher::Watch(Seen& seen) {
    const SceneObject& object = seen.person->Object();
    const bool isThere = object.IsActiveInScene();
    // While somebody is away his stored position grows old. That does no harm: in the frame of his
    // return wasThere is still false, so no speed is worked out from it.
    if (!isThere && !seen.wasThere) return;
    const Vec3 position = object.Position();
    // Somebody may reach the street's end and set out again from its beginning within one frame.
    const bool isBackAtTheStart = seen.position.x > OUT_OF_SIGHT_X && position.x < -OUT_OF_SIGHT_X;
    // A jump from x = 26 to x = -26 takes the other branch, which reports nothing that far out.
    // Taken as movement, those 52 m in one frame would be a jerk.
    if (isThere && seen.wasThere && !isBackAtTheStart) {
        WatchMovement(seen);
    } else if (std::abs((isThere ? position : seen.position).x) < OUT_OF_SIGHT_X) {
        Report(seen, isThere ? "pops into view" : "vanishes");
    }
    // Comes after WatchMovement, which therefore still judges by the state and the seconds of the
    // frame before.
    if (isThere) WatchProgress(seen);
    seen.wasThere = isThere;
    seen.position = position;
}

void CafeWatcher::WatchMovement(Seen& seen) {
    const SceneObject& object = seen.person->Object();
    const Vec3 position = object.Position();
    // The way of a single frame, even in a slow look, since Watch renews the position every time.
    // At 60 frames a second the limit of 8 m/s is about 0.13 m.
    const float speed = Along(position, seen.position) / Clock::Delta();
    if (speed > FASTEST_MOVE) Report(seen, fmt::format("jerks at {:.1f} m/s", speed));
    if (_frames % SLOW_LOOK != 0) return;

    const Vec3 facing = object.Forward();
    // The facing is renewed in slow looks only, so this is the turn of six frames together.
    const float turned = AngleBetween(std::exchange(seen.facing, facing), facing);
    // One look with a step or with hardly any turn starts the sum again, so turning round once
    // before walking off does not add up.
    seen.degreesTurnedOnTheSpot = speed < 0.3f && turned > 2 ? seen.degreesTurnedOnTheSpot + turned : 0;
    if (seen.degreesTurnedOnTheSpot > MOST_DEGREES_ON_THE_SPOT) Report(seen, "turns on the spot");
    if (IsSeated(seen.state) || speed == 0) return;

    // The body moves while the animation stands. Each such look stands for six frames: at 60
    // frames a second it adds 0.1 s, so about five of them exceed LONGEST_SLIDE.
    const bool isSliding = speed > 0.5f && object.GetBelow<Animator>()->GetFloat("Speed_f") < 0.1f;
    seen.secondsSliding = isSliding ? seen.secondsSliding + Clock::Delta() * SLOW_LOOK : 0;
    if (seen.secondsSliding > LONGEST_SLIDE) Report(seen, "slides");
    if (std::abs(position.y) > 0.05f) Report(seen, "walks above the floor, or below it");

    if (seen.state == EState::LEAVE && QUEUE_LANE.Contains({position.x, position.z}))
        Report(seen, "leaves through the queue");

    // A chair stands within its table's ground.
    const bool isGettingUp = seen.state == EState::LEAVE && seen.seconds < 1;
    if (!isGettingUp &&
        Along(position, *WalkingGround::Active()->Mesh().NearestPoint(position)) > FARTHEST_OFF_THE_GROUND)
        Report(seen, "walks through something");
}

void CafeWatcher::WatchProgress(Seen& seen) {
    const EState state = seen.person->_pState();
    // The exchange stores the new state and hands back the old one, so this runs once for each
    // change.
    if (std::exchange(seen.state, state) != state) {
        seen.seconds = 0;
        if (state == EState::WALK_TO_TABLE) ++guestsSeated;
    }
    float patience = Patience(state);
    if (seen.person->_pCharacterType() == GameDefines::ECharacter::WAITER) {
        const std::shared_ptr<JobBase>& job = seen.person.As<Waiter>()->CurrentJob();
        // The job is held weakly, so watching does not keep it alive. A finished one that is gone
        // locks to null and differs from the new job, which starts the clock again. Between jobs
        // the last one stays remembered.
        if (job && std::exchange(seen.job, job).lock() != job) seen.seconds = 0;
        patience = LONGEST_JOB;
    }
    seen.seconds += Clock::Delta();
    if (patience > 0 && seen.seconds > patience) Report(seen, "is stuck");
}

void CafeWatcher::WatchPools() {
    for (const SceneObject* child : ObjectPoolProject::_pInstance()->Object().Children()) {
        const Ref<PrefabPool> pool = child->Get<PrefabPool>();
        if (!pool || pool->_onInstantiateFailed != PrefabPool::EInstantiateFailedPolicy::FAIL) continue;
        int size = 0;
        for (const PrefabPool::PrefabInfo& prefab : pool->_prefabs) size += prefab._count;
        // The counter goes up only for a pool that is dry, and a pool that stays dry is counted
        // again in each slow look.
        if (pool->_pActiveCount() >= size && ++_faultCount <= MOST_FAULTS)
            _faults += fmt::format("{:.1f} s: the pool {} has run dry\n", Clock::Time(), child->Name());
    }
}

void CafeWatcher::Report(const Seen& seen, const std::string& what) {
    // Goes on counting after the text is full, so the text keeps the earliest faults.
    if (++_faultCount > MOST_FAULTS) return;
    const Vec3 at = seen.person->Position();
    _faults += fmt::format("{:.1f} s: {} {} ({}) {} at {:.2f} {:.2f} {:.2f}\n", Clock::Time(),
                           EnumText(seen.person->_pCharacterType()), seen.person->_pId(),
                           EnumText(seen.person->_pState()), what, at.x, at.y, at.z);
}
