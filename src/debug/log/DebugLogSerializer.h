#pragma once

#include <string>
#include <string_view>

#include "platform/base/Log.h"
#include "platform/base/PerRun.h"
#include "platform/io/FileWriter.h"
#include "platform/object/Component.h"

/// Copies the log into EngineLog.txt beside the saved game. Each new one begins the file anew.
class DebugLogSerializer final : public Component {
public:
    /// Empty until one was made.
    static inline PerRun<std::string> _sLogFilePath;

    /// Two lines, of which the second is the caller: all that the log knows of the stack.
    static std::string StackTraceOf(const Log::Line& line);

    void OnLog(std::string_view message, std::string_view stacktrace, Log::Level type);
    /// Closes the file with a last line that says why. Only the first call counts.
    void FinaliseLog(std::string_view endOfFile);

    void OnCreate() override;
    void OnLateUpdate() override;
    void OnAppFocus(bool hasFocus) override;
    void OnAppPause(bool isPaused) override;
    void OnAppQuit() override;
    void OnDestroy() override;

private:
    static constexpr const char* LOG_TAG = "[DebugLogSerializer] ";
    static constexpr const char* NEW_LINE = "\r\n";

    void WriteToLogFile(std::string_view newMessage, std::string_view stackTrace = {});
    void SetAway(bool isAway);

    FileWriter _logFileStream;
    int _listener = 0;
    bool _isAway = false;

    FIELDS(Component)
};
