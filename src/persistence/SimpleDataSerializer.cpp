/*
 * Turns counts and getter callbacks into flat text, and such text into calls of setter callbacks.
 * The member functions add the separators and the null value kept in the object and pass the work
 * to the static functions of the same name. Those nest: records are made of pairs, pairs of single
 * keys and values, and reading splits the text in the same order, outermost separator first. Both
 * writing members build their text in _sb, so a callback must not write through the object that is
 * calling it.
 */
#include "persistence/SimpleDataSerializer.h"

#include <fmt/format.h>

#include <stdexcept>
#include <utility>

#include "platform/io/Text.h"

std::string SimpleDataSerializer::SerializePairs(int pairCount, const GetText& getKey, const GetText& getValue) {
    // The static function adds to what is there, so the last result has to go first.
    // SerializeRecords needs no such line, because its static function clears the text itself.
    _sb.clear();
    SerializePairs(pairCount, getKey, getValue, _pairSeparator, _keyValueSeparator, _nullValue, _sb);
    return _sb;
}

std::string SimpleDataSerializer::SerializeRecords(int recordCount, const GetCount& getPairCount,
                                                   const GetRecordText& getKey, const GetRecordText& getValue) {
    SerializeRecords(recordCount, getPairCount, getKey, getValue, _recordSeparator, _pairSeparator, _keyValueSeparator,
                     _nullValue, _sb);
    return _sb;
}

void SimpleDataSerializer::DeserializePairs(std::string_view data, const SetCount& setPairCount,
                                            const SetPair& setPair) const {
    DeserializePairs(data, setPairCount, setPair, _pairSeparator, _keyValueSeparator, _nullValue);
}

void SimpleDataSerializer::DeserializeRecords(std::string_view data, const SetCount& setRecordCount,
                                              const SetRecordCount& setPairCount, const SetRecordPair& setPair) const {
    DeserializeRecords(data, setRecordCount, setPairCount, setPair, _recordSeparator, _pairSeparator,
                       _keyValueSeparator, _nullValue);
}

void SimpleDataSerializer::SerializeKeyValue(std::string_view key, const OptionalText& value, char keyValueSeparator,
                                             const OptionalText& nullValue, std::string& sb) {
    sb += key;
    sb += keyValueSeparator;
    if (value || nullValue) sb += value ? *value : *nullValue;
}

void SimpleDataSerializer::SerializePairs(int pairCount, const GetText& getKey, const GetText& getValue,
                                          char pairSeparator, char keyValueSeparator, const OptionalText& nullValue,
                                          std::string& sb) {
    if (!getKey || !getValue) return;
    bool isFirst = true;
    for (int i = 0; i < pairCount; ++i) {
        const OptionalText key = getKey(i);
        if (!key) continue;
        const OptionalText value = getValue(i);
        if (!value && !nullValue) continue;
        // The separator depends on what has been written, not on the index: with the keys absent,
        // B and C the text is "B=1;C=2". The flag is local, so each record starts without a
        // separator although the text already holds earlier records.
        if (!std::exchange(isFirst, false)) sb += pairSeparator;
        SerializeKeyValue(*key, value, keyValueSeparator, nullValue, sb);
    }
}

void SimpleDataSerializer::SerializeRecords(int recordCount, const GetCount& getPairCount, const GetRecordText& getKey,
                                            const GetRecordText& getValue, char recordSeparator, char pairSeparator,
                                            char keyValueSeparator, const OptionalText& nullValue, std::string& sb) {
    sb.clear();
    if (!getPairCount || !getKey || !getValue) return;
    for (int record = 0; record < recordCount; ++record) {
        // Goes by the index, unlike the pairs: a record of which nothing is written still keeps
        // its place, and the later ones their numbers.
        if (record > 0) sb += recordSeparator;
        SerializePairs(
            getPairCount(record), [&](int index) { return getKey(record, index); },
            [&](int index) { return getValue(record, index); }, pairSeparator, keyValueSeparator, nullValue, sb);
    }
}

void SimpleDataSerializer::DeserializeKeyValue(std::string_view data, const SetKeyValue& setPair,
                                               char keyValueSeparator, const OptionalText& nullValue) {
    const auto parts = Text::Split(data, keyValueSeparator);
    if (parts.size() < 2)
        throw std::runtime_error(fmt::format("No '{}' between key and value in \"{}\"", keyValueSeparator, data));
    // An absent nullValue equals no text, so without one each value comes back as present. With
    // "-" as the null value, "A=-" gives an absent value, even if a real "-" was written.
    setPair(std::string(parts[0]), parts[1] == nullValue ? OptionalText() : OptionalText(parts[1]));
}

void SimpleDataSerializer::DeserializePairs(std::string_view data, const SetCount& setPairCount, const SetPair& setPair,
                                            char pairSeparator, char keyValueSeparator, const OptionalText& nullValue) {
    const auto parts = Text::Split(data, pairSeparator);
    // Comes before the first pair, which lets a caller make room. The pieces are counted before
    // they are checked, so a broken pair throws after the count and the pairs before it have been
    // handed over.
    if (setPairCount) setPairCount(static_cast<int>(parts.size()));
    for (std::size_t i = 0; i < parts.size(); ++i) {
        const auto set = [&](std::string key, OptionalText value) {
            setPair(static_cast<int>(i), std::move(key), std::move(value));
        };
        DeserializeKeyValue(parts[i], set, keyValueSeparator, nullValue);
    }
}

void SimpleDataSerializer::DeserializeRecords(std::string_view data, const SetCount& setRecordCount,
                                              const SetRecordCount& setPairCount, const SetRecordPair& setPair,
                                              char recordSeparator, char pairSeparator, char keyValueSeparator,
                                              const OptionalText& nullValue) {
    const auto records = Text::Split(data, recordSeparator);
    if (setRecordCount) setRecordCount(static_cast<int>(records.size()));
    for (std::size_t i = 0; i < records.size(); ++i) {
        const int record = static_cast<int>(i);
        const auto setCount = [&](int count) {
            if (setPairCount) setPairCount(record, count);
        };
        const auto set = [&](int index, std::string key, OptionalText value) {
            setPair(record, index, std::move(key), std::move(value));
        };
        // For "A=1;B=2#C=3" the calls are: two records; two pairs in record 0, then its pairs 0
        // and 1; one pair in record 1, then its pair 0.
        DeserializePairs(records[i], setCount, set, pairSeparator, keyValueSeparator, nullValue);
    }
}
