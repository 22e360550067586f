/*
 * Reads one property from JSON and turns what it stores into the value that callers use. Values
 * are kept in a raw form, as int, float or text, and a transform chosen by the value type makes
 * bools, templates, sprites or sounds of them. RawDefault settles the raw form, and reading,
 * lookup and defaults all follow it. Initialize links the property to its blueprint and has the
 * cached values set up, which _pValues hands out for arrays.
 */
#include "actors/blueprints/DataBlueprintProperty.h"

#include <stdexcept>

#include "actors/blueprints/DataBlueprintList.h"
#include "platform/base/Log.h"
#include "platform/io/Json.h"
#include "platform/scene/Resources.h"
#include "platform/sound/Sounds.h"
#include "platform/ui/SpriteNames.h"
#include "toolbox/reflection/Reflection.h"

namespace DataBlueprints {

namespace {
using PropertyType = DataBlueprintProperty::ValueType;

// A value that holds no text, the empty one included, reads as an empty text.
std::string TextIn(const BlueprintValue& value) {
    const std::string* text = std::get_if<std::string>(&value);
    return text ? *text : std::string();
}

BlueprintValue Unchanged(const BlueprintValue& value) { return value; }

BlueprintValue ToBool(const BlueprintValue& value) {
    const int* number = std::get_if<int>(&value);
    // The result holds a bool, no longer an int: 0 gives false, 3 gives true, and a value that is
    // no int gives false.
    return number && *number != 0;
}

BlueprintValue ToTemplate(const BlueprintValue& value) { return Resources::Template(TextIn(value)); }

BlueprintValue ToSprite(const BlueprintValue& value) {
    const std::string name = TextIn(value);
    // An unknown name still gives a Sprite, if an empty one, and not an empty variant, so the
    // value keeps the type that a member of the target expects. ToSound does the same.
    return !name.empty() && HasSprite(name) ? Sprite::Named(name) : Sprite();
}

BlueprintValue ToSound(const BlueprintValue& value) {
    const std::string name = TextIn(value);
    return !name.empty() && Sounds::Engine().HasClip(name) ? SoundClip{name} : SoundClip();
}

/// Also tells the form in which values of the type are stored.
BlueprintValue RawDefault(PropertyType type) {
    // A type without a text in the enum table gets the empty value, by which GetValueList
    // recognises it.
    if (TableOf<PropertyType>().Text(static_cast<int>(type)).empty()) return {};
    if (type == PropertyType::Float) return 0.0f;
    if (type == PropertyType::Int || type == PropertyType::Bool) return 0;
    return std::string();
}

BlueprintValue ReadStoredValue(const Json& json, PropertyType type) {
    const BlueprintValue form = RawDefault(type);
    // A Bool may also be written as a number: true is stored as 1, while 3 goes on to the next
    // line, is stored as 3 and later reads as true.
    if (type == PropertyType::Bool && json.IsBool()) return json.AsBool() ? 1 : 0;
    if (std::holds_alternative<int>(form) && json.IsWholeNumber()) return SaturatingCast<int>(json.AsLong());
    if (std::holds_alternative<float>(form) && json.IsNumber()) return json.AsFloat();
    if (std::holds_alternative<std::string>(form) && json.IsText()) return json.AsText();
    // Reached when the value does not fit the raw form, such as a text for an Int. ReadBlueprint
    // catches this and leaves out only the one property.
    throw std::runtime_error(json.ToJson() + " is no " + EnumText(type));
}

PropertyType ReadPropertyType(const Json& json) {
    const auto type = EnumFromText<PropertyType>(json.AsText());
    if (!type) throw std::runtime_error(json.ToJson() + " is no type");
    return *type;
}
}  // namespace

DataBlueprintProperty DataBlueprintProperty::FromJson(const Json& json) {
    if (!json.IsObject()) throw std::runtime_error("an object is wanted, not " + json.ToJson());
    DataBlueprintProperty property;
    for (const auto& [key, value] : json.Members()) {
        if (key == KEY_NAME) {
            property._name = value.AsText();
        } else if (key == KEY_DESCRIPTION) {
            property._description = value.AsText();
        } else if (key == KEY_MEMBER_NAME) {
            property._objectMemberName = value.AsText();
        } else if (key == KEY_TYPE) {
            property._valueType = ReadPropertyType(value);
        } else if (key != KEY_VALUE) {
            throw std::runtime_error("a property has no " + key);
        }
    }
    // Read after the loop because its form depends on the type, and the members may come in either
    // order. Inside the loop the key is merely accepted.
    const Json value = json[KEY_VALUE];
    property._isArray = value.IsArray();
    if (property._isArray) {
        for (const Json& each : value.Elements())
            property._storedValues.push_back(ReadStoredValue(each, property._valueType));
    } else if (value) {
        property._storedValues.push_back(ReadStoredValue(value, property._valueType));
    }
    // With no value given, nothing is stored, and a later GetValue(0) answers with the default of
    // the type.
    return property;
}

void DataBlueprintProperty::Initialize(const IBlueprint& blueprint) {
    // A bare pointer, so the blueprint must stay alive and at its address for as long as the
    // property looks things up through it.
    _blueprint = &blueprint;
    InitialiseCachedValues();
}

// ---- types

ReflectedType DataBlueprintProperty::_pSystemType() const {
    const auto typeOf = []<class T>(const T&) {
        if constexpr (std::is_same_v<T, std::monostate>) {
            return ReflectedType();
        } else {
            return ReflectedType::Of<T>();
        }
    };
    // Uses the transformed default, so that the answer is the type a member has: bool for a Bool
    // property, although that is stored as an int.
    return std::visit(typeOf, GetDefaultValue(_valueType, true));
}

bool DataBlueprintProperty::DoesMatchSystemType(const ReflectedType& systemType) const {
    // An array of Int is compared by the element type of the member's list, a single Int by the
    // type of the member itself.
    return _pSystemType() == (_isArray ? Extensions::GetArrayOrListElementType(systemType) : systemType);
}

DataBlueprintProperty::DValueTransform DataBlueprintProperty::GetValueTransformTo(ValueType valueType) {
    if (valueType == ValueType::Bool) return ToBool;
    if (valueType == ValueType::Prefab) return ToTemplate;
    if (valueType == ValueType::Texture) return ToSprite;
    if (valueType == ValueType::AudioClip) return ToSound;
    // A Blueprint value also ends here and so remains a name; TransformValueToBlueprint does the
    // lookup.
    return Unchanged;
}

BlueprintValue DataBlueprintProperty::GetDefaultValue(ValueType valueType, bool isTransformValue) {
    const BlueprintValue raw = RawDefault(valueType);
    return isTransformValue ? GetValueTransformTo(valueType)(raw) : raw;
}

// ---- values

BlueprintValue DataBlueprintProperty::_pValue() const {
    if (!_isArray) return GetValue(0, true);
    Log::Error("[DataBlueprintPropery] Using _pValue when property is array.  Use _pValues instead", _name);
    return {};
}

const DataBlueprintProperty::Values* DataBlueprintProperty::_pValues() const {
    if (_isArray) return &_cachedValues;
    Log::Error("[DataBlueprintPropery] Using _pValues when property is not array.  Use _pValue instead", _name);
    return nullptr;
}

const DataBlueprintProperty::Values* DataBlueprintProperty::GetValueList(ValueType valueType) const {
    // Static, because its address is returned.
    static const Values NO_VALUES;
    const BlueprintValue form = RawDefault(valueType);
    if (std::holds_alternative<std::monostate>(form)) {
        Log::Error("[Blueprint] No value list for type: " + EnumText(valueType), _name);
        return nullptr;
    }
    // Compares raw forms, not types. Int and Bool are both stored as int, so a Bool property that
    // is asked for Int gives its stored values, but asked for Float it gives the empty list.
    return form.index() == RawDefault(_valueType).index() ? &_storedValues : &NO_VALUES;
}

BlueprintValue DataBlueprintProperty::GetValue(int index, bool isTransformValue) const {
    const Values* stored = GetValueList(_valueType);
    if (!stored) Log::Error("[Blueprints] No value list for type: " + EnumText(_valueType), _name);
    // An index out of range is no error: an Int property without a stored value gives 0 for index
    // 0.
    if (!stored || index < 0 || index >= std::ssize(*stored)) return GetDefaultValue(_valueType, isTransformValue);
    return isTransformValue ? GetValueTransformTo(_valueType)((*stored)[index]) : (*stored)[index];
}

void DataBlueprintProperty::GetValues(Values& dstValues, bool isTransformValue) const {
    // Resized to the stored count, so a vector can be used again without keeping old entries.
    dstValues.resize(_storedValues.size());
    for (int i = 0; i < std::ssize(dstValues); ++i) dstValues[i] = GetValue(i, isTransformValue);
}

Ref<DataBlueprint> DataBlueprintProperty::TransformValueToBlueprint(const BlueprintValue& value) const {
    // Null until the property has its blueprint and that blueprint has its list.
    const IDataBlueprintList* list = _blueprint ? _blueprint->_pBlueprintList() : nullptr;
    return list ? list->GetBlueprint(TextIn(value)) : nullptr;
}

}  // namespace DataBlueprints
