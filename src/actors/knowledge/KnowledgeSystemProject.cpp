/*
 * Enters KnowledgeSystemProject in KnowledgeFactory, which can then make one.
 */
#include "actors/knowledge/KnowledgeSystemProject.h"

namespace KnowledgeSystem {

REGISTER_IN(KnowledgeFactory, KnowledgeSystemProject)

}  // namespace KnowledgeSystem
