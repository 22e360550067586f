#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "toolbox/reflection/PropertyInfo.h"
#include "toolbox/reflection/ReflectedType.h"
#include "toolbox/reflection/ReflectedValue.h"

/// Members by name and elements by index, of whatever lists its members with FIELDS, RECORD or PROPERTY. What is not
/// there is none, and is not written.
namespace Extensions {

// ---- arrays and lists; a form with a type treats the target as one of that type

bool IsArrayOrList(const ReflectedType& targetType);
bool IsArrayOrList(const ReflectedValue& target);
int GetArrayOrListSize(const ReflectedType& targetType, const ReflectedValue& target);
int GetArrayOrListSize(const ReflectedValue& target);
ReflectedValue GetArrayOrListElement(const ReflectedType& targetType, const ReflectedValue& target, int index);
ReflectedValue GetArrayOrListElement(const ReflectedValue& target, int index);
void SetArrayOrListElement(const ReflectedType& targetType, const ReflectedValue& target, int index,
                           const ReflectedValue& value);
void SetArrayOrListElement(const ReflectedValue& target, int index, const ReflectedValue& value);
ReflectedType GetArrayOrListElementType(const ReflectedType& arrayListType);
ReflectedType GetArrayOrListElementType(const ReflectedValue& arrayList);

// ---- members; a base's member hides a derived class's of the same name, and a field hides a property

using IsMatchField = std::function<bool(const FieldInfo&)>;
using IsMatchProperty = std::function<bool(const PropertyInfo&)>;

const FieldInfo* GetFieldInfo(const ReflectedType& classType, std::string_view fieldName);
const PropertyInfo* GetPropertyInfo(const ReflectedType& classType, std::string_view propertyName);
bool HasFieldOrProperty(const ReflectedType& targetType, std::string_view name, const IsMatchField& isMatchField,
                        const IsMatchProperty& isMatchProperty);
bool HasFieldOrProperty(const ReflectedValue& target, std::string_view name, const IsMatchField& isMatchField,
                        const IsMatchProperty& isMatchProperty);
/// With a type, only a member that is declared as exactly that.
bool HasFieldOrProperty(const ReflectedType& targetType, std::string_view name, const ReflectedType& type = {});
bool HasFieldOrProperty(const ReflectedValue& target, std::string_view name, const ReflectedType& type = {});

ReflectedValue GetFieldOrProperty(const ReflectedValue& target, std::string_view name, bool logErrorIfNotFound = false);
ReflectedType GetFieldOrPropertyType(const ReflectedType& targetType, std::string_view name,
                                     bool logErrorIfNotFound = false);
ReflectedType GetFieldOrPropertyType(const ReflectedValue& target, std::string_view name,
                                     bool logErrorIfNotFound = false);
/// The flag also asks for an error line when the value does not fit.
void SetFieldOrProperty(const ReflectedValue& target, std::string_view name, const ReflectedValue& value,
                        bool logErrorIfNotFound = false);
/// Stores a value, turning arrays and lists into each other. A list is refilled where it is, without setMember, unless
/// memberCurr is only a copy of it. An array takes exactly as many elements as it has.
void SetMember(const ReflectedType& memberType, const ReflectedValue& memberCurr,
               const std::function<void(const ReflectedValue&)>& setMember, const ReflectedValue& value,
               const std::function<void(std::string_view message)>& onError = {});

/// Whether the type is one of the target's bases. The target itself is not; no type at all is, as every chain ends so.
bool Is(const ReflectedType& target, const ReflectedType& type);

}  // namespace Extensions
