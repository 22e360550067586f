/*
 * Moves values out of a Json tree into variables of the game and answers whether anything changed.
 * The typed setters are chains joined by &&: pick the node, convert it into a local value, then
 * compare that with the variable and assign it. The first step that fails ends the chain with
 * false, so the variable keeps its old value. The two array helpers walk a list, hand its elements
 * to a callback and combine the callback's answers. No state is kept between calls.
 */
#include "online/RemoteConfigSetters.h"

#include "core/json/JsonExtensions.h"

namespace TovixEngine::BaaS {

namespace {
constexpr const char* LOG_TAG = "[RemoteConfigFacade] ";
}  // namespace

// Changes valueData in place, so the conversion that follows in the setter's chain sees the member
// and not the object around it. With the key "Value", {"Value": 5} becomes 5.
bool RemoteConfigSetters::SetHelper_ValidateValueData(std::string_view varId, Json& valueData,
                                                      std::string_view valueKey) {
    // A node without a value skips this block and fails below without an error line; only a node
    // of the wrong kind is logged.
    if (valueData && !valueKey.empty()) {
        if (!valueData.IsObject()) {
            Log::Error(LOG_TAG + ("Expected an object for '" + std::string(varId)) +
                       "' but found: " + EnumText(valueData.Kind()));
            return false;
        }
        valueData = valueData[valueKey];
    }
    return static_cast<bool>(valueData);
}

// The conversion writes to a local, so a failed one cannot leave a half-made result in var.
bool RemoteConfigSetters::SetBoolHelper(std::string_view varId, bool& var, Json valueData, std::string_view valueKey) {
    bool value = false;
    return SetHelper_ValidateValueData(varId, valueData, valueKey) &&
           Extensions::TryGetBoolValue(valueData, value, false, false) && SetHelper_CheckSetValue(varId, var, value);
}

// Both bounds are inclusive. With var at 5 and bounds 0 to 10, a 7 is stored and gives true, a 5
// gives false because nothing changes, and a 12 is logged and gives false.
bool RemoteConfigSetters::SetIntHelper(std::string_view varId, int& var, Json valueData, std::string_view valueKey,
                                       int minValue, int maxValue) {
    int value = 0;
    return SetHelper_ValidateValueData(varId, valueData, valueKey) &&
           Extensions::TryGetIntValue(valueData, value, true, false, false) &&
           SetHelper_CheckSetValue(varId, var, value, minValue, maxValue);
}

bool RemoteConfigSetters::SetLongHelper(std::string_view varId, long long& var, Json valueData,
                                        std::string_view valueKey, long long minValue, long long maxValue) {
    long long value = 0;
    return SetHelper_ValidateValueData(varId, valueData, valueKey) &&
           Extensions::TryGetLongValue(valueData, value, true, false, false) &&
           SetHelper_CheckSetValue(varId, var, value, minValue, maxValue);
}

// With the default minValue of 0 the lower check cannot fail, as the type has no negative values.
bool RemoteConfigSetters::SetULongHelper(std::string_view varId, unsigned long long& var, Json valueData,
                                         std::string_view valueKey, unsigned long long minValue,
                                         unsigned long long maxValue) {
    unsigned long long value = 0;
    return SetHelper_ValidateValueData(varId, valueData, valueKey) &&
           Extensions::TryGetULongValue(valueData, value, true, false, false) &&
           SetHelper_CheckSetValue(varId, var, value, minValue, maxValue);
}

// The comparison with var is exact, so even the smallest difference counts as a change. Infinity
// is refused under the default bounds too, because it is greater than max().
bool RemoteConfigSetters::SetFloatHelper(std::string_view varId, float& var, Json valueData, std::string_view valueKey,
                                         float minValue, float maxValue) {
    float value = 0;
    return SetHelper_ValidateValueData(varId, valueData, valueKey) &&
           Extensions::TryGetFloatValue(valueData, value, false) &&
           SetHelper_CheckSetValue(varId, var, value, minValue, maxValue);
}

bool RemoteConfigSetters::SetDoubleHelper(std::string_view varId, double& var, Json valueData,
                                          std::string_view valueKey, double minValue, double maxValue) {
    double value = 0;
    return SetHelper_ValidateValueData(varId, valueData, valueKey) &&
           Extensions::TryGetDoubleValue(valueData, value, false) &&
           SetHelper_CheckSetValue(varId, var, value, minValue, maxValue);
}

// There are no bounds here: whatever text the conversion accepts is compared with var and copied
// if it differs.
bool RemoteConfigSetters::SetStringHelper(std::string_view varId, std::string& var, Json valueData,
                                          std::string_view valueKey, bool allowNonString) {
    std::string value;
    return SetHelper_ValidateValueData(varId, valueData, valueKey) &&
           Extensions::TryGetStringValue(valueData, value, allowNonString) &&
           SetHelper_CheckSetStringValue(varId, var, value);
}

bool RemoteConfigSetters::ProcessArrayHelper(const Json& arrayData,
                                             const DOnProcessArrayElement<int>& onProcessElement) {
    // Calling an empty std::function would throw, so a missing callback is answered like a missing
    // array.
    if (!arrayData.IsArray() || !onProcessElement) return false;
    bool hasChanged = false;
    int index = 0;
    // The |= has no short circuit. With || the callback would no longer run for the elements after
    // the first change.
    for (const Json& element : arrayData.Elements()) hasChanged |= onProcessElement(index++, element);
    return hasChanged;
}

// Ids are not merged: if two elements share one, the callback runs for both in list order. An
// element that cannot be used is skipped and the rest are still processed.
bool RemoteConfigSetters::ProcessArrayHelper(const Json& arrayData, std::string_view elementIdKey,
                                             std::string_view elementDataKey,
                                             const DOnProcessArrayElement<std::string>& onProcessElement) {
    if (!arrayData.IsArray() || !onProcessElement || elementIdKey.empty()) return false;
    bool hasChanged = false;
    for (const Json& element : arrayData.Elements()) {
        if (!element.IsObject()) continue;
        const std::string elementId = element[elementIdKey].AsText();
        // For {"Key": "MAX_OFFLINE", "Value": 7200} with both keys given, the callback gets
        // "MAX_OFFLINE" and 7200.
        const Json elementData = elementDataKey.empty() ? element : element[elementDataKey];
        if (elementId.empty()) {
            // One side must be a std::string, since two character pointers cannot be added.
            Log::Error(LOG_TAG + std::string("[IterateArrayHelper] Null or empty elementId"));
        } else if (!elementData) {
            Log::Error(LOG_TAG +
                       ("[IterateArrayHelper] Failed to find elementDataKey: " + std::string(elementDataKey)));
        } else {
            hasChanged |= onProcessElement(elementId, elementData);
        }
    }
    return hasChanged;
}

}  // namespace TovixEngine::BaaS
