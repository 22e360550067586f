#include "debug/menu/pages/InspectedValue.h"

#include <fmt/format.h>

namespace {
std::string NameOfInspected(const Ref<Referable>& object) {
    if (const auto component = object.As<Component>()) return component->Name();
    if (const auto sceneObject = object.As<SceneObject>()) return sceneObject->Name();
    if (const auto asset = object.As<DataAsset>()) return asset->Name();
    return {};
}
}  // namespace

std::vector<ValuePart> InspectedValue::Fields() const {
    std::vector<ValuePart> fields;
    if (const ClassInfo* info = _object ? ClassInfo::Of(*_object) : nullptr) {
        for (const FieldInfo* field : info->Fields())
            fields.push_back({field->name, field->type, field->address(_object.Get())});
    }
    return fields;
}

std::optional<ValuePart> InspectedValue::Find() const {
    std::optional<ValuePart> found;
    for (const std::size_t index : _way) {
        const std::vector<ValuePart> parts = found ? found->type->Parts(found->value) : Fields();
        if (index >= parts.size()) return {};
        found = parts[index];
    }
    return found;
}

std::string InspectedValue::Text() const {
    if (!IsThere()) return "null";
    if (const auto value = Find()) return value->type->Text(value->value);
    const Referable& object = *_object;
    return fmt::format("{} ({})", NameOfInspected(_object), ShortTypeName(typeid(object)));
}

std::vector<InspectedValue::Part> InspectedValue::Parts() const {
    std::vector<Part> parts;
    if (!IsThere()) return parts;
    const auto value = Find();
    for (const ValuePart& part : value ? value->type->Parts(value->value) : Fields()) {
        if (const Referable* target = part.type->Target(part.value)) {
            parts.push_back({std::string(part.name), ShortTypeName(typeid(*target)),
                             InspectedValue(const_cast<Referable*>(target))});
        } else {
            InspectedValue inner = *this;
            inner._way.push_back(parts.size());
            parts.push_back({std::string(part.name), part.type->Name(), std::move(inner)});
        }
    }
    return parts;
}
