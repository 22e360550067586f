#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/jobs/JobCounter.h"
#include "persistence/ISaveDataBackend.h"
#include "platform/base/Enum.h"
#include "platform/io/DateTime.h"
#include "platform/object/Event.h"

namespace TovixEngine::SaveData {

/// Saved values that belong together. Beside them the group keeps a list of its keys and their types
/// ("A:INT;SDGKLK:STRING"), so that it can delete what is its own and nothing else. A key that is in the store without
/// being listed joins the list as soon as anyone asks for it.
///
/// Keys must not contain ':' or ';'.
class SaveDataGroup {
public:
    MEMBER_ENUM(EValueType, UNKNOWN = -1, NULL_ = 0, INT = 1, FLOAT = 2, STRING = 3, BOOL = 4, LONG = 5, DOUBLE = 6,
                DATE_TIME = 7)

    struct ValueTypeData {
        explicit ValueTypeData(EValueType valueType);
        ValueTypeData(EValueType valueType, std::string serializedTypeId);

        EValueType _valueType;
        std::string _serializedTypeId;
    };

    static constexpr std::string_view S_LOG_TAG = "[SaveDataGroup] ";
    /// The list's own key.
    static constexpr std::string_view KEY_LIST_KEY = "SDGKLK";
    static constexpr char KEY_LIST_KEY_SEPARATOR = ';';
    static constexpr char KEY_LIST_TYPE_SEPARATOR = ':';

    /// Without a backend.
    SaveDataGroup() = default;
    /// On the facade's default backend. Prefixed keys begin with the group's name there.
    SaveDataGroup(std::string groupId, bool isPrefixKeys);
    SaveDataGroup(const SaveDataGroup&) = delete;
    SaveDataGroup& operator=(const SaveDataGroup&) = delete;

    const std::string& _pGroupId() const { return _groupId; }

    /// Starts afresh with the keys listed there. Without a backend reading gives defaults, and writing is an error.
    void SetBackend(std::shared_ptr<ISaveDataBackend> backend) { SetBackendInternal(std::move(backend)); }
    void SetDefaultBackend();

    bool HasKey(std::string_view key);

    bool GetBool(std::string_view key, bool defaultValue);
    int GetInt(std::string_view key, int defaultValue);
    long long GetLong(std::string_view key, long long defaultValue);
    float GetFloat(std::string_view key, float defaultValue);
    double GetDouble(std::string_view key, double defaultValue);
    std::string GetString(std::string_view key, std::string_view defaultValue);
    DateTime GetDateTime(std::string_view key, DateTime defaultValue);

    // Writing another type than before is an error line, and goes ahead.

    void SetBool(std::string_view key, bool value);
    void SetInt(std::string_view key, int value);
    void SetLong(std::string_view key, long long value);
    void SetFloat(std::string_view key, float value);
    void SetDouble(std::string_view key, double value);
    void SetString(std::string_view key, std::string_view value);
    void SetDateTime(std::string_view key, DateTime value);

    void DeleteKey(std::string_view key);
    /// Also the list. Keys that the group never knew stay.
    void DeleteAll();
    /// Asks the backend to make everything last.
    bool Save();

    /// Raised before saving: the last moment to set values.
    Event<> _OnPreSave;

    // All values as text, one a line ("A|INT|12"), for looking at them and carrying them elsewhere.

    std::string Serialize();
    /// A line that cannot be read is an error line and costs that value alone.
    void Deserialize(std::string_view serialized);
    std::optional<std::string> SerializeEntry(std::string_view key);
    static std::string SerializeEntry(std::string_view key, const ValueTypeData& valueTypeData,
                                      std::string_view valueStr);
    bool DeserializeEntry(std::string_view serialized);
    static bool DeserializeEntry(std::string_view serialized, std::string& keyOut,
                                 const ValueTypeData*& valueTypeDataOut, std::string& valueStrOut);
    std::optional<std::string> GetValue(std::string_view key, const ValueTypeData& valueTypeData);
    bool SetValue(std::string_view key, std::string_view valueStr, const ValueTypeData& valueTypeData);

    // There is no server for saved data: these only answer that they have ended.

    void UploadToServer(std::string_view tag, const Callback<>& onComplete);
    void SearchServer(std::string_view deviceID, std::string_view tag, int resultsPerPage, int pageIdx,
                      const Callback<>& onResult);
    void DownloadFromServer(std::string_view saveDataId, const Callback<>& onComplete);

    /// None for NULL, and for what is no type.
    static const ValueTypeData* GetValueTypeData(EValueType valueType);
    static const ValueTypeData* GetValueTypeData(std::string_view serializedValueTypeid);
    /// Throws std::invalid_argument for a key that would spoil the list.
    static void ValidateKey(std::string_view key);

private:
    struct KeyData {
        std::string _key;
        /// In the store.
        std::string _fullKey;
        EValueType _valueType;
    };
    using KeyRef = std::shared_ptr<KeyData>;

    std::string GetFullKey(std::string_view key) const;
    KeyRef FindKeyData(std::string_view key);
    KeyRef EnsureKeyData(std::string_view key, EValueType valueType);
    KeyRef NewKeyData(std::string_view key, EValueType valueType) const;
    KeyRef CreateKeyData(std::string_view key, EValueType valueType);
    void AddKeyData(KeyRef keyData);
    void RemoveKeyData(std::string_view key);
    void RemoveAllKeyData();

    void SetBackendInternal(std::shared_ptr<ISaveDataBackend> newBackend);
    void OnBackendChanged();
    void InitKeyData();
    void BeginKeyListChange();
    void EndKeyListChange();
    void OnKeyListChanged();
    std::string SerializeKeyList() const;
    void DeserializeKeyList(std::string_view keyList);
    void ValidateKeyList();

    template <class Value, class Read>
    Value Get(std::string_view key, Value defaultValue, Read read);
    template <class Write>
    void Set(std::string_view operation, std::string_view key, EValueType valueType, Write write);

    void LogError(std::string_view text) const;
    std::string LogTag() const { return "[SaveDataGroup(" + _groupId + ")] "; }

    std::string _groupId;
    bool _isPrefixKeys = false;
    std::shared_ptr<ISaveDataBackend> _backend;
    std::vector<KeyRef> _keyDataList;
    std::map<std::string, KeyRef, std::less<>> _keyDataDict;
    /// Many changes at once cost one rewrite of the list.
    std::shared_ptr<JobCounter> _keyListChanges;
};

}  // namespace TovixEngine::SaveData
