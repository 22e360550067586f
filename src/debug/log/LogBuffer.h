#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// How many 16-bit characters a ring holds: two to the power of the value.
// clang-format off
enum class EBufferSize {
    ZERO = 0, TEST = 5,
    _1K = 10, _2K, _4K, _8K, _16K, _32K, _64K, _128K, _256K, _512K,
    _1M, _2M, _4M, _8M, _16M, _32M, _64M, _128M, _256M, _512M
};
// clang-format on

/// The newest lines of a tool's log, in a ring that is allocated once. The oldest make room.
///
/// An entry is its type, its length in two characters, and its text. An end mark follows the newest.
class LogBuffer {
public:
    using EntryAction = std::function<void(const std::string& text)>;

    static std::size_t GetBufferSizeInChars(EBufferSize bufferSize) {
        return std::size_t{1} << static_cast<int>(bufferSize);
    }

    LogBuffer(EBufferSize bufferSize, bool isShowTimeStamp);

    // The context is not kept. It is there so that a buffer can take the place of the log.
    void Log(std::string_view message, std::string_view /*context*/ = {}) { Store(LOG_TYPE_MESSAGE, message); }
    void LogWarning(std::string_view message, std::string_view /*context*/ = {}) { Store(LOG_TYPE_WARNING, message); }
    void LogError(std::string_view message, std::string_view /*context*/ = {}) { Store(LOG_TYPE_ERROR, message); }
    void Clear();

    /// Oldest first. Entries whose action is empty are passed over.
    void ForEachEntry(const EntryAction& onMessage, const EntryAction& onWarning, const EntryAction& onError) const;
    /// A line for each entry; good until the next call.
    const std::string& ToString();
    void DumpToEngineLog(std::string_view logPrefix, bool isClearLog);

private:
    static constexpr const char* LOG_TAG = "[LogBuffer] ";
    static constexpr char16_t LOG_TYPE_NULL = u'N', LOG_TYPE_MESSAGE = u'M', LOG_TYPE_WARNING = u'W',
                              LOG_TYPE_ERROR = u'E';
    static constexpr const char* TIME_STAMP_BEGIN = "@";
    static constexpr const char* TIME_STAMP_END = ": ";
    static constexpr std::size_t HEADER_LENGTH = 3;

    void Store(char16_t type, std::string_view message);
    void Append(char16_t character) { _buffer[_nextEntryPos++ & _idxModMask] = character; }
    char16_t At(std::size_t position) const { return _buffer[position & _idxModMask]; }
    std::size_t TextLength(std::size_t entry) const { return std::size_t{At(entry + 1)} << 16 | At(entry + 2); }
    std::string TextOf(std::size_t entry) const;

    std::vector<char16_t> _buffer;
    std::size_t _idxModMask;
    bool _isShowTimeStamp;
    /// Positions may lie beyond the end of the ring: the next one is never below the first.
    std::size_t _firstEntryPos = 0, _nextEntryPos = 0;
    std::string _sb;
};
