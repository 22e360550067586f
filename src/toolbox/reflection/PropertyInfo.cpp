#include "toolbox/reflection/PropertyInfo.h"

#include <unordered_map>
#include <vector>

namespace {
std::unordered_map<std::type_index, std::vector<PropertyInfo>>& PropertiesByHolder() {
    static std::unordered_map<std::type_index, std::vector<PropertyInfo>> properties;
    return properties;
}
}  // namespace

void PropertyInfo::Keep(std::type_index holder, const PropertyInfo& property) {
    PropertiesByHolder()[holder].push_back(property);
}

std::span<const PropertyInfo> PropertyInfo::OwnOf(const ReflectedType& type) {
    const auto found = PropertiesByHolder().find(type.Id());
    if (found == PropertiesByHolder().end()) return {};
    return found->second;
}
