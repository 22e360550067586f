#pragma once

#include <memory>

#include "persistence/ISaveDataBackend.h"

namespace TovixEngine::SaveData {

/// A data asset that implements this, in a file named "SaveDataFacadeSettings", decides where the game saves.
class ISaveDataFacadeSettings {
public:
    virtual ~ISaveDataFacadeSettings() = default;
    /// None for the device's preferences.
    virtual std::shared_ptr<ISaveDataBackend> _pDefaultBackend() const = 0;
};

}  // namespace TovixEngine::SaveData
