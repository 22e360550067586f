#pragma once

#include <string>

#include "actors/moves/MovementSystemBase.h"

namespace TovixActor {

/// The base of this game's movement systems. It knows no move: overrides hand it the hashes that they do not know.
class MovementSystemProject : public MovementSystemBase {
public:
    static constexpr char DEBUG_LOG_PREFIX[] = "MovementSystemProject - ";

    int GetMovePriority(unsigned hashId) const override;
    std::string GetMoveNameFromHash(unsigned hashId) const override;

protected:
    explicit MovementSystemProject(ActorVisualBase& owner) : MovementSystemBase(owner) {}

    void SetUpMoveChains() override {}
};

}  // namespace TovixActor
