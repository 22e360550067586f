#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "platform/io/Preferences.h"

namespace TovixEngine {

/// One preference, read once and written only when it changes. It does not see what others write to its key, so each
/// key has one holder. A copy goes its own way.
///
///     DevicePrefsValue<int> _launches{"LAUNCHES", Preferences::GetInt, Preferences::SetInt, 0};
template <class ValueT>
class DevicePrefsValue {
public:
    using DGetValue = std::function<ValueT(std::string_view key, const ValueT& defaultValue)>;
    using DSetValue = std::function<void(std::string_view key, const ValueT& value)>;
    using DGetDefaultValue = std::function<ValueT()>;

    DevicePrefsValue(std::string key, DGetValue getValue, DSetValue setValue, ValueT defaultValue)
        : _defaultValue(std::move(defaultValue)),
          _key(std::move(key)),
          _getValue(std::move(getValue)),
          _setValue(std::move(setValue)) {}
    /// The default is computed whenever it is needed.
    template <std::invocable GetDefaultValue>
    DevicePrefsValue(std::string key, DGetValue getValue, DSetValue setValue, GetDefaultValue getDefaultValue)
        : DevicePrefsValue(std::move(key), std::move(getValue), std::move(setValue), ValueT()) {
        _getDefaultValue = std::move(getDefaultValue);
    }
    /// Begins with a value that is not written.
    template <class Default>
    DevicePrefsValue(ValueT value, std::string key, DGetValue getValue, DSetValue setValue, Default defaultValue)
        : DevicePrefsValue(std::move(key), std::move(getValue), std::move(setValue), std::move(defaultValue)) {
        _value = std::move(value);
        _hasValue = true;
    }

    ValueT _pDefaultValue() const { return _getDefaultValue ? _getDefaultValue() : _defaultValue; }

    const ValueT& _pValue() {
        if (!_hasValue) {
            _value = Preferences::HasKey(_key) ? _getValue(_key, _pDefaultValue()) : _pDefaultValue();
            _hasValue = true;
        }
        return _value;
    }
    void _pValue(ValueT value) {
        if (_hasValue && _value == value) return;
        _value = std::move(value);
        _hasValue = true;
        _setValue(_key, _value);
    }

    /// Forgets the value and deletes the preference.
    void Delete() {
        _value = ValueT();
        _hasValue = false;
        Preferences::DeleteKey(_key);
    }

private:
    ValueT _value{};
    ValueT _defaultValue;
    std::string _key;
    DGetValue _getValue;
    DSetValue _setValue;
    DGetDefaultValue _getDefaultValue;
    bool _hasValue = false;
};

}  // namespace TovixEngine
