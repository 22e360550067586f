/*
 * Turns a std::type_info into readable text by demangling its name and, for the short form,
 * cutting off the namespaces.
 */
#include "platform/object/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

std::string FullTypeName(const std::type_info& type) {
    int status = 0;
    const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, &status),
                                                           std::free);
    // When demangling fails, name is null, so the raw name of the type_info is used.
    std::string text = status == 0 ? name.get() : type.name();
    constexpr std::string_view UNNAMED = "(anonymous namespace)::";
    for (auto at = text.find(UNNAMED); at != std::string::npos; at = text.find(UNNAMED)) text.erase(at, UNNAMED.size());
    return text;
}

std::string ShortTypeName(const std::type_info& type) {
    const std::string full = FullTypeName(type);
    // "::" inside the arguments of a template is not the name's own.
    const auto colon = full.substr(0, full.find('<')).rfind("::");
    // Only the search is cut short: a::Map<b::C> gives Map<b::C>.
    return colon == std::string::npos ? full : full.substr(colon + 2);
}
