#pragma once

#include <compare>
#include <limits>
#include <typeinfo>

#include "actors/ActorTypes.h"
#include "actors/knowledge/Senses.h"

namespace KnowledgeSystem {

/// What an actor knows of one enemy.
class Knowledge {
public:
    static constexpr float NEVER_FORGOTTEN = -1;

    Knowledge(int idKnowledge, int idActorOwner) : _idKnowledge(idKnowledge), _idActorOwner(idActorOwner) {}
    /// All but the two ids.
    void Reset() { *this = Knowledge(_idKnowledge, _idActorOwner); }

    /// Below 0 when this one comes first: by the higher threat, then the closer sense, the nearer, the older record.
    int CompareTo(const Knowledge& other) const;
    /// With anything else: an error line and -1.
    template <class Other>
    int CompareTo(const Other& other) const {
        return RefuseComparison(typeid(other));
    }
    bool Equals(const Knowledge* other) const { return other && *this == *other; }
    int Hash() const { return _idKnowledge; }
    bool operator==(const Knowledge& other) const { return _idKnowledge == other._idKnowledge; }
    std::weak_ordering operator<=>(const Knowledge& other) const { return CompareTo(other) <=> 0; }

    int _idKnowledge;
    int _idActorOwner;
    int _idActorTarget = TovixActor::NO_ACTOR;
    /// Free for derived knowledge systems; the brain copies it into its TargetInfo.
    int _projectData = 0;
    bool _hasUpdated = false;
    bool _isDummyTarget = false;
    bool _isPlayer = false;
    /// Seconds since it was last seen.
    float _age = 0;
    float _threatValue = 0;
    float _distanceSqrd = std::numeric_limits<float>::infinity();
    float _lifeTime = NEVER_FORGOTTEN;
    SENSE _senseType = SENSE::INVALID;
    Vec3 _position{0};
    /// From the owner to it.
    Vec3 _direction{0};

private:
    static int RefuseComparison(const std::type_info& other);
};

}  // namespace KnowledgeSystem
