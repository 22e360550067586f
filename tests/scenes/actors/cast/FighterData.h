#pragma once

#include <string>

#include "actors/parts/ActorDataProject.h"

/// What tells one fighter from another. All of it comes from the blueprint.
class FighterData final : public TovixActor::ActorDataProject {
public:
    /// The figure that is shown.
    std::string _model;
    /// Metres a second.
    float _walkSpeed = 0;
    float _sightRange = 0;
    /// The damage of one blow.
    float _strength = 0;

    FIELDS(ActorDataProject, _model, _walkSpeed, _sightRange, _strength)
};
