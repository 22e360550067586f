#include "debug/log/LogData.h"

#include "platform/io/Text.h"

namespace {
std::string_view FirstCharacters(std::string_view text, int count) {
    std::size_t end = 0;
    for (; count > 0 && end < text.size(); --count) Text::Next(text, end);
    return text.substr(0, end);
}
}  // namespace

LogData::LogData(int poolSize, int partMessageLength)
    : _lines(poolSize, [] { return std::make_shared<Line>(); }, {}), _partMessageLength(partMessageLength) {}

void LogData::OnLog(std::string_view message, std::string_view stackTrace, Log::Level logType) {
    if (_isLoggingPaused || (_lineFilter && !_lineFilter(message, stackTrace, logType))) return;
    AddLine(message, stackTrace, logType);
}

void LogData::AddLine(std::string_view message, std::string_view stackTrace, Log::Level logType) {
    const LinePtr line = GetLine();
    if (!line) return;
    line->_fullMessage = message;
    line->_stackTrace = stackTrace;
    line->_logType = logType;
    line->_partMessage = FirstCharacters(message, _partMessageLength);
    _pOnLineAdded.Raise(*line);
}

LogData::LinePtr LogData::GetLine() {
    if (LinePtr unused = _lines.Allocate()) return unused;
    _lines.FreeOldest(1);
    LinePtr oldest = _lines.Allocate();
    if (oldest) _pOnLineRemoved.Raise(*oldest);
    return oldest;
}

void LogData::Reset() {
    for (const auto& node : _lines.ActiveList()) _pOnLineRemoved.Raise(*node.object);
    _lines.FreeAll();
}

const LogData::ILine* LogData::_pLastLine() const {
    return _lines.ActiveList().empty() ? nullptr : _lines.ActiveList().back().object.get();
}

std::vector<const LogData::ILine*> LogData::GetEnumerator() const {
    std::vector<const ILine*> lines;
    for (const auto& node : _lines.ActiveList()) lines.push_back(node.object.get());
    return lines;
}
