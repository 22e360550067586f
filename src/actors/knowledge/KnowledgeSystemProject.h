#pragma once

#include "actors/knowledge/KnowledgeSystemBase.h"

namespace KnowledgeSystem {

/// This game's: it sees any distance and forgets no living enemy.
class KnowledgeSystemProject : public KnowledgeSystemBase {
protected:
    bool ValidateKnowledgeProject(const Knowledge& /*knowledge*/) override { return true; }
};

}  // namespace KnowledgeSystem
