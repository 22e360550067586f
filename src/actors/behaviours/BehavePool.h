#pragma once

#include <map>
#include <memory>
#include <vector>

#include "actors/behaviours/BehaviourKinds.h"

namespace TovixActor {

class BehaveBase;
class BrainActorBase;

/// The behaviours of all brains, by kind. Once there are as many as are ever in use together, a push makes nothing new.
class BehavePool {
public:
    struct BehaveData {
        void StartUse(BrainActorBase& brain);
        void StopUse();
        void ResetAll() { *this = {}; }
        bool IsInUse() const { return _inUse; }

        bool _inUse = false;
        std::shared_ptr<BehaveBase> _behaveInstance;
    };

    static BehavePool& _pInstance();

    /// Lends a free one, or has the brain make another. Null when the brain does not know the kind.
    void GetBehaviour(eBehaviourCore kind, std::shared_ptr<BehaveBase>& behaviour, BrainActorBase& brain);
    /// For one that somebody has kept and pushes again: if it is the pool's, it counts as lent once more.
    void MarkAsLent(const BehaveBase& behaviour, BrainActorBase& brain);
    void FreeBehaviour(eBehaviourCore kind, int idBehave);
    /// Whether one of the kind is free.
    bool FindExistingBehaviour(eBehaviourCore kind) { return FindFree(kind) != nullptr; }
    /// Those that are lent live on until their brains let go of them.
    void ClearBehavePool();

private:
    BehaveData* FindFree(eBehaviourCore kind);
    BehaveData* FindById(eBehaviourCore kind, int idBehave);

    std::map<eBehaviourCore, std::vector<BehaveData>> _behaves;
};

}  // namespace TovixActor
