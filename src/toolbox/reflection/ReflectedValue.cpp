#include "toolbox/reflection/ReflectedValue.h"

namespace {
/// The elements of this list have no addresses, so it goes its own way everywhere.
using Flags = std::vector<bool>;
}  // namespace

ReflectedValue ReflectedValue::OfObject(const Referable* object) {
    ReflectedValue value;
    value._address = const_cast<Referable*>(object);
    value._holder = const_cast<Referable*>(object);
    return value;
}

ReflectedValue ReflectedValue::At(const ValueType& type, void* address) {
    if (type.GetLayout().isReference) return OfObject(type.Target(address));
    ReflectedValue value;
    value._valueType = &type;
    value._address = address;
    return value;
}

ReflectedValue ReflectedValue::New(const ReflectedType& type) {
    return type._valueType ? New(*type._valueType) : ReflectedValue();
}

ReflectedValue ReflectedValue::New(const ValueType& type) {
    ReflectedValue value;
    value._valueType = &type;
    value._address = type.New();
    value._copy = std::shared_ptr<void>(value._address, [&type](void* address) { type.Delete(address); });
    return value;
}

ReflectedValue ReflectedValue::Part(const ValueType& type, const void* address) const {
    ReflectedValue part = At(type, const_cast<void*>(address));
    if (part._valueType) {
        part._holder = _holder;
        part._copy = _copy;
    }
    return part;
}

ReflectedType ReflectedValue::Type() const {
    if (const Referable* object = Object()) return ReflectedType(typeid(*object));
    return *this ? ReflectedType(*_valueType) : ReflectedType();
}

std::string ReflectedValue::ToString() const {
    if (!*this) return "none";
    if (const Component* component = As<Component>()) return component->Description();
    if (const SceneObject* object = As<SceneObject>()) return object->Path();
    if (const DataAsset* asset = As<DataAsset>()) return asset->Name();
    return _valueType ? _valueType->Text(_address) : Type().FullName();
}

// ---- writing

bool ReflectedValue::Store(const ValueType& type, const void* address, const ReflectedValue& value) const {
    void* const place = const_cast<void*>(address);
    if (value && type.GetLayout().isReference) {
        if (!type.SetTarget(place, value.Object())) return false;
    } else {
        // By way of a copy: the value may lie inside what it replaces.
        const ReflectedValue between = New(type);
        if (!between || (value && value._valueType != &type)) return false;
        if (value) type.Copy(between._address, value._address, {});
        type.Copy(place, between._address, {});
    }
    if (const Ref<Component> component = _holder.value_or(nullptr).As<Component>()) component->OnFieldsChanged();
    return true;
}

bool ReflectedValue::Assign(const ReflectedValue& value) const {
    return *this && _valueType && Store(*_valueType, _address, value);
}

ReflectedValue ReflectedValue::Field(const FieldInfo& field) const {
    return *this ? Part(*field.type, field.address(_address)) : ReflectedValue();
}

bool ReflectedValue::SetField(const FieldInfo& field, const ReflectedValue& value) const {
    return *this && Store(*field.type, field.address(_address), value);
}

// ---- arrays and lists

std::vector<ValuePart> ReflectedValue::Places() const {
    return Type().Element() ? _valueType->Parts(_address) : std::vector<ValuePart>();
}

std::vector<ReflectedValue> ReflectedValue::Elements() const {
    std::vector<ReflectedValue> elements;
    if (const Flags* flags = As<Flags>()) {
        for (const bool flag : *flags) elements.emplace_back(flag);
    }
    for (const ValuePart& place : Places()) elements.push_back(Part(*place.type, place.value));
    return elements;
}

int ReflectedValue::Count() const {
    const Flags* flags = As<Flags>();
    return static_cast<int>(flags ? flags->size() : Places().size());
}

ReflectedValue ReflectedValue::Element(int index) const {
    if (index < 0 || index >= Count()) return {};
    if (const Flags* flags = As<Flags>()) return (*flags)[index];
    const ValuePart place = Places()[index];
    return Part(*place.type, place.value);
}

bool ReflectedValue::SetElement(int index, const ReflectedValue& value) const {
    if (index < 0 || index >= Count()) return false;
    if (const Flags* flags = As<Flags>()) {
        bool flag = false;
        if (!ReflectedValue(flag).Assign(value)) return false;
        Flags changed = *flags;
        changed[index] = flag;
        return Assign(changed);
    }
    const ValuePart place = Places()[index];
    return Store(*place.type, place.value, value);
}

ReflectedValue ReflectedValue::ConvertedTo(const ReflectedType& arrayOrList) const {
    const std::vector<ReflectedValue> elements = Elements();
    const ReflectedValue converted = New(arrayOrList);
    if (arrayOrList.IsList()) arrayOrList.Layout().resize(converted._address, elements.size());
    if (!arrayOrList.Element() || converted.Count() != std::ssize(elements)) return {};

    const std::vector<ValuePart> places = converted.Places();
    for (int i = 0; i < std::ssize(elements); ++i) {
        const bool fits = places.empty() ? converted.SetElement(i, elements[i])
                                         : converted.Store(*places[i].type, places[i].value, elements[i]);
        if (!fits) return {};
    }
    return converted;
}
