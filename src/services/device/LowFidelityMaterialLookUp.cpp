#include "services/device/LowFidelityMaterialLookUp.h"

#include <algorithm>

#include "platform/object/Registration.h"
#include "platform/world/Material.h"

REGISTER(LowFidelityMaterialLookUp)

void LowFidelityMaterialLookUp::Initialise() {
    TovixScriptableSingleton::Initialise();
    Init();
}

void LowFidelityMaterialLookUp::Init() {
    _dict.emplace(_rows.size());
    for (const Row& row : _rows) {
        if (row._normalMaterial) _dict->emplace(row._normalMaterial, row._loFiMaterial);
    }
}

Ref<Material> LowFidelityMaterialLookUp::GetLowFidelityMaterial(Ref<Material> normalMaterial) const {
    if (!normalMaterial) return {};
    if (_dict) return _dict->contains(normalMaterial) ? _dict->at(normalMaterial) : Ref<Material>();
    const auto row = std::ranges::find(_rows, normalMaterial, &Row::_normalMaterial);
    return row != _rows.end() ? row->_loFiMaterial : Ref<Material>();
}
