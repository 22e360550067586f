#pragma once

#include "actors/moves/MoveBase.h"
#include "actors/moves/MovementSystemProject.h"

namespace TovixActor {

/// The base of this game's moves, with the scale for their priorities.
class MoveProject : public MoveBase {
public:
    static constexpr int MOVE_PRIORITY_DEATH = 20;
    static constexpr int MOVE_PRIORITY_SPECIAL = 15;
    static constexpr int MOVE_PRIORITY_ATTACK = 10;
    static constexpr int MOVE_PRIORITY_FLINCH = 5;
    static constexpr int MOVE_PRIORITY_HOP = 0;

    explicit MoveProject(Ref<MovementSystemProject> movementSystem) : MoveBase(movementSystem) {}

    /// Called by MakeMove as soon as the move is constructed.
    virtual void InitialiseData() {}
};

}  // namespace TovixActor
