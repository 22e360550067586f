#pragma once

#include <string>

#include "actors/moves/MovementSystemProject.h"

/// One chain: a wind-up, then the blow that hurts the brain's target.
class FighterMoves final : public TovixActor::MovementSystemProject {
public:
    static constexpr unsigned WIND_UP = 1;
    static constexpr unsigned BLOW = 2;

    explicit FighterMoves(TovixActor::ActorVisualBase& owner) : MovementSystemProject(owner) {}

    int GetMovePriority(unsigned hashId) const override;
    std::string GetMoveNameFromHash(unsigned hashId) const override;

protected:
    void SetUpMoveChains() override;
};
