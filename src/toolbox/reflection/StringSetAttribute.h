#pragma once

#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "toolbox/reflection/ReflectedType.h"

/// Makes a public static method known by its name. It takes nothing and answers texts. Beside REGISTER:
///
///     STRING_SET(Doorbell, GetTuneNames)
#define STRING_SET(CLASS, NAME)                                \
    static const bool REGISTER_JOIN(stringSet_, __COUNTER__) = \
        TovixEngine::StringSetAttribute::AddMethod(typeid(CLASS), #NAME, &CLASS::NAME);

namespace TovixEngine {

/// Tells a tool that edits a text field where the allowed texts come from.
class StringSetAttribute {
public:
    using GetStringSet = std::vector<std::string> (*)();

    /// Throws std::invalid_argument unless STRING_SET lists such a method of the class.
    StringSetAttribute(const ReflectedType& getStringSetMethodClass, std::string_view getStringSetMethodName);

    /// Asks the method anew every time.
    std::vector<std::string> _pStringSet() const { return _getStringSetMethodInfo(); }

    static bool AddMethod(std::type_index holder, std::string_view name, GetStringSet method);

private:
    static constexpr std::string_view LOG_TAG = "[StringSetAttribute] ";

    GetStringSet _getStringSetMethodInfo = nullptr;
};

}  // namespace TovixEngine
