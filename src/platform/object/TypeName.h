/*
 * Gives a type's readable name, with or without its namespaces; the templates work it out once per
 * type and then answer the same string.
 */
#pragma once

#include <string>
#include <typeinfo>

/// "TovixEngine::JobCounter"
std::string FullTypeName(const std::type_info& type);
/// "JobCounter"
std::string ShortTypeName(const std::type_info& type);

template <class T>
const std::string& FullTypeName() {
    static const std::string name = FullTypeName(typeid(T));
    return name;
}
template <class T>
const std::string& ShortTypeName() {
    static const std::string name = ShortTypeName(typeid(T));
    return name;
}
