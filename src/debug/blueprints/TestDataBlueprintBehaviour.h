#pragma once

#include <string>
#include <vector>

#include "actors/blueprints/BlueprintValue.h"
#include "actors/blueprints/DataBlueprintBehaviour.h"

/// Has a member of every type that a blueprint can fill, to be looked at in the inspector. When it is created it logs
/// some look-ups, right and wrong ones, as errors, so that they stand out.
class TestDataBlueprintBehaviour final : public DataBlueprints::DataBlueprintBehaviour {
public:
    using DataBlueprint = DataBlueprints::DataBlueprint;
    using SoundClip = DataBlueprints::SoundClip;

    /// Copies five of the values by hand, to compare with filling by name.
    void SetValues(Ref<DataBlueprint> blueprint);

    float _float1 = 0;
    float _float2 = 0;
    int _int1 = 0;
    std::string _string1;
    bool _bool1 = false;
    Ref<SceneObject> _prefab1;
    Sprite _texture1;
    SoundClip _audio1;
    std::vector<float> _floatArray1;
    std::vector<float> _floatList1;
    std::vector<int> _intArray1;
    std::vector<std::string> _stringList1;
    std::vector<bool> _boolArray1;
    std::vector<Ref<SceneObject>> _prefabList1;
    std::vector<Sprite> _textureArray1;
    std::vector<SoundClip> _audioList1;
    /// These two stay empty: a property that names a blueprint only fills texts.
    Ref<DataBlueprint> _blueprint1;
    std::vector<Ref<DataBlueprint>> _blueprintArray1;

protected:
    void OnCreate() override;

    FIELDS(DataBlueprintBehaviour, _float1, _float2, _int1, _string1, _bool1, _prefab1, _texture1, _audio1, _blueprint1,
           _floatArray1, _floatList1, _intArray1, _stringList1, _boolArray1, _prefabList1, _textureArray1, _audioList1,
           _blueprintArray1)
};
