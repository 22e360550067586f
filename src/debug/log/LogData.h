#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/pools/ObjectPool.h"
#include "platform/base/Log.h"
#include "platform/object/Event.h"

/// The newest lines of the log, for a viewer. All lines are made in advance; when none is free, the oldest is used
/// again. Its owner hands it the messages.
class LogData {
public:
    class ILine {
    public:
        virtual ~ILine() = default;
        virtual const std::string& _pFullMessage() const = 0;
        virtual const std::string& _pStackTrace() const = 0;
        virtual Log::Level _pLogType() const = 0;
        /// The beginning of the message.
        virtual const std::string& _pPartMessage() const = 0;
    };
    /// Whether to keep the line.
    using DLineFilter = std::function<bool(std::string_view message, std::string_view stackTrace, Log::Level logType)>;

    LogData(int poolSize, int partMessageLength);

    Event<const ILine&> _pOnLineAdded;
    /// The line still holds its old message.
    Event<const ILine&> _pOnLineRemoved;

    bool _pIsLoggingPaused() const { return _isLoggingPaused; }
    void _pIsLoggingPaused(bool isPaused) { _isLoggingPaused = isPaused; }
    void _pLineFilter(DLineFilter filter) { _lineFilter = std::move(filter); }

    void OnLog(std::string_view message, std::string_view stackTrace, Log::Level logType);
    /// Also while paused, and whatever the filter says.
    void AddLine(std::string_view message, std::string_view stackTrace, Log::Level logType);
    void Reset();

    /// Null while there is none.
    const ILine* _pLastLine() const;
    /// The lines, oldest first. A line that is kept may come to hold a later message.
    std::vector<const ILine*> GetEnumerator() const;

private:
    struct Line;
    using LinePtr = std::shared_ptr<Line>;
    struct Line final : ILine, TovixEngine::IObjectPoolFFItem<LinePtr> {
        const std::string& _pFullMessage() const override { return _fullMessage; }
        const std::string& _pStackTrace() const override { return _stackTrace; }
        Log::Level _pLogType() const override { return _logType; }
        const std::string& _pPartMessage() const override { return _partMessage; }
        std::optional<TovixEngine::ObjectPoolPlace<LinePtr>>& _pObjectPoolListNode() override { return _listNode; }

        std::string _fullMessage, _stackTrace;
        Log::Level _logType = Log::Level::INFO;
        std::string _partMessage;
        std::optional<TovixEngine::ObjectPoolPlace<LinePtr>> _listNode;
    };

    LinePtr GetLine();

    TovixEngine::ObjectPoolFF<LinePtr> _lines;
    int _partMessageLength;
    bool _isLoggingPaused = false;
    DLineFilter _lineFilter;
};
