#pragma once

#include "core/pools/IObjectInstantiator.h"
#include "platform/object/Component.h"

namespace TovixEngine {

/// Makes a new copy of its template every time.
class BasicPrefabInstantiator final : public Component, public IObjectInstantiator {
public:
    Ref<SceneObject> CreateInstance() override;
    void DestroyInstance(SceneObject& object) override { SceneObject::Destroy(object); }
    bool _pCanReuseInstances() const override { return false; }

private:
    Ref<SceneObject> _prefab;

    FIELDS(Component, _prefab)
};

}  // namespace TovixEngine
