/*
 * Finds the tables and chairs of the loaded room by their model names, fills some seats and sends
 * the other guests into the street. A routine then calls the first in the queue whenever a seat is
 * free. Orders go through TakeOrder, which reserves a table, and ServeTable, which releases it and
 * feeds its guests. In each frame those who walk are also pushed aside from anybody too near.
 */
#include "ShowHost.h"

#include <algorithm>

#include "ShowGuest.h"
#include "platform/base/Random.h"
#include "platform/frame/Clock.h"
#include "platform/io/Files.h"
#include "platform/object/Registration.h"
#include "platform/object/ObjectRegistry.h"
#include "platform/scene/Resources.h"
#include "platform/scene/Scenes.h"
#include "platform/world/ModelRenderer.h"

REGISTER(ShowHost)

namespace {
/// From the chair's own place to whoever sits on it.
constexpr Vec3 ON_THE_CHAIR{0, 0.5f, 0.2f};
constexpr float FROM_TABLE_TO_FLOOR = 1.76f, DEGREES_BESIDE_CHAIR = 28;
constexpr float CARPET_RADIUS = 1.95f, CARPET_HEIGHT = 0.045f;
/// In metres, and metres a second.
constexpr float ELBOW_ROOM = 0.75f, STEPPING_ASIDE = 1.6f;

float Along(Vec3 a, Vec3 b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }
}  // namespace

bool ShowHost::Open() {
    // The folder has to be known before the scene in it can be loaded by name.
    Resources::AddFolder(Files::DataFolder().parent_path() / "tests/scenes/cafe");
    return Scenes::Load("cafe-show");
}

void ShowHost::OnCreate() {
    Component::OnCreate();
    Scenes::Load(_room, Scenes::Mode::ADDED);
    // Needs the room, since that is where the furniture comes from.
    FindSeats();
}

void ShowHost::FindSeats() {
    const std::vector<Ref<ModelRenderer>> things = ObjectRegistry::FindAll<ModelRenderer>();
    // All tables come first, because each chair then picks the nearest one and keeps its index.
    for (const Ref<ModelRenderer>& thing : things) {
        if (!thing->ModelName().starts_with("table-")) continue;
        _tables.push_back({thing->Position()});
        SceneObject::Copy(*_tableSpace, thing->Position(), NO_TURN);
    }
    // Without a table no chair becomes a seat; its index would point into an empty list.
    if (_tables.empty()) return;
    for (const Ref<ModelRenderer>& thing : things) {
        if (!thing->ModelName().starts_with("chair-")) continue;
        const Vec3 at = thing->Position();
        const auto table = std::ranges::min_element(_tables, {}, [at](const Table& one) { return Along(one.at, at); });
        _seats.push_back({at, thing->Object().Rotation(), static_cast<int>(table - _tables.begin()), {}});
    }
}

void ShowHost::OnStart() {
    Component::OnStart();
    for (int i = 0; i < _guestCount; ++i) {
        const Ref<ShowGuest> guest = SceneObject::Copy(*_guest).Get<ShowGuest>();
        const int seat = i < _seatedAtFirst ? FreeSeat() : -1;
        // Entered before the next round, or FreeSeat would give out the same chair again. Once it
        // returns -1, the remaining guests start in the street.
        if (seat >= 0) _seats[static_cast<std::size_t>(seat)].guest = guest;
        guest->Begin(i, seat);
    }
    // Gathered after the copying, so that the new guests are among them.
    _people = ObjectRegistry::FindAll<ShowPerson>();
    StartRoutine(CallGuests());
}

void ShowHost::OnUpdate() {
    for (const Ref<ShowPerson>& person : _people) {
        if (person->IsUnderWay()) StepAside(*person);
    }
}

void ShowHost::StepAside(ShowPerson& person) const {
    const Vec3 place = person.Position(), right = person.Object().Right();
    float step = 0;
    for (const Ref<ShowPerson>& other : _people) {
        const Vec3 apart(place.x - other->Position().x, 0, place.z - other->Position().z);
        const float distance = glm::length(apart);
        if (distance >= ELBOW_ROOM || other.Get() == &person || other->IsOffTheFloor()) continue;
        // Two who meet both go to their right; who walks beside somebody keeps to his side.
        const bool isMeeting = glm::dot(person.Object().Forward(), other->Object().Forward()) < 0;
        // The nearer, the stronger: at 0.375 m the share is 0.5, which makes 0.8 m/s. Neighbours
        // on both sides can cancel each other out. At the very same spot the push goes to the
        // right.
        step += (isMeeting || glm::dot(apart, right) >= 0 ? 1.0f : -1.0f) * (1 - distance / ELBOW_ROOM);
    }
    if (step != 0) person.SetPosition(place + right * (step * STEPPING_ASIDE * Clock::Delta()));
}

// ---- the street and the queue

Vec3 ShowHost::SomewhereInTheStreet() const { return Blend(_streetEnds.front(), _streetEnds.back(), Random::Value()); }

Vec3 ShowHost::EndOfStreet(Vec3 from) const {
    const Vec3 end = *std::ranges::max_element(_streetEnds, {}, [from](Vec3 one) { return Along(one, from); });
    // Spreads the walkers over the width of the street, so that they do not all aim at one point.
    return end + Vec3(0, 0, Random::Range(-0.7f, 0.7f));
}

bool ShowHost::JoinQueue(ShowGuest& guest) {
    // Those who are still walking up count too, so everybody in the queue has a point of his own.
    if (_queue.size() >= _queuePoints.size()) return false;
    _queue.push_back(&guest);
    return true;
}

int ShowHost::PlaceInQueue(const ShowGuest& guest) const {
    const auto place = std::ranges::find_if(_queue, [&](const Ref<ShowGuest>& one) { return one.Get() == &guest; });
    return place == _queue.end() ? -1 : static_cast<int>(place - _queue.begin());
}

Routine ShowHost::CallGuests() {
    for (;;) {
        co_await WaitSeconds(_secondsBetweenGuests);
        // Only the first is called. If he has not reached his point yet, the others wait as well,
        // even when seats are free.
        co_await WaitUntil([this] { return !_queue.empty() && _queue.front()->IsWaitingForSeat() && FreeSeat() >= 0; });
        // Nothing pauses between the wait and here, so there is still a seat and a first guest.
        // The seat is taken in his name before he sets out, and he leaves the queue last because
        // front() is needed until then.
        const int seat = FreeSeat();
        _seats[static_cast<std::size_t>(seat)].guest = _queue.front();
        _queue.front()->CallTo(seat);
        _queue.erase(_queue.begin());
    }
}

// ---- seats

Vec3 ShowHost::SeatPlace(int seat) const { return At(seat).at + At(seat).turn * ON_THE_CHAIR; }

Vec3 ShowHost::BesideSeat(int seat, Vec3 seenFrom) const {
    const Vec3 table = _tables[static_cast<std::size_t>(At(seat).table)].at;
    // Points from the table through the chair and ends 1.76 m out. For a chair straight ahead in
    // z, the turns by 28 degrees give points about 0.83 m to either side and 1.55 m ahead.
    const Vec3 outwards = Normalised(Vec3(At(seat).at.x - table.x, 0, At(seat).at.z - table.z)) * FROM_TABLE_TO_FLOOR;
    const Vec3 left = table + FromEuler({0, -DEGREES_BESIDE_CHAIR, 0}) * outwards;
    const Vec3 right = table + FromEuler({0, DEGREES_BESIDE_CHAIR, 0}) * outwards;
    const Vec3 nearer = Along(left, seenFrom) < Along(right, seenFrom) ? left : right;
    // At 1.76 m the point lies within the carpet's radius of 1.95 m, so its height is that of the
    // carpet.
    return {nearer.x, FloorHeight(nearer), nearer.z};
}

int ShowHost::FreeSeat() const {
    std::vector<float> guests(_tables.size()), seats(_tables.size());
    for (const Seat& seat : _seats) {
        seats[static_cast<std::size_t>(seat.table)] += 1;
        if (seat.guest) guests[static_cast<std::size_t>(seat.table)] += 1;
    }
    int best = -1;
    float least = 1;
    for (int i = 0; i < static_cast<int>(_seats.size()); ++i) {
        const auto table = static_cast<std::size_t>(At(i).table);
        // Compares the taken share, not the number: one of four (0.25) goes before one of two
        // (0.5). The first of equals wins. A full table has a share of 1 and never gets below the
        // start value. The divisor is at least 1, as this seat itself was counted.
        if (!At(i).guest && guests[table] / seats[table] < least) {
            best = i;
            least = guests[table] / seats[table];
        }
    }
    return best;
}

// ---- tables

int ShowHost::TakeOrder() {
    const Seat* longest = nullptr;
    for (const Seat& seat : _seats) {
        if (!seat.guest || !seat.guest->WaitsSince() || _tables[static_cast<std::size_t>(seat.table)].isBeingServed)
            continue;
        // The smaller time is the longer wait.
        if (!longest || *seat.guest->WaitsSince() < *longest->guest->WaitsSince()) longest = &seat;
    }
    if (!longest) return -1;
    // Keeps a second waiter away. Until ServeTable is called for this table, its guests are passed
    // over here.
    _tables[static_cast<std::size_t>(longest->table)].isBeingServed = true;
    return longest->table;
}

void ShowHost::ServeTable(int table) {
    _tables[static_cast<std::size_t>(table)].isBeingServed = false;
    for (const Seat& seat : _seats) {
        // Feeds everybody who waits at the table, also one who sat down after the order. A guest
        // who is still on his way to the seat is left alone by Serve.
        if (seat.table == table && seat.guest) seat.guest->Serve();
    }
}

float ShowHost::FloorHeight(Vec3 position) const {
    return std::ranges::any_of(_tables, [&](const Table& table) { return Along(table.at, position) < CARPET_RADIUS; })
               ? CARPET_HEIGHT
               : 0;
}
