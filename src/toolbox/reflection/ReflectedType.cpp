#include "toolbox/reflection/ReflectedType.h"

ReflectedType::ReflectedType(const ValueType& valueType) {
    const ValueType::Layout layout = valueType.GetLayout();
    _id = *layout.type;
    _info = layout.type;
    if (!layout.isReference) _valueType = &valueType;
}

std::string ReflectedType::FullName() const {
    const ClassInfo* info = ClassInfo::Find(_id);
    return info ? info->fullName : FullTypeName(*_info);
}

ReflectedType ReflectedType::Base() const {
    const ClassInfo* info = ClassInfo::Find(_id);
    return info && info->Base() ? ReflectedType(*info->Base()) : ReflectedType();
}

std::span<const FieldInfo> ReflectedType::OwnFields() const {
    if (const ClassInfo* info = ClassInfo::Find(_id)) return info->OwnFields();
    return Layout().members;
}

ReflectedType ReflectedType::Element() const {
    const ValueType* element = Layout().element;
    return element ? ReflectedType(*element) : ReflectedType();
}
