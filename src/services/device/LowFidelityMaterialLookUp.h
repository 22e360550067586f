#pragma once

#include <optional>
#include <unordered_map>
#include <vector>

#include "core/singletons/TovixScriptableSingleton.h"

class Material;

/// Which material stands for which on a weak device.
class LowFidelityMaterialLookUp final : public TovixScriptableSingleton<LowFidelityMaterialLookUp> {
public:
    struct Row {
        Ref<Material> _normalMaterial;
        Ref<Material> _loFiMaterial;
        RECORD(_normalMaterial, _loFiMaterial)
    };

    void Init();
    /// None for a material without a row.
    Ref<Material> GetLowFidelityMaterial(Ref<Material> normalMaterial) const;

protected:
    void Initialise() override;

private:
    std::vector<Row> _rows;
    std::optional<std::unordered_map<Ref<Material>, Ref<Material>>> _dict;

    FIELDS(TovixScriptableSingleton<LowFidelityMaterialLookUp>, _rows)
};
