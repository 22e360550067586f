#include "debug/log/DebugLogSerializer.h"

#include <fmt/format.h>

#include <utility>

#include "platform/io/Text.h"
#include "platform/object/Registration.h"

REGISTER(DebugLogSerializer)

std::string DebugLogSerializer::StackTraceOf(const Log::Line& line) {
    return fmt::format("Log\n{} (at {}:{})", line.where.function_name(), line.where.file_name(), line.where.line());
}

void DebugLogSerializer::OnCreate() {
    Component::OnCreate();
    _sLogFilePath = (Files::PersistentFolder() / "EngineLog.txt").string();
    Log::Info(fmt::format("{}Log file path: {}", LOG_TAG, *_sLogFilePath));
    _listener = Log::AddListener([self = Ref(this)](const Log::Line& line) {
        const std::string message = line.about.empty() ? line.text : fmt::format("{} ({})", line.text, line.about);
        if (self) self->OnLog(message, StackTraceOf(line), line.level);
    });
    if (!_logFileStream.Create(*_sLogFilePath))
        Log::Error(fmt::format("{}Cannot create the file", LOG_TAG), *_sLogFilePath);
}

void DebugLogSerializer::OnLateUpdate() {
    Component::OnLateUpdate();
    _logFileStream.Flush();
}

void DebugLogSerializer::OnAppFocus(bool hasFocus) {
    Component::OnAppFocus(hasFocus);
    SetAway(!hasFocus);
}

void DebugLogSerializer::OnAppPause(bool isPaused) {
    Component::OnAppPause(isPaused);
    SetAway(isPaused);
}

void DebugLogSerializer::SetAway(bool isAway) {
    // A window that is minimised loses its focus and pauses: that is one record.
    if (std::exchange(_isAway, isAway) || !isAway) return;
    WriteToLogFile("Application was paused!");
    _logFileStream.Flush();
}

void DebugLogSerializer::OnAppQuit() {
    Component::OnAppQuit();
    FinaliseLog("OnApplicationQuit");
}

void DebugLogSerializer::OnDestroy() {
    Component::OnDestroy();
    FinaliseLog("OnDestroy");
    Log::RemoveListener(_listener);
}

void DebugLogSerializer::OnLog(std::string_view message, std::string_view stacktrace, Log::Level type) {
    WriteToLogFile(message, stacktrace);
    if (type != Log::Level::EXCEPTION) return;
    WriteToLogFile("Exception detected! Flushing log file!");
    _logFileStream.Flush();
}

void DebugLogSerializer::WriteToLogFile(std::string_view newMessage, std::string_view stackTrace) {
    _logFileStream.Append(fmt::format("{}{}", newMessage, NEW_LINE));
    const auto frames = Text::Split(stackTrace, '\n');
    if (frames.size() > 1 && !frames[1].empty()) _logFileStream.Append(fmt::format("{}{}", frames[1], NEW_LINE));
    _logFileStream.Append(NEW_LINE);
}

void DebugLogSerializer::FinaliseLog(std::string_view endOfFile) {
    WriteToLogFile(fmt::format("External Message Handler destroyed [{}]", endOfFile));
    _logFileStream.Close();
}
