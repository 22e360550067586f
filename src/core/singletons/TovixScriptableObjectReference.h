#pragma once

#include <optional>
#include <vector>

#include "core/singletons/TovixMonoSingleton.h"
#include "platform/object/DataAsset.h"

/// Lists data assets, so that those that exist once are found by their class, whatever their names are.
class TovixScriptableObjectReference final : public TovixMonoSingleton<TovixScriptableObjectReference> {
public:
    /// Hands the list over: a second call answers an empty one.
    static std::vector<Ref<DataAsset>> GetAllScriptableObjects();
    /// The first one in the list that is a T.
    template <class T>
    static Ref<T> GetScriptableObject() {
        if (!*_scriptableObjectsArray) _scriptableObjectsArray = GetAllScriptableObjects();
        for (const Ref<DataAsset>& asset : **_scriptableObjectsArray) {
            if (const Ref<T> found = asset.template As<T>()) return found;
        }
        return {};
    }

    void OnDestroy() override;

private:
    static inline PerRun<std::optional<std::vector<Ref<DataAsset>>>> _scriptableObjectsArray;

    std::vector<Ref<DataAsset>> _scriptableObjects;

    FIELDS(TovixMonoSingleton<TovixScriptableObjectReference>, _scriptableObjects)
};
