#pragma once

#include "actors/parts/ActorVisualProject.h"

class FigureRenderer;

/// Dresses the figure as the blueprint says, lets it walk, and makes it flash when it is hit.
class FighterVisual final : public TovixActor::ActorVisualProject {
public:
    void InitialiseActorVisual() override;
    void TakeDamage(float amount, Vec3 pos, Vec3 normal, int damageType, int damagerId) override;

protected:
    void OnUpdate() override;

private:
    Ref<FigureRenderer> _figure;

    FIELDS(ActorVisualProject, _figure)
};
