#pragma once

#include "actors/parts/ActorLogicProject.h"
#include "actors/paths/PathNodeGroup.h"
#include "tests/scenes/actors/cast/FighterData.h"

/// An actor that walks in a straight line to wherever its brain sends it, and leaves the scene when it is knocked out.
class Fighter final : public TovixActor::ActorLogicProject {
public:
    const FighterData& Data() const { return *_actorData.As<FighterData>(); }
    /// What it walks while it has nothing else to do; none for one that stays at home.
    Ref<TovixActor::PathNodeGroup> Path() const { return _path; }

    bool _pIsTargetable() const override { return true; }
    bool OnBrainGivenDestination(Vec3 position, float speedNorm) override;
    void NotifySpawnControllerOfDeathOrDespawn() override { ReturnActor(); }

protected:
    void OnUpdate() override;

private:
    Ref<TovixActor::PathNodeGroup> _path;
    Vec3 _destination{0};
    float _speed = 0;

    FIELDS(ActorLogicProject, _path)
};
