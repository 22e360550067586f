#pragma once

#include "toolbox/reflection/DataPath.h"
#include "toolbox/reflection/ReflectedValue.h"

/// Follows a path. Where it leads nowhere the answer is none and nothing is written, without a word in the log.
namespace TovixEngine::DataPathExtensions {

/// By the declared types, so it does not see the members of derived classes.
ReflectedType GetType(const IDataPathReadOnly& dataPath, const ReflectedType& rootType);
ReflectedValue GetValue(const IDataPathReadOnly& dataPath, const ReflectedValue& rootObject);
void SetValue(const IDataPathReadOnly& dataPath, const ReflectedValue& rootObject, const ReflectedValue& newValue);

}  // namespace TovixEngine::DataPathExtensions
