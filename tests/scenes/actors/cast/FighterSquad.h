#pragma once

#include "actors/squads/SquadProject.h"

/// Takes anybody while it has room, and goes after whoever is alive.
class FighterSquad : public TovixActor::SquadProject {
protected:
    bool CanMemberBeAddedToThisSquad(const TovixActor::ActorLogicBase&) const override { return !_pIsFull(); }
    bool CanTargetBeAddedToThisSquad(const TovixActor::ActorLogicBase&) const override { return true; }
    bool IsValidTarget(int targetIdActor) const override;

    FIELDS(SquadProject)
};
