#pragma once

#include <functional>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

/// What happened, for developers. Lines go to the standard error stream and to listeners.
/// Main thread only.
class Log {
public:
    enum class Level { INFO, WARNING, ERROR, EXCEPTION };

    struct Line {
        Level level;
        std::string text;
        /// The object or file that the line is about, where one was given.
        std::string about;
        std::source_location where;
    };
    using Listener = std::function<void(const Line&)>;

    static void Info(std::string_view text, std::string_view about = {},
                     std::source_location where = std::source_location::current());
    static void Warning(std::string_view text, std::string_view about = {},
                        std::source_location where = std::source_location::current());
    static void Error(std::string_view text, std::string_view about = {},
                      std::source_location where = std::source_location::current());
    /// An exception that nobody caught.
    static void Exception(std::string_view text, std::string_view about = {},
                          std::source_location where = std::source_location::current());

    /// Answers a number to remove the listener by. Listeners end with the run.
    static int AddListener(Listener listener);
    static void RemoveListener(int number);

    /// Lines below this level are not printed. Listeners get all of them.
    static void PrintFrom(Level level);

private:
    static void Write(Line line);
};

/// Keeps the lines written during its life, and keeps them off the screen. For tests and tools.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    const std::vector<Log::Line>& Lines() const { return _lines; }
    /// Lines of this level that contain the text.
    int Count(Log::Level level, std::string_view text = {}) const;
    /// Warnings, errors and exceptions, one a line; empty when all went well.
    std::string Problems() const;
    void Clear() { _lines.clear(); }

private:
    friend class Log;
    std::vector<Log::Line> _lines;
    LogCapture* _outer;
};
