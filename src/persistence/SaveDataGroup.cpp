/*
 * Keeps typed values in a backend under string keys and records which keys belong to the group and
 * what type each has. Reads pass through Get and writes through Set; both look the key up in
 * memory first and then in the store, and a write lists the key before the backend receives the
 * value. Changes of the key list run between BeginKeyListChange and EndKeyListChange, after which
 * the list is stored as one more string value. InitKeyData loads that list when a new backend is
 * set.
 */
#include "persistence/SaveDataGroup.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <stdexcept>
#include <utility>

#include "core/json/JsonExtensions.h"
#include "persistence/SaveDataBackendExtensions.h"
#include "persistence/SaveDataFacade.h"
#include "persistence/SimpleDataSerializer.h"
#include "platform/base/Log.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"

namespace TovixEngine::SaveData {

namespace {
constexpr char ENTRY_SEPARATOR = '|';

const auto& ValueTypes() {
    using enum SaveDataGroup::EValueType;
    // NULL_ is left out, so looking it up gives nullptr, while UNKNOWN is in, so that a key whose
    // type is not known yet can still be written to the key list. The table is built once and
    // never changes, which lets GetValueTypeData hand out pointers into it.
    static const std::array<SaveDataGroup::ValueTypeData, 8> s_valueTypeData{
        SaveDataGroup::ValueTypeData(UNKNOWN), SaveDataGroup::ValueTypeData(INT),
        SaveDataGroup::ValueTypeData(FLOAT),   SaveDataGroup::ValueTypeData(STRING),
        SaveDataGroup::ValueTypeData(BOOL),    SaveDataGroup::ValueTypeData(LONG),
        SaveDataGroup::ValueTypeData(DOUBLE),  SaveDataGroup::ValueTypeData(DATE_TIME)};
    return s_valueTypeData;
}

SimpleDataSerializer& KeyListSerializer() {
    static SimpleDataSerializer s_keyListSerializer(SaveDataGroup::KEY_LIST_KEY_SEPARATOR,
                                                    SaveDataGroup::KEY_LIST_TYPE_SEPARATOR, "null");
    return s_keyListSerializer;
}

std::optional<bool> ReadBool(std::string_view text) {
    bool value = false;
    return Extensions::TryGetBoolValue(text, value, true, false) ? std::optional(value) : std::nullopt;
}
}  // namespace

// The enumerator's text becomes the id in the key list and in exported entries, so INT is stored
// as "INT". Renaming an enumerator would leave entries saved earlier without a matching type.
SaveDataGroup::ValueTypeData::ValueTypeData(EValueType valueType) : ValueTypeData(valueType, EnumText(valueType)) {}

SaveDataGroup::ValueTypeData::ValueTypeData(EValueType valueType, std::string serializedTypeId)
    : _valueType(valueType), _serializedTypeId(std::move(serializedTypeId)) {}

// The id and the prefix flag have to be set before the backend, because loading the key list
// already builds its full key from them. Groups without prefix on one backend would share a single
// key list.
SaveDataGroup::SaveDataGroup(std::string groupId, bool isPrefixKeys)
    : _groupId(std::move(groupId)), _isPrefixKeys(isPrefixKeys) {
    SetDefaultBackend();
}

void SaveDataGroup::SetBackendInternal(std::shared_ptr<ISaveDataBackend> newBackend) {
    if (newBackend == _backend) return;
    _backend = std::move(newBackend);
    OnBackendChanged();
}

void SaveDataGroup::OnBackendChanged() {
    if (_backend) InitKeyData();
}

void SaveDataGroup::SetDefaultBackend() { SetBackendInternal(SaveDataFacade::_pDefaultBackend()); }

void SaveDataGroup::LogError(std::string_view text) const { Log::Error(LogTag().append(text)); }

// ---- values

template <class Value, class Read>
Value SaveDataGroup::Get(std::string_view key, Value defaultValue, Read read) {
    // A missing key does not reach the getter and gives the default. The type in the list is not
    // compared here: the getter called decides how the backend reads the value.
    const KeyRef keyData = _backend ? FindKeyData(key) : nullptr;
    return keyData ? read(std::as_const(*_backend), keyData->_fullKey) : std::move(defaultValue);
}

template <class Write>
void SaveDataGroup::Set(std::string_view operation, std::string_view key, EValueType valueType, Write write) {
    if (!_backend) return LogError(fmt::format("{}( {} ): No backend", operation, key));
    // EnsureKeyData comes first, so the key is listed under this type before its value is written.
    // The KeyRef it returns lives until the end of the statement, which keeps the _fullKey
    // reference valid during the write.
    write(*_backend, EnsureKeyData(key, valueType)->_fullKey);
}

bool SaveDataGroup::HasKey(std::string_view key) { return FindKeyData(key) != nullptr; }

bool SaveDataGroup::GetBool(std::string_view key, bool defaultValue) {
    return Get(key, defaultValue, [&](auto& backend, auto& fullKey) { return backend.GetBool(fullKey, defaultValue); });
}
int SaveDataGroup::GetInt(std::string_view key, int defaultValue) {
    return Get(key, defaultValue, [&](auto& backend, auto& fullKey) { return backend.GetInt(fullKey, defaultValue); });
}
long long SaveDataGroup::GetLong(std::string_view key, long long defaultValue) {
    return Get(key, defaultValue, [&](auto& backend, auto& fullKey) { return backend.GetLong(fullKey, defaultValue); });
}
float SaveDataGroup::GetFloat(std::string_view key, float defaultValue) {
    return Get(key, defaultValue,
               [&](auto& backend, auto& fullKey) { return backend.GetFloat(fullKey, defaultValue); });
}
double SaveDataGroup::GetDouble(std::string_view key, double defaultValue) {
    return Get(key, defaultValue,
               [&](auto& backend, auto& fullKey) { return backend.GetDouble(fullKey, defaultValue); });
}
std::string SaveDataGroup::GetString(std::string_view key, std::string_view defaultValue) {
    return Get(key, std::string(defaultValue),
               [&](auto& backend, auto& fullKey) { return backend.GetString(fullKey, defaultValue); });
}
DateTime SaveDataGroup::GetDateTime(std::string_view key, DateTime defaultValue) {
    return Get(key, defaultValue, [&](auto& backend, auto& fullKey) {
        return SaveDataBackendExtensions::GetDateTime(backend, fullKey, defaultValue);
    });
}

void SaveDataGroup::SetBool(std::string_view key, bool value) {
    Set("SetBool", key, EValueType::BOOL, [&](auto& backend, auto& fullKey) { backend.SetBool(fullKey, value); });
}
void SaveDataGroup::SetInt(std::string_view key, int value) {
    Set("SetInt", key, EValueType::INT, [&](auto& backend, auto& fullKey) { backend.SetInt(fullKey, value); });
}
void SaveDataGroup::SetLong(std::string_view key, long long value) {
    Set("SetLong", key, EValueType::LONG, [&](auto& backend, auto& fullKey) { backend.SetLong(fullKey, value); });
}
void SaveDataGroup::SetFloat(std::string_view key, float value) {
    Set("SetFloat", key, EValueType::FLOAT, [&](auto& backend, auto& fullKey) { backend.SetFloat(fullKey, value); });
}
void SaveDataGroup::SetDouble(std::string_view key, double value) {
    Set("SetDouble", key, EValueType::DOUBLE, [&](auto& backend, auto& fullKey) { backend.SetDouble(fullKey, value); });
}
void SaveDataGroup::SetString(std::string_view key, std::string_view value) {
    Set("SetString", key, EValueType::STRING, [&](auto& backend, auto& fullKey) { backend.SetString(fullKey, value); });
}
void SaveDataGroup::SetDateTime(std::string_view key, DateTime value) {
    Set("SetDateTime", key, EValueType::DATE_TIME,
        [&](auto& backend, auto& fullKey) { SaveDataBackendExtensions::SetDateTime(backend, fullKey, value); });
}

void SaveDataGroup::DeleteKey(std::string_view key) {
    const KeyRef keyData = _backend ? FindKeyData(key) : nullptr;
    if (!keyData) return;
    _backend->DeleteKey(keyData->_fullKey);
    RemoveKeyData(keyData->_key);
}

void SaveDataGroup::DeleteAll() {
    if (!_backend) return;
    // The list's own key is one of the entries once the list has been stored, so it goes as well.
    // The loop deletes only in the backend; _keyDataList is emptied afterwards, since the loop
    // still walks it.
    for (const KeyRef& keyData : _keyDataList) _backend->DeleteKey(keyData->_fullKey);
    RemoveAllKeyData();
}

bool SaveDataGroup::Save() {
    if (!_backend) return false;
    // Handlers may still call the setters; what they write reaches the backend before its Save.
    // Without a backend they are not called.
    _OnPreSave.Raise();
    return _backend->Save();
}

// ---- the list of keys

std::string SaveDataGroup::GetFullKey(std::string_view key) const {
    // With the prefix, key "A" of group "P1" is "P1_A" in the store, so it does not meet "A" of a
    // group "P2". The key list and _keyDataDict use the short key.
    return _isPrefixKeys ? fmt::format("{}_{}", _groupId, key) : std::string(key);
}

SaveDataGroup::KeyRef SaveDataGroup::FindKeyData(std::string_view key) {
    if (const auto known = _keyDataDict.find(key); known != _keyDataDict.end()) return known->second;
    // The store tells that a value exists but not its type, so the new entry is UNKNOWN until a
    // write or the stored list supplies one.
    return _backend && _backend->HasKey(GetFullKey(key)) ? CreateKeyData(key, EValueType::UNKNOWN) : nullptr;
}

SaveDataGroup::KeyRef SaveDataGroup::EnsureKeyData(std::string_view key, EValueType valueType) {
    if (const KeyRef known = FindKeyData(key)) {
        // An UNKNOWN entry takes the caller's type, so an adopted key raises no mismatch. An INT
        // key that is now written as FLOAT is logged, taken out and created again as FLOAT below;
        // its stored value stays until the caller writes the new one.
        if (known->_valueType == EValueType::UNKNOWN) known->_valueType = valueType;
        if (known->_valueType == valueType) return known;
        LogError(fmt::format("EnsureKeyData: Value type mismatch for key: {}({} != {})", key,
                             EnumText(known->_valueType), EnumText(valueType)));
        RemoveKeyData(key);
    }
    return CreateKeyData(key, valueType);
}

SaveDataGroup::KeyRef SaveDataGroup::NewKeyData(std::string_view key, EValueType valueType) const {
    return std::make_shared<KeyData>(KeyData{std::string(key), GetFullKey(key), valueType});
}

SaveDataGroup::KeyRef SaveDataGroup::CreateKeyData(std::string_view key, EValueType valueType) {
    const KeyRef keyData = NewKeyData(key, valueType);
    AddKeyData(keyData);
    return keyData;
}

void SaveDataGroup::AddKeyData(KeyRef keyData) {
    BeginKeyListChange();
    // The dictionary comes first because the next line moves keyData away. List and dictionary
    // share one KeyData per key, and a key that is already listed must not come here, or the list
    // would hold it twice.
    _keyDataDict[keyData->_key] = keyData;
    _keyDataList.push_back(std::move(keyData));
    EndKeyListChange();
}

void SaveDataGroup::RemoveKeyData(std::string_view key) {
    const auto known = _keyDataDict.find(key);
    if (known == _keyDataDict.end()) return;
    BeginKeyListChange();
    // The list goes first: known->second is the pointer to look for, and erasing the dictionary
    // entry would destroy it.
    std::erase(_keyDataList, known->second);
    _keyDataDict.erase(known);
    EndKeyListChange();
}

void SaveDataGroup::RemoveAllKeyData() {
    if (_keyDataList.empty()) return;
    BeginKeyListChange();
    _keyDataList.clear();
    _keyDataDict.clear();
    EndKeyListChange();
}

// Pairs may be nested: in ValidateKeyList each removal opens and closes its own inside an outer
// pair, and the list is written once at the end. _keyListChanges exists only after a first backend
// was set, so the paths that lead here check _backend beforehand.
void SaveDataGroup::BeginKeyListChange() { _keyListChanges->BeginJob(); }
void SaveDataGroup::EndKeyListChange() { _keyListChanges->EndJob(); }

void SaveDataGroup::OnKeyListChanged() {
    // The first time, writing the list adds its own key, which writes the longer list; then the shorter one, made
    // before, takes its place. Every later change writes it whole.
    const std::string keyList = SerializeKeyList();
    // An empty list is not written. After DeleteAll this matters, because SetString would put the
    // list's key straight back into the store.
    if (!keyList.empty()) SetString(KEY_LIST_KEY, keyList);
}

std::string SaveDataGroup::SerializeKeyList() const {
    const auto key = [&](int i) { return _keyDataList[static_cast<std::size_t>(i)]->_key; };
    const auto type = [&](int i) -> std::optional<std::string> {
        const EValueType valueType = _keyDataList[static_cast<std::size_t>(i)]->_valueType;
        if (const ValueTypeData* data = GetValueTypeData(valueType)) return data->_serializedTypeId;
        LogError("SerializeKeyList: Failed to find value type data for value type: " + EnumText(valueType));
        return {};
    };
    return KeyListSerializer().SerializePairs(static_cast<int>(_keyDataList.size()), key, type);
}

void SaveDataGroup::InitKeyData() {
    _keyDataList.clear();
    _keyDataDict.clear();
    // Made before anything is loaded, since adding keys below already uses it. It captures this,
    // which holds because a group cannot be copied.
    _keyListChanges = std::make_shared<JobCounter>([this] { OnKeyListChanged(); });
    // Read straight from the backend: GetString would find the list's key unlisted, add it, and so
    // overwrite the stored list with one that names only itself before it was read.
    const std::string keyList = _backend->GetString(GetFullKey(KEY_LIST_KEY), "");
    if (keyList.empty()) return;
    DeserializeKeyList(keyList);
    ValidateKeyList();
}

void SaveDataGroup::DeserializeKeyList(std::string_view keyList) {
    const auto addKey = [&](int, const std::string& key, const std::optional<std::string>& type) {
        if (const ValueTypeData* data = type ? GetValueTypeData(*type) : nullptr) {
            // Duplicates are settled here: a second "A:INT" changes nothing, while "A:FLOAT" after
            // "A:INT" is logged and replaces it.
            EnsureKeyData(key, data->_valueType);
        } else {
            LogError("DeserializeKeyList: Failed to find value type data for deserialized value type: " +
                     type.value_or(""));
        }
    };
    // Holds the rewrite back until the entries are in. Otherwise the first one added would replace
    // the stored list with a list of one.
    BeginKeyListChange();
    // One by one: a damaged entry must not take those behind it along.
    for (const std::string_view entry : Text::Split(keyList, KEY_LIST_KEY_SEPARATOR)) {
        try {
            KeyListSerializer().DeserializePairs(entry, {}, addKey);
        } catch (const std::runtime_error& problem) {
            LogError(fmt::format("DeserializeKeyList: {}", problem.what()));
        }
    }
    EndKeyListChange();
}

void SaveDataGroup::ValidateKeyList() {
    // A copy, because RemoveKeyData changes _keyDataList. Keys that the store still has are then
    // taken out of the copy, so what remains is listed but has no value.
    std::vector<KeyRef> lost = _keyDataList;
    std::erase_if(lost, [&](const KeyRef& keyData) { return _backend->HasKey(keyData->_fullKey); });
    if (lost.empty()) return;
    BeginKeyListChange();
    for (const KeyRef& keyData : lost) RemoveKeyData(keyData->_key);
    EndKeyListChange();
}

// ---- types

const SaveDataGroup::ValueTypeData* SaveDataGroup::GetValueTypeData(EValueType valueType) {
    const auto data = std::ranges::find(ValueTypes(), valueType, &ValueTypeData::_valueType);
    return data == ValueTypes().end() ? nullptr : &*data;
}

const SaveDataGroup::ValueTypeData* SaveDataGroup::GetValueTypeData(std::string_view serializedValueTypeid) {
    const auto data = std::ranges::find(ValueTypes(), serializedValueTypeid, &ValueTypeData::_serializedTypeId);
    return data == ValueTypes().end() ? nullptr : &*data;
}

void SaveDataGroup::ValidateKey(std::string_view key) {
    if (key.find_first_of(":;") != key.npos) throw std::invalid_argument(fmt::format("Invalid save data key: {}", key));
}

// ---- values as text

std::string SaveDataGroup::Serialize() {
    std::string text;
    for (std::size_t i = 0; i < _keyDataList.size(); ++i) {
        const KeyRef keyData = _keyDataList[i];
        // An entry that fails is logged and skipped, and the rest still goes out. A key that is
        // still UNKNOWN ends up here, since GetValue has no getter for it.
        if (const std::string entry = SerializeEntry(keyData->_key).value_or(""); !entry.empty()) {
            text += entry + '\n';
        } else {
            LogError(fmt::format("Serialize: Failed to serialize entry: {}: {}", i, keyData->_key));
        }
    }
    return text;
}

void SaveDataGroup::Deserialize(std::string_view serialized) {
    // Serialize ends each entry with '\n'. Taking off the last one leaves no empty line at the end
    // to be read as an entry. Keys that the text does not name keep their values.
    if (serialized.ends_with('\n')) serialized.remove_suffix(1);
    if (serialized.empty()) return;
    for (const std::string_view line : Text::Split(serialized, '\n')) {
        if (!DeserializeEntry(line)) LogError(fmt::format("Deserialize: Failed to deserialize entry: {}", line));
    }
}

std::optional<std::string> SaveDataGroup::SerializeEntry(std::string_view key) {
    if (!_backend) return {};
    const auto fail = [&](std::string_view why, std::string_view what) {
        Log::Info(fmt::format("{}SerializeEntry: Failed to {}: {}", LogTag(), why, what));
        return std::nullopt;
    };
    const KeyRef keyData = FindKeyData(key);
    if (!keyData) return fail("find key", key);
    const ValueTypeData* type = GetValueTypeData(keyData->_valueType);
    if (!type) return fail("find value type data for type", EnumText(keyData->_valueType));
    const auto value = GetValue(key, *type);
    if (!value) return fail("get value string for key", key);
    return SerializeEntry(key, *type, *value);
}

std::string SaveDataGroup::SerializeEntry(std::string_view key, const ValueTypeData& valueTypeData,
                                          std::string_view valueStr) {
    return fmt::format("{}{}{}{}{}", key, ENTRY_SEPARATOR, valueTypeData._serializedTypeId, ENTRY_SEPARATOR, valueStr);
}

bool SaveDataGroup::DeserializeEntry(std::string_view serialized) {
    std::string key, value;
    const ValueTypeData* type = nullptr;
    if (DeserializeEntry(serialized, key, type, value)) return SetValue(key, value, *type);
    LogError(fmt::format("DeserializeEntry: Failed to deserialize entry: {}", serialized));
    return false;
}

bool SaveDataGroup::DeserializeEntry(std::string_view serialized, std::string& keyOut,
                                     const ValueTypeData*& valueTypeDataOut, std::string& valueStrOut) {
    const auto fail = [&](std::string_view what) {
        Log::Error(fmt::format("{}DeserializeEntry: Failed to find {}", S_LOG_TAG, what));
        return false;
    };
    // Only the first two separators count. In "A|INT|12" keyEnd is 1 and typeEnd is 5, so the type
    // is the 3 characters from 2 and the value starts at 6. "A|STRING|x|y" gives the value "x|y";
    // a value may also be empty, a key or a type may not.
    const auto keyEnd = serialized.find(ENTRY_SEPARATOR);
    if (keyEnd == serialized.npos || keyEnd == 0) return fail(fmt::format("key string in entry: {}", serialized));
    const auto typeEnd = serialized.find(ENTRY_SEPARATOR, keyEnd + 1);
    if (typeEnd == serialized.npos || typeEnd == keyEnd + 1)
        return fail(fmt::format("value type string in entry: {}", serialized));
    const std::string_view type = serialized.substr(keyEnd + 1, typeEnd - keyEnd - 1);
    valueTypeDataOut = GetValueTypeData(type);
    if (!valueTypeDataOut) return fail(fmt::format("value type: '{}' for entry '{}'", type, serialized));
    // The texts are filled only after the key, the type and its table entry were found, so a
    // failure leaves keyOut and valueStrOut as they were.
    keyOut = serialized.substr(0, keyEnd);
    valueStrOut = serialized.substr(typeEnd + 1);
    return true;
}

std::optional<std::string> SaveDataGroup::GetValue(std::string_view key, const ValueTypeData& valueTypeData) {
    switch (valueTypeData._valueType) {
        case EValueType::INT:
            return NumberText::Of(GetInt(key, 0));
        case EValueType::FLOAT:
            return NumberText::Of(GetFloat(key, 0));
        case EValueType::STRING:
            // Only a text reports a missing key. The other types give the text of their default
            // instead, so a missing INT reads as 0.
            return HasKey(key) ? std::optional(GetString(key, "")) : std::nullopt;
        case EValueType::BOOL:
            return GetBool(key, false) ? "True" : "False";
        case EValueType::LONG:
            return NumberText::Of(GetLong(key, 0));
        case EValueType::DOUBLE:
            return NumberText::Of(GetDouble(key, 0));
        case EValueType::DATE_TIME:
            return GetDateTime(key, DateTime()).ToText();
        default:
            LogError("GetValue: Unexpected value type: " + EnumText(valueTypeData._valueType));
            return {};
    }
}

bool SaveDataGroup::SetValue(std::string_view key, std::string_view valueStr, const ValueTypeData& valueTypeData) {
    // Parsing comes before writing, so a value that does not parse leaves the stored one alone.
    // write is a member pointer to the setter for the type, which also lists the key under that
    // type.
    const auto set = [&](const auto& value, auto write, std::string_view type) {
        if (value) {
            (this->*write)(key, *value);
        } else {
            LogError(fmt::format("SetValue: Failed to parse value as {}: {}", type, valueStr));
        }
        return value.has_value();
    };
    switch (valueTypeData._valueType) {
        case EValueType::INT:
            return set(NumberText::ToInt(valueStr), &SaveDataGroup::SetInt, "int");
        case EValueType::FLOAT:
            return set(NumberText::ToFloat(valueStr), &SaveDataGroup::SetFloat, "float");
        case EValueType::STRING:
            return set(std::optional(valueStr), &SaveDataGroup::SetString, "string");
        case EValueType::BOOL:
            return set(ReadBool(valueStr), &SaveDataGroup::SetBool, "bool");
        case EValueType::LONG:
            return set(NumberText::ToLong(valueStr), &SaveDataGroup::SetLong, "long");
        case EValueType::DOUBLE:
            return set(NumberText::ToDouble(valueStr), &SaveDataGroup::SetDouble, "double");
        case EValueType::DATE_TIME:
            return set(DateTime::Parse(valueStr), &SaveDataGroup::SetDateTime, "DateTime");
        default:
            LogError("SetValue: Unexpected value type: " + EnumText(valueTypeData._valueType));
            return false;
    }
}

// The callback runs before the call returns, here and in the two methods below, so a caller must
// have its own state ready beforehand.
void SaveDataGroup::UploadToServer(std::string_view, const Callback<>& onComplete) { onComplete(); }
void SaveDataGroup::SearchServer(std::string_view, std::string_view, int, int, const Callback<>& onResult) {
    onResult();
}
void SaveDataGroup::DownloadFromServer(std::string_view, const Callback<>& onComplete) { onComplete(); }

}  // namespace TovixEngine::SaveData
