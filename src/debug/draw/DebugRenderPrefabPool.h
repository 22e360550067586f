#pragma once

#include "core/pools/OnDemandPrefabPool.h"
#include "platform/frame/Routine.h"

namespace TovixEngine {

/// A pool that takes everything back when a frame has been drawn: what is to stay is asked for in every frame.
template <class PoolType, class PrefabType>
class DebugRenderPrefabPool : public OnDemandPrefabPool<PoolType, PrefabType> {
public:
    void OnEnable() override {
        OnDemandPrefabPool<PoolType, PrefabType>::OnEnable();
        this->StartRoutine(ReturnAllAfterEachFrame());
    }

private:
    Routine ReturnAllAfterEachFrame() {
        while (this->IsActiveAndEnabled()) {
            co_await EndOfFrame();
            this->ReturnAllToPool();
        }
    }
};

}  // namespace TovixEngine
