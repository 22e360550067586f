#pragma once

#include "persistence/ISaveDataBackend.h"

namespace TovixEngine::SaveData {

/// The preferences of this device.
class SaveDataBackend_DevicePrefs : public ISaveDataBackend {
public:
    std::string _pSaveDataBackendId() const override { return "DevicePrefs"; }
    bool HasKey(std::string_view key) const override;

    bool GetBool(std::string_view key, bool defaultValue) const override;
    int GetInt(std::string_view key, int defaultValue) const override;
    long long GetLong(std::string_view key, long long defaultValue) const override;
    float GetFloat(std::string_view key, float defaultValue) const override;
    double GetDouble(std::string_view key, double defaultValue) const override;
    std::string GetString(std::string_view key, std::string_view defaultValue) const override;

    void SetBool(std::string_view key, bool value) override;
    void SetInt(std::string_view key, int value) override;
    void SetLong(std::string_view key, long long value) override;
    void SetFloat(std::string_view key, float value) override;
    void SetDouble(std::string_view key, double value) override;
    void SetString(std::string_view key, std::string_view value) override;

    void DeleteKey(std::string_view key) override;
    bool Save() override;
};

}  // namespace TovixEngine::SaveData
