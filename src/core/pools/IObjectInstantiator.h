#pragma once

#include "platform/object/Ref.h"
#include "platform/object/SceneObject.h"

namespace TovixEngine {

/// Makes objects for whoever does not care where they come from, and takes them back.
class IObjectInstantiator {
public:
    virtual ~IObjectInstantiator() = default;
    virtual Ref<SceneObject> CreateInstance() = 0;
    virtual void DestroyInstance(SceneObject& object) = 0;
    /// Whether CreateInstance may answer an object that has not been given back yet.
    virtual bool _pCanReuseInstances() const = 0;
};

}  // namespace TovixEngine
