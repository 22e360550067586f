#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "actors/blueprints/DataBlueprintProperty.h"
#include "platform/object/Ref.h"

namespace DataBlueprints {

/// For tools that edit blueprints: what becomes of a deleted property further down.
ENUM(EDeletePropertyType, UntilOverride, MoveToChildren, All)

/// A named set of tuning values. It inherits from its parent every property that it does not declare itself.
class DataBlueprint final : public Referable, public DataBlueprintProperty::IBlueprint {
public:
    using Properties = std::vector<const DataBlueprintProperty*>;

    // The keys in files, and words for tools that edit them.
    static constexpr char KEY_PARENT_BLUEPRINT[] = "parentBlueprint";
    static constexpr char KEY_PROPERTIES[] = "properties";
    static constexpr char NONE[] = "[None]";
    static constexpr char NEW_PROPERTY_NAME[] = "Property";

    DataBlueprint(std::string name, std::string parentBlueprintName, std::vector<DataBlueprintProperty> properties);
    void OnBlueprintManagerInitialise(const IDataBlueprintList& blueprintList);

    const std::string& _pName() const { return _name; }
    const IDataBlueprintList* _pBlueprintList() const override { return _blueprintList; }

    // ---- family. Where parents go round in a circle, the family ends before the first that comes again.

    /// None also when no blueprint has the parent's name.
    Ref<DataBlueprint> GetParent() const;
    /// It counts as its own.
    bool HasBlueprintAsAncestor(Ref<DataBlueprint> blueprint) const;
    /// The furthest ancestor that declares it; this one when none does.
    Ref<DataBlueprint> GetRootPropertyOwner(std::string_view propertyName);

    // ---- properties; null when there is none

    /// Only its own.
    const std::vector<DataBlueprintProperty>& _pPropertiesReadOnly() const { return _properties; }
    const DataBlueprintProperty* GetProperty(std::string_view name, bool includeAncestors) const;
    const DataBlueprintProperty* GetPropertyByObjectMemberName(std::string_view objectMemberName,
                                                               bool includeAncestors) const;
    /// The furthest ancestor's first. Without duplicates, one that is declared again stands only at its later place.
    Properties GetAllProperties(bool includeInheritedDuplicates) const;

    // ---- values, inherited ones included. What is missing or of another type reads as one of the InvalidValues, false
    // or none, without a log line.

    int GetInt(std::string_view name) const;
    float GetFloat(std::string_view name) const;
    std::string GetString(std::string_view name) const;
    bool GetBool(std::string_view name) const;
    Ref<DataBlueprint> GetBlueprint(std::string_view name) const;
    bool TryGetInt(std::string_view name, int& value) const;
    bool TryGetFloat(std::string_view name, float& value) const;
    bool TryGetString(std::string_view name, std::string& value) const;
    bool TryGetBool(std::string_view name, bool& value) const;
    /// True also when the property names a blueprint that does not exist.
    bool TryGetBlueprint(std::string_view name, Ref<DataBlueprint>& value) const;

private:
    using TextOfProperty = const std::string& (DataBlueprintProperty::*)() const;

    /// The parent first.
    std::vector<DataBlueprint*> Ancestors() const;
    const DataBlueprintProperty* FindProperty(TextOfProperty key, std::string_view text, bool includeAncestors) const;
    template <class T>
    bool TryGet(std::string_view name, DataBlueprintProperty::ValueType type, T& value, T invalid) const;
    template <class T>
    T ValueOrInvalid(bool (DataBlueprint::*tryGet)(std::string_view, T&) const, std::string_view name) const;

    const IDataBlueprintList* _blueprintList = nullptr;
    std::string _name;
    std::string _parentBlueprintName;
    std::vector<DataBlueprintProperty> _properties;
};

}  // namespace DataBlueprints
