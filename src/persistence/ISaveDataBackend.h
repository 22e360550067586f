#pragma once

#include <string>
#include <string_view>

namespace TovixEngine {

/// Where a group of saved values lies. Reading answers the default for what is missing or cannot be read.
class ISaveDataBackend {
public:
    virtual ~ISaveDataBackend() = default;

    virtual std::string _pSaveDataBackendId() const = 0;
    virtual bool HasKey(std::string_view key) const = 0;

    virtual bool GetBool(std::string_view key, bool defaultValue) const = 0;
    virtual int GetInt(std::string_view key, int defaultValue) const = 0;
    virtual long long GetLong(std::string_view key, long long defaultValue) const = 0;
    virtual float GetFloat(std::string_view key, float defaultValue) const = 0;
    virtual double GetDouble(std::string_view key, double defaultValue) const = 0;
    virtual std::string GetString(std::string_view key, std::string_view defaultValue) const = 0;

    virtual void SetBool(std::string_view key, bool value) = 0;
    virtual void SetInt(std::string_view key, int value) = 0;
    virtual void SetLong(std::string_view key, long long value) = 0;
    virtual void SetFloat(std::string_view key, float value) = 0;
    virtual void SetDouble(std::string_view key, double value) = 0;
    virtual void SetString(std::string_view key, std::string_view value) = 0;

    virtual void DeleteKey(std::string_view key) = 0;
    /// Until then a crash may lose what was set.
    /// False when it could not be written.
    virtual bool Save() = 0;
};

}  // namespace TovixEngine
