#pragma once

#include "actors/brain/BrainProject.h"

/// Walks its fighter's path, leaves it to chase an enemy, and goes home when none is left. Home is where the path
/// begins; without a path, where the fighter first stood.
class FighterBrain final : public TovixActor::BrainProject {
public:
    using BrainProject::BrainProject;

    void Initialise() override;
    void Update() override;
    void CreateBehaviour(TovixActor::eBehaviourCore kind, Behaviour& behaviour) override;
    bool _pHasAttacksMelee() const override { return true; }

protected:
    void PopulateDataFromBlurprint() override;
    void UpdateAttacks() override;

private:
    void StartPath();

    /// The path is walked once: a round one has no end.
    bool _isPathDue = false;
};
