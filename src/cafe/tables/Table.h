#pragma once

#include <memory>
#include <vector>

#include "platform/object/Component.h"

class Seat;

/// The furniture of a table place: a table of one style with its chairs. Lent from the style's pool.
class Table final : public Component {
public:
    using Seats = std::vector<std::shared_ptr<Seat>>;

    /// Those of the layout that is shown.
    const Seats& _pSeats() const { return _seats; }
    /// Makes all seats anew, and free.
    void Setup();
    /// Nothing happens when there is no layout for the level.
    void SetTableSeatLayout(int seatLevel);

    void OnCreate() override;
    void OnEnable() override;

private:
    void AddChairs();

    Ref<SceneObject> _chairPrefab;
    /// One for each seat level; its children are the seats, facing the table.
    std::vector<Ref<SceneObject>> _seatLayouts;
    Seats _seats;
    /// By the index of the layout.
    std::vector<Seats> _seatLayoutDict;

    FIELDS(Component, _chairPrefab, _seatLayouts)
};
