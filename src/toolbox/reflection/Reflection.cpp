#include "toolbox/reflection/Reflection.h"

#include <fmt/format.h>

#include <algorithm>

#include "platform/base/Log.h"

namespace {
constexpr std::string_view DOES_NOT_FIT = "Value does not fit the member!";

/// From the root of the bases down to the type itself.
template <class Member, class OwnMembers>
const Member* FindMember(const ReflectedType& type, std::string_view name, OwnMembers ownMembers) {
    if (!type) return nullptr;
    if (const Member* inherited = FindMember<Member>(type.Base(), name, ownMembers)) return inherited;
    const std::span<const Member> own = std::invoke(ownMembers, type);
    const auto found = std::ranges::find(own, name, &Member::name);
    return found == own.end() ? nullptr : &*found;
}

void LogMissingMember(std::string_view name, const ReflectedValue& target) {
    Log::Error(fmt::format("Property \"{0}\" not found on {1}!", name, target.ToString()));
}
}  // namespace

namespace Extensions {

bool IsArrayOrList(const ReflectedType& targetType) { return targetType.IsArray() || targetType.IsList(); }
bool IsArrayOrList(const ReflectedValue& target) { return IsArrayOrList(target.Type()); }

int GetArrayOrListSize(const ReflectedType& targetType, const ReflectedValue& target) {
    return IsArrayOrList(targetType) ? target.Count() : 0;
}
int GetArrayOrListSize(const ReflectedValue& target) { return target.Count(); }

ReflectedValue GetArrayOrListElement(const ReflectedType& targetType, const ReflectedValue& target, int index) {
    return IsArrayOrList(targetType) ? target.Element(index) : ReflectedValue();
}
ReflectedValue GetArrayOrListElement(const ReflectedValue& target, int index) { return target.Element(index); }

void SetArrayOrListElement(const ReflectedType& targetType, const ReflectedValue& target, int index,
                           const ReflectedValue& value) {
    if (IsArrayOrList(targetType)) target.SetElement(index, value);
}
void SetArrayOrListElement(const ReflectedValue& target, int index, const ReflectedValue& value) {
    target.SetElement(index, value);
}

ReflectedType GetArrayOrListElementType(const ReflectedType& arrayListType) { return arrayListType.Element(); }
ReflectedType GetArrayOrListElementType(const ReflectedValue& arrayList) { return arrayList.Type().Element(); }

// ---- members

const FieldInfo* GetFieldInfo(const ReflectedType& classType, std::string_view fieldName) {
    return FindMember<FieldInfo>(classType, fieldName, &ReflectedType::OwnFields);
}

const PropertyInfo* GetPropertyInfo(const ReflectedType& classType, std::string_view propertyName) {
    return FindMember<PropertyInfo>(classType, propertyName, &PropertyInfo::OwnOf);
}

bool HasFieldOrProperty(const ReflectedType& targetType, std::string_view name, const IsMatchField& isMatchField,
                        const IsMatchProperty& isMatchProperty) {
    const FieldInfo* field = GetFieldInfo(targetType, name);
    if (field && (!isMatchField || isMatchField(*field))) return true;
    const PropertyInfo* property = GetPropertyInfo(targetType, name);
    return property && (!isMatchProperty || isMatchProperty(*property));
}

bool HasFieldOrProperty(const ReflectedValue& target, std::string_view name, const IsMatchField& isMatchField,
                        const IsMatchProperty& isMatchProperty) {
    return HasFieldOrProperty(target.Type(), name, isMatchField, isMatchProperty);
}

bool HasFieldOrProperty(const ReflectedType& targetType, std::string_view name, const ReflectedType& type) {
    const auto isMatch = [&](const auto& member) { return !type || ReflectedType(*member.type) == type; };
    return HasFieldOrProperty(targetType, name, isMatch, isMatch);
}

bool HasFieldOrProperty(const ReflectedValue& target, std::string_view name, const ReflectedType& type) {
    return HasFieldOrProperty(target.Type(), name, type);
}

ReflectedValue GetFieldOrProperty(const ReflectedValue& target, std::string_view name, bool logErrorIfNotFound) {
    if (const FieldInfo* field = GetFieldInfo(target.Type(), name)) return target.Field(*field);
    if (const PropertyInfo* property = GetPropertyInfo(target.Type(), name)) return property->get(target);
    if (logErrorIfNotFound) LogMissingMember(name, target);
    return {};
}

ReflectedType GetFieldOrPropertyType(const ReflectedType& targetType, std::string_view name, bool logErrorIfNotFound) {
    if (const FieldInfo* field = GetFieldInfo(targetType, name)) return ReflectedType(*field->type);
    if (const PropertyInfo* property = GetPropertyInfo(targetType, name)) return ReflectedType(*property->type);
    if (logErrorIfNotFound)
        Log::Error(fmt::format("Property \"{0}\" not found on type {1}!", name, targetType.FullName()));
    return {};
}

ReflectedType GetFieldOrPropertyType(const ReflectedValue& target, std::string_view name, bool logErrorIfNotFound) {
    return GetFieldOrPropertyType(target.Type(), name, logErrorIfNotFound);
}

void SetFieldOrProperty(const ReflectedValue& target, std::string_view name, const ReflectedValue& value,
                        bool logErrorIfNotFound) {
    const FieldInfo* field = GetFieldInfo(target.Type(), name);
    const PropertyInfo* property = GetPropertyInfo(target.Type(), name);
    if (!field && !property) {
        if (logErrorIfNotFound) LogMissingMember(name, target);
        return;
    }
    const auto onError = [&](std::string_view message) {
        if (logErrorIfNotFound) Log::Error(fmt::format("{}, Field={}, Target={}", message, name, target.ToString()));
    };
    const auto setMember = [&](const ReflectedValue& stored) {
        if (!(field ? target.SetField(*field, stored) : property->set(target, stored))) onError(DOES_NOT_FIT);
    };
    SetMember(GetFieldOrPropertyType(target, name), GetFieldOrProperty(target, name), setMember, value, onError);
}

void SetMember(const ReflectedType& memberType, const ReflectedValue& memberCurr,
               const std::function<void(const ReflectedValue&)>& setMember, const ReflectedValue& value,
               const std::function<void(std::string_view message)>& onError) {
    if (!IsArrayOrList(value)) return setMember(value);
    const ReflectedValue converted = value.ConvertedTo(memberType);
    if (!converted) {
        if (onError) onError(IsArrayOrList(memberType) ? DOES_NOT_FIT : "Member is not array/list!");
        return;
    }
    const bool isRefilled = memberType.IsList() && !memberCurr.IsCopy() && memberCurr.Assign(converted);
    if (!isRefilled) setMember(converted);
}

bool Is(const ReflectedType& target, const ReflectedType& type) {
    const ReflectedType base = target.Base();
    return base == type || (base && Is(base, type));
}

}  // namespace Extensions
