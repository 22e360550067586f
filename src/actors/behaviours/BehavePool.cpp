#include "actors/behaviours/BehavePool.h"

#include <utility>

#include "actors/behaviours/BehaveBase.h"
#include "actors/brain/BrainActorBase.h"
#include "platform/base/Log.h"
#include "platform/base/PerRun.h"

namespace TovixActor {

void BehavePool::BehaveData::StartUse(BrainActorBase& brain) {
    _inUse = true;
    _behaveInstance->_pOwnerBrain(brain);
}

void BehavePool::BehaveData::StopUse() {
    _inUse = false;
    // The hook may borrow another one, and so move this record.
    const std::shared_ptr<BehaveBase> behaviour = _behaveInstance;
    behaviour->Shutdown();
    behaviour->OnReturnedToPool();
}

BehavePool& BehavePool::_pInstance() {
    static PerRun<BehavePool> _instance;
    return *_instance;
}

void BehavePool::GetBehaviour(eBehaviourCore kind, std::shared_ptr<BehaveBase>& behaviour, BrainActorBase& brain) {
    behaviour = nullptr;
    if (kind == eBehaviourCore::USE_DEFAULT) return;
    BehaveData* record = FindFree(kind);
    if (!record) {
        BehaveData made;
        brain.CreateBehaviour(kind, made._behaveInstance);
        if (!made._behaveInstance)
            return Log::Warning("BehavePool::GetBehaviour - SETUP ISSUE behave failed to be created");
        record = &_behaves[kind].emplace_back(std::move(made));
    }
    behaviour = record->_behaveInstance;
    record->StartUse(brain);
}

void BehavePool::MarkAsLent(const BehaveBase& behaviour, BrainActorBase& brain) {
    if (BehaveData* record = FindById(behaviour._pBehaviourType(), behaviour._pIdBehave())) record->StartUse(brain);
}

void BehavePool::FreeBehaviour(eBehaviourCore kind, int idBehave) {
    BehaveData* record = FindById(kind, idBehave);
    if (record && record->IsInUse()) record->StopUse();
}

void BehavePool::ClearBehavePool() {
    for (auto& [kind, records] : _behaves) records.clear();
}

BehavePool::BehaveData* BehavePool::FindFree(eBehaviourCore kind) {
    for (BehaveData& record : _behaves[kind]) {
        if (!record.IsInUse()) return &record;
    }
    return nullptr;
}

BehavePool::BehaveData* BehavePool::FindById(eBehaviourCore kind, int idBehave) {
    for (BehaveData& record : _behaves[kind]) {
        if (record._behaveInstance->_pIdBehave() == idBehave) return &record;
    }
    return nullptr;
}

}  // namespace TovixActor
