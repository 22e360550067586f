#pragma once

#include <string>
#include <vector>

#include "actors/blueprints/BlueprintValue.h"
#include "platform/base/Enum.h"

class Json;
class ReflectedType;

namespace DataBlueprints {

class DataBlueprint;
class IDataBlueprintList;

/// A named value of a blueprint, or a list of them. What is stored are texts and numbers; bools and resources are
/// "transformed" from these as they are read.
class DataBlueprintProperty {
public:
    MEMBER_ENUM(ValueType, String = 3, Int = 4, Float = 6, Bool = 7, Prefab = 8, Texture = 9, AudioClip = 10,
                Blueprint = 11)
    using Values = std::vector<BlueprintValue>;
    using DValueTransform = BlueprintValue (*)(const BlueprintValue&);

    /// What a property needs of the blueprint that has it.
    class IBlueprint {
    public:
        virtual ~IBlueprint() = default;
        virtual const IDataBlueprintList* _pBlueprintList() const = 0;
    };

    // The keys in files.
    static constexpr char KEY_NAME[] = "name";
    static constexpr char KEY_DESCRIPTION[] = "description";
    static constexpr char KEY_MEMBER_NAME[] = "objectMemberName";
    static constexpr char KEY_VALUE[] = "value";
    static constexpr char KEY_TYPE[] = "type";

    /// Throws std::runtime_error for one that is written wrongly.
    static DataBlueprintProperty FromJson(const Json& json);

    void OnBlueprintManagerInitialise(const IBlueprint& blueprint) { Initialize(blueprint); }
    void Initialize(const IBlueprint& blueprint);
    /// Transforms the values once, so that filling many objects loads no resource again.
    void InitialiseCachedValues() { GetValues(_cachedValues, true); }

    const std::string& _pName() const { return _name; }
    const std::string& _pDescription() const { return _description; }
    /// The member that it fills; empty for none.
    const std::string& _pObjectMemberName() const { return _objectMemberName; }
    ValueType _pValueType() const { return _valueType; }
    bool _pIsArray() const { return _isArray; }
    /// Of the members that one value fits.
    ReflectedType _pSystemType() const;
    bool DoesMatchSystemType(const ReflectedType& systemType) const;

    /// Of a single property. For an array: an error line and none.
    BlueprintValue _pValue() const;
    /// Of an array. For a single property: an error line and null.
    const Values* _pValues() const;
    /// The stored values, when those of that type are stored in the same form; else an empty list. Null, with an error
    /// line, for a number that is no type.
    const Values* GetValueList(ValueType valueType) const;
    /// The default where there is no such value.
    BlueprintValue GetValue(int index, bool isTransformValue) const;
    /// Makes the list equal to all values.
    void GetValues(Values& dstValues, bool isTransformValue) const;
    /// The blueprint of that name, from the same list.
    Ref<DataBlueprint> TransformValueToBlueprint(const BlueprintValue& value) const;

    static BlueprintValue GetDefaultValue(ValueType valueType, bool isTransformValue);
    static DValueTransform GetValueTransformTo(ValueType valueType);

private:
    const IBlueprint* _blueprint = nullptr;
    std::string _name;
    std::string _description;
    std::string _objectMemberName;
    ValueType _valueType = ValueType::String;
    bool _isArray = false;
    Values _storedValues;
    Values _cachedValues;
};

}  // namespace DataBlueprints
