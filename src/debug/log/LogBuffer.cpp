#include "debug/log/LogBuffer.h"

#include <fmt/format.h>

#include "platform/base/Log.h"
#include "platform/frame/Clock.h"
#include "platform/io/NumberText.h"
#include "platform/io/Text.h"

LogBuffer::LogBuffer(EBufferSize bufferSize, bool isShowTimeStamp)
    : _buffer(GetBufferSizeInChars(bufferSize)), _idxModMask(_buffer.size() - 1), _isShowTimeStamp(isShowTimeStamp) {
    Clear();
}

void LogBuffer::Clear() {
    _firstEntryPos = _nextEntryPos = 0;
    _buffer[0] = LOG_TYPE_NULL;
}

void LogBuffer::Store(char16_t type, std::string_view message) {
    std::string stamp;
    if (_isShowTimeStamp)
        stamp = fmt::format("{}{}{}", TIME_STAMP_BEGIN, NumberText::Of(static_cast<float>(Clock::RealTime())),
                            TIME_STAMP_END);
    const std::u16string text = Text::ToUtf16(stamp.append(message));
    const std::size_t needed = HEADER_LENGTH + text.size() + 1;
    if (needed > _buffer.size()) {
        ::Log::Error(fmt::format("{}message too long", LOG_TAG));
        return;
    }
    while (_nextEntryPos + needed - _firstEntryPos > _buffer.size())
        _firstEntryPos += HEADER_LENGTH + TextLength(_firstEntryPos);

    Append(type);
    Append(static_cast<char16_t>(text.size() >> 16));
    Append(static_cast<char16_t>(text.size()));
    for (const char16_t character : text) Append(character);

    _firstEntryPos &= _idxModMask;
    _nextEntryPos &= _idxModMask;
    _buffer[_nextEntryPos] = LOG_TYPE_NULL;
    if (_nextEntryPos < _firstEntryPos) _nextEntryPos += _buffer.size();
}

std::string LogBuffer::TextOf(std::size_t entry) const {
    std::u16string text(TextLength(entry), u'\0');
    for (std::size_t i = 0; i < text.size(); ++i) text[i] = At(entry + HEADER_LENGTH + i);
    return Text::FromUtf16(text);
}

void LogBuffer::ForEachEntry(const EntryAction& onMessage, const EntryAction& onWarning,
                             const EntryAction& onError) const {
    for (std::size_t entry = _firstEntryPos;; entry += HEADER_LENGTH + TextLength(entry)) {
        const char16_t type = At(entry);
        if (type != LOG_TYPE_MESSAGE && type != LOG_TYPE_WARNING && type != LOG_TYPE_ERROR) return;
        const EntryAction& action = type == LOG_TYPE_MESSAGE   ? onMessage
                                    : type == LOG_TYPE_WARNING ? onWarning
                                                               : onError;
        if (action) action(TextOf(entry));
    }
}

const std::string& LogBuffer::ToString() {
    _sb.clear();
    const auto lineWith = [this](const char* prefix) {
        return [this, prefix](const std::string& text) { _sb.append(prefix).append(text).push_back('\n'); };
    };
    ForEachEntry(lineWith(""), lineWith("WARN: "), lineWith("ERROR: "));
    return _sb;
}

void LogBuffer::DumpToEngineLog(std::string_view logPrefix, bool isClearLog) {
    const auto prefixed = [logPrefix](const std::string& text) { return fmt::format("{}{}", logPrefix, text); };
    // From a copy: this buffer may itself be listening to the log.
    LogBuffer(*this).ForEachEntry([&](const std::string& text) { ::Log::Info(prefixed(text)); },
                                  [&](const std::string& text) { ::Log::Warning(prefixed(text)); },
                                  [&](const std::string& text) { ::Log::Error(prefixed(text)); });
    if (isClearLog) Clear();
}
