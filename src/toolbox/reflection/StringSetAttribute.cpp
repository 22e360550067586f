#include "toolbox/reflection/StringSetAttribute.h"

#include <fmt/format.h>

#include <map>
#include <stdexcept>
#include <utility>

namespace TovixEngine {

namespace {

auto& StringSetMethods() {
    static std::map<std::pair<std::type_index, std::string_view>, StringSetAttribute::GetStringSet> methods;
    return methods;
}

}  // namespace

StringSetAttribute::StringSetAttribute(const ReflectedType& getStringSetMethodClass,
                                       std::string_view getStringSetMethodName) {
    const auto found = StringSetMethods().find({getStringSetMethodClass.Id(), getStringSetMethodName});
    if (found == StringSetMethods().end()) {
        throw std::invalid_argument(fmt::format("{}Invalid getStringSetMethod '{}' in type '{}'", LOG_TAG,
                                                getStringSetMethodName, getStringSetMethodClass.FullName()));
    }
    _getStringSetMethodInfo = found->second;
}

bool StringSetAttribute::AddMethod(std::type_index holder, std::string_view name, GetStringSet method) {
    return StringSetMethods().emplace(std::pair(holder, name), method).second;
}

}  // namespace TovixEngine
