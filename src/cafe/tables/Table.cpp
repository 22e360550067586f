/*
 * Builds the seats of a table from the child points of its layouts and puts a chair on each point.
 * Setup fills _seatLayoutDict, AddChairs walks it, and SetTableSeatLayout shows one layout and
 * makes its seats the current ones.
 */
#include "cafe/tables/Table.h"

#include "cafe/tables/Seat.h"
#include "platform/object/Registration.h"
#include "platform/object/SceneObject.h"

REGISTER(Table)

void Table::OnCreate() {
    Component::OnCreate();
    Setup();
    if (_chairPrefab) AddChairs();
}

void Table::OnEnable() {
    Component::OnEnable();
    Setup();
}

void Table::Setup() {
    _seatLayoutDict.clear();
    for (const Ref<SceneObject>& layout : _seatLayouts) {
        // A missing layout still gets an empty entry, so that indices match those of _seatLayouts.
        Seats& seats = _seatLayoutDict.emplace_back();
        if (!layout) continue;
        for (SceneObject* point : layout->Children()) seats.push_back(std::make_shared<Seat>(point));
    }
}

void Table::AddChairs() {
    for (const Seats& seats : _seatLayoutDict) {
        for (const auto& seat : seats) {
            SceneObject& point = *seat->_pTransform();
            // A pool that grows copies a finished table, chairs and all.
            if (point.Find(_chairPrefab->Name())) continue;
            SceneObject& chair = SceneObject::Copy(*_chairPrefab, point.Position(), point.Rotation(), &point);
            chair.SetName(_chairPrefab->Name());
            chair.SetLocalScale(Vec3(1));
            chair.SetActive(true);
        }
    }
}

void Table::SetTableSeatLayout(int seatLevel) {
    if (seatLevel < 0 || seatLevel >= std::ssize(_seatLayoutDict)) return;
    const auto shown = static_cast<std::size_t>(seatLevel);
    for (std::size_t i = 0; i < _seatLayouts.size(); ++i) {
        if (_seatLayouts[i]) _seatLayouts[i]->SetActive(i == shown);
    }
    // Setup leaves _seats alone, so after each Setup a layout has to be chosen again before the
    // new seats are in use.
    _seats = _seatLayoutDict[shown];
}
