#include "toolbox/reflection/DataPathExtensions.h"

#include "toolbox/reflection/Reflection.h"

namespace TovixEngine {

ReflectedType DataPathExtensions::GetType(const IDataPathReadOnly& dataPath, const ReflectedType& rootType) {
    ReflectedType type = rootType;
    for (std::size_t step = 0; type && step < dataPath._pElements().size(); ++step) {
        type = dataPath._pIndices()[step] ? Extensions::GetArrayOrListElementType(type)
                                          : Extensions::GetFieldOrPropertyType(type, dataPath._pElements()[step]);
    }
    return type;
}

ReflectedValue DataPathExtensions::GetValue(const IDataPathReadOnly& dataPath, const ReflectedValue& rootObject) {
    ReflectedValue value = rootObject;
    for (std::size_t step = 0; value && step < dataPath._pElements().size(); ++step) {
        const std::optional<int> index = dataPath._pIndices()[step];
        value = index ? Extensions::GetArrayOrListElement(value, *index)
                      : Extensions::GetFieldOrProperty(value, dataPath._pElements()[step]);
    }
    return value;
}

void DataPathExtensions::SetValue(const IDataPathReadOnly& dataPath, const ReflectedValue& rootObject,
                                  const ReflectedValue& newValue) {
    const int steps = static_cast<int>(dataPath._pElements().size());
    if (steps == 0) return;
    const ReflectedValue holder = GetValue(dataPath.Subpath(0, steps - 1), rootObject);
    if (const std::optional<int> index = dataPath._pIndices().back()) {
        Extensions::SetArrayOrListElement(holder, *index, newValue);
    } else {
        Extensions::SetFieldOrProperty(holder, dataPath._pElements().back(), newValue);
    }
}

}  // namespace TovixEngine
