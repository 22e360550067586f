#pragma once

#include <functional>
#include <limits>
#include <string>
#include <string_view>

#include "platform/base/Log.h"
#include "platform/io/Json.h"
#include "platform/io/NumberText.h"

namespace TovixEngine::BaaS {

/// Copies values of the configuration into fields of the game. Use these through RemoteConfigFacade.
///
/// Each setter answers whether the field changed. A value of another kind, or none, leaves it alone; one out of bounds
/// does too, with an error line that names varId. The value is the node itself or, with a key, that member of it.
class RemoteConfigSetters {
public:
    /// Answers whether a field changed.
    template <class T>
    using DOnProcessArrayElement = std::function<bool(const T& elementId, const Json& elementData)>;
    template <class T>
    using DGetEnumFromString = std::function<bool(std::string_view text, T& value)>;

    static bool SetBoolHelper(std::string_view varId, bool& var, Json valueData, std::string_view valueKey = {});
    /// Fractions are cut off.
    static bool SetIntHelper(std::string_view varId, int& var, Json valueData, std::string_view valueKey = {},
                             int minValue = std::numeric_limits<int>::lowest(),
                             int maxValue = std::numeric_limits<int>::max());
    static bool SetLongHelper(std::string_view varId, long long& var, Json valueData, std::string_view valueKey = {},
                              long long minValue = std::numeric_limits<long long>::lowest(),
                              long long maxValue = std::numeric_limits<long long>::max());
    static bool SetULongHelper(std::string_view varId, unsigned long long& var, Json valueData,
                               std::string_view valueKey = {}, unsigned long long minValue = 0,
                               unsigned long long maxValue = std::numeric_limits<unsigned long long>::max());
    static bool SetFloatHelper(std::string_view varId, float& var, Json valueData, std::string_view valueKey = {},
                               float minValue = std::numeric_limits<float>::lowest(),
                               float maxValue = std::numeric_limits<float>::max());
    static bool SetDoubleHelper(std::string_view varId, double& var, Json valueData, std::string_view valueKey = {},
                                double minValue = std::numeric_limits<double>::lowest(),
                                double maxValue = std::numeric_limits<double>::max());
    static bool SetStringHelper(std::string_view varId, std::string& var, Json valueData,
                                std::string_view valueKey = {}, bool allowNonString = false);
    template <class T>
    static bool SetEnumHelper(std::string_view varId, T& var, Json valueData, std::string_view valueKey,
                              const DGetEnumFromString<T>& getEnumFromString) {
        T value{};
        return SetHelper_ValidateValueData(varId, valueData, valueKey) && valueData.IsText() &&
               !valueData.AsText().empty() && getEnumFromString && getEnumFromString(valueData.AsText(), value) &&
               SetHelper_CheckSetEnumValue(varId, var, value);
    }

    /// Replaces the data by its member when there is a key. False when there is no value then.
    static bool SetHelper_ValidateValueData(std::string_view varId, Json& valueData, std::string_view valueKey);
    template <class T>
    static bool SetHelper_CheckSetValue(std::string_view /*varId*/, T& var, const T& newValue) {
        if (var == newValue) return false;
        var = newValue;
        return true;
    }
    template <class T>
    static bool SetHelper_CheckSetValue(std::string_view varId, T& var, const T& newValue, const T& minValue,
                                        const T& maxValue) {
        const bool isLow = newValue < minValue;
        if (!isLow && !(newValue > maxValue)) return SetHelper_CheckSetValue(varId, var, newValue);
        Log::Error("[RemoteConfigFacade] Invalid value: var='" + std::string(varId) + (isLow ? "', min=" : "', max=") +
                   NumberText::Of(isLow ? minValue : maxValue) + ", new=" + NumberText::Of(newValue));
        return false;
    }
    static bool SetHelper_CheckSetStringValue(std::string_view varId, std::string& var, const std::string& newValue) {
        return SetHelper_CheckSetValue(varId, var, newValue);
    }
    template <class T>
    static bool SetHelper_CheckSetEnumValue(std::string_view varId, T& var, const T& newValue) {
        return SetHelper_CheckSetValue(varId, var, newValue);
    }

    /// Calls for every element, and answers whether any call changed a field.
    static bool ProcessArrayHelper(const Json& arrayData, const DOnProcessArrayElement<int>& onProcessElement);
    /// For lists such as [{"Key": "MAX_OFFLINE", "Value": 7200}, ...]. Without a data key, the whole element is the
    /// data.
    static bool ProcessArrayHelper(const Json& arrayData, std::string_view elementIdKey,
                                   std::string_view elementDataKey,
                                   const DOnProcessArrayElement<std::string>& onProcessElement);
};

}  // namespace TovixEngine::BaaS
