#pragma once

#include <string>
#include <vector>

#include "platform/frame/Routine.h"
#include "platform/object/Component.h"

class ShowGuest;
class ShowPerson;

/// Brings guests into a café, hands out its seats and keeps its orders. A seat is a chair that stands at a table.
class ShowHost final : public Component {
public:
    /// The show with all its people, as "scenes/cafe-show.json" describes it. False, with an error line, when it is not
    /// there.
    static bool Open();

    // ---- the street and the queue

    Vec3 SomewhereInTheStreet() const;
    /// The farther one.
    Vec3 EndOfStreet(Vec3 from) const;
    /// False when it is full.
    bool JoinQueue(ShowGuest& guest);
    int PlaceInQueue(const ShowGuest& guest) const;
    Vec3 QueuePoint(int place) const { return _queuePoints.at(static_cast<std::size_t>(std::max(place, 0))); }
    /// Where one joins it without pushing in.
    Vec3 EndOfQueue() const { return _endOfQueue; }
    Vec3 Door() const { return _door; }

    // ---- seats

    Vec3 SeatPlace(int seat) const;
    Quat SeatTurn(int seat) const { return At(seat).turn; }
    /// Where one gets on and off the chair, on the side that is nearer to somebody.
    Vec3 BesideSeat(int seat, Vec3 seenFrom) const;
    void Free(int seat) { _seats.at(static_cast<std::size_t>(seat)).guest = {}; }

    // ---- tables

    /// The table that has waited longest, for the waiter who asks; -1 when nobody waits.
    int TakeOrder();
    void ServeTable(int table);
    Vec3 OrderPoint(int table) const { return _tables.at(static_cast<std::size_t>(table)).at + Vec3(0, 0, 1.75f); }
    float FloorHeight(Vec3 position) const;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;

private:
    struct Seat {
        Vec3 at{0};
        Quat turn = NO_TURN;
        int table = 0;
        Ref<ShowGuest> guest;
    };
    struct Table {
        Vec3 at{0};
        bool isBeingServed = false;
    };
    const Seat& At(int seat) const { return _seats.at(static_cast<std::size_t>(seat)); }
    void FindSeats();
    /// At the emptiest table; -1 when the café is full.
    int FreeSeat() const;
    Routine CallGuests();
    /// Who walks makes room for others, to the right when they meet.
    void StepAside(ShowPerson& person) const;

    /// The still café that the people are in.
    std::string _room;
    int _guestCount = 0;
    int _seatedAtFirst = 0;
    float _secondsBetweenGuests = 1.6f;
    Vec3 _door{0};
    std::vector<Vec3> _queuePoints;
    Vec3 _endOfQueue{0};
    std::vector<Vec3> _streetEnds;
    /// Copied for each guest, and for the space that a table takes.
    Ref<SceneObject> _guest;
    Ref<SceneObject> _tableSpace;

    std::vector<Table> _tables;
    std::vector<Seat> _seats;
    std::vector<Ref<ShowGuest>> _queue;
    std::vector<Ref<ShowPerson>> _people;

    FIELDS(Component, _room, _guestCount, _seatedAtFirst, _secondsBetweenGuests, _door, _queuePoints, _endOfQueue,
           _streetEnds, _guest, _tableSpace)
};
