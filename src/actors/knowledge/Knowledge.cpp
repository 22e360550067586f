/*
 * Ranks an actor's knowledge records against each other for sorting, and logs an error when one is
 * compared with something else.
 */
#include "actors/knowledge/Knowledge.h"

#include <tuple>

#include "platform/base/Log.h"
#include "platform/object/TypeName.h"

namespace KnowledgeSystem {

int Knowledge::CompareTo(const Knowledge& other) const {
    if (*this == other) return 0;
    const auto rank = [](const Knowledge& k) {
        // Negated so that the higher threat sorts first: 300 becomes -300, ahead of -250.
        return std::tuple(-k._threatValue, k._senseType, k._distanceSqrd, k._idKnowledge);
    };
    return rank(*this) < rank(other) ? -1 : 1;
}

int Knowledge::RefuseComparison(const std::type_info& other) {
    Log::Error("Knowledge::CompareTo - other is not knowledge, result will be inaccurate. other type:" +
               ShortTypeName(other));
    return -1;
}

}  // namespace KnowledgeSystem
