#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "platform/object/DataAsset.h"

/// Writes and reads flat texts such as "A:INT;B:STRING": pairs of keys and values, or records made of them. Nothing is
/// escaped, so the separators must not occur in keys or values. An absent value is written as the null value, and read
/// back from it; without a null value such a pair is left out.
class SimpleDataSerializer {
public:
    using OptionalText = std::optional<std::string>;
    using GetText = std::function<OptionalText(int index)>;
    using GetRecordText = std::function<OptionalText(int record, int index)>;
    using GetCount = std::function<int(int record)>;
    using SetCount = std::function<void(int count)>;
    using SetRecordCount = std::function<void(int record, int count)>;
    using SetKeyValue = std::function<void(std::string key, OptionalText value)>;
    using SetPair = std::function<void(int index, std::string key, OptionalText value)>;
    using SetRecordPair = std::function<void(int record, int index, std::string key, OptionalText value)>;

    static constexpr char DEFAULT_RECORD_SEPARATOR = '#';
    static constexpr char DEFAULT_PAIR_SEPARATOR = ';';
    static constexpr char DEFAULT_KEY_VALUE_SEPARATOR = '=';
    static constexpr char INVALID_SEPARATOR = '\0';

    SimpleDataSerializer() = default;
    explicit SimpleDataSerializer(OptionalText nullValue) : _nullValue(std::move(nullValue)) {}
    /// For pairs only.
    SimpleDataSerializer(char pairSeparator, char keyValueSeparator, OptionalText nullValue)
        : SimpleDataSerializer(INVALID_SEPARATOR, pairSeparator, keyValueSeparator, std::move(nullValue)) {}
    SimpleDataSerializer(char recordSeparator, char pairSeparator, char keyValueSeparator, OptionalText nullValue)
        : _recordSeparator(recordSeparator),
          _pairSeparator(pairSeparator),
          _keyValueSeparator(keyValueSeparator),
          _nullValue(std::move(nullValue)) {}

    // Reading throws std::runtime_error where a pair has no separator between key and value; an empty text is such a
    // pair.

    std::string SerializePairs(int pairCount, const GetText& getKey, const GetText& getValue);
    std::string SerializeRecords(int recordCount, const GetCount& getPairCount, const GetRecordText& getKey,
                                 const GetRecordText& getValue);
    void DeserializePairs(std::string_view data, const SetCount& setPairCount, const SetPair& setPair) const;
    void DeserializeRecords(std::string_view data, const SetCount& setRecordCount, const SetRecordCount& setPairCount,
                            const SetRecordPair& setPair) const;

    static void SerializeKeyValue(std::string_view key, const OptionalText& value, char keyValueSeparator,
                                  const OptionalText& nullValue, std::string& sb);
    /// Adds to the text. A pair whose key is absent is left out.
    static void SerializePairs(int pairCount, const GetText& getKey, const GetText& getValue, char pairSeparator,
                               char keyValueSeparator, const OptionalText& nullValue, std::string& sb);
    /// Replaces the text.
    static void SerializeRecords(int recordCount, const GetCount& getPairCount, const GetRecordText& getKey,
                                 const GetRecordText& getValue, char recordSeparator, char pairSeparator,
                                 char keyValueSeparator, const OptionalText& nullValue, std::string& sb);
    static void DeserializeKeyValue(std::string_view data, const SetKeyValue& setPair, char keyValueSeparator,
                                    const OptionalText& nullValue);
    static void DeserializePairs(std::string_view data, const SetCount& setPairCount, const SetPair& setPair,
                                 char pairSeparator, char keyValueSeparator, const OptionalText& nullValue);
    static void DeserializeRecords(std::string_view data, const SetCount& setRecordCount,
                                   const SetRecordCount& setPairCount, const SetRecordPair& setPair,
                                   char recordSeparator, char pairSeparator, char keyValueSeparator,
                                   const OptionalText& nullValue);

private:
    char _recordSeparator = DEFAULT_RECORD_SEPARATOR;
    char _pairSeparator = DEFAULT_PAIR_SEPARATOR;
    char _keyValueSeparator = DEFAULT_KEY_VALUE_SEPARATOR;
    OptionalText _nullValue;
    /// Kept between calls, with its memory.
    std::string _sb;
};

namespace TovixEngine {

/// The base for data assets that hold one value.
template <class T>
class SerializableWrapper : public DataAsset {
public:
    const T& _pData() const { return _data; }

protected:
    SerializableWrapper() = default;

    T _data{};

    FIELDS(DataAsset, _data)
};

}  // namespace TovixEngine
