/*
 * Turns each call into a line and sends it down one path: print it, tell the listeners, then store
 * it in the innermost capture. Listeners and the flag that guards them belong to the run and start
 * afresh with it, while the print level and the current capture are plain globals that outlast a
 * run. Captures form a stack through their outer pointers, so they must end in the reverse order
 * of their making.
 */
#include "platform/base/Log.h"

#include <algorithm>
#include <cstdio>
#include <memory>

#include "platform/base/PerRun.h"

namespace {
struct Entry {
    int number;
    std::shared_ptr<Log::Listener> listener;
};
struct Listeners {
    std::vector<Entry> entries;
    int last = 0;
    bool isTelling = false;
};
PerRun<Listeners> listeners;
Log::Level printFrom = Log::Level::INFO;
LogCapture* capture = nullptr;

const char* Name(Log::Level level) {
    switch (level) {
        case Log::Level::INFO:
            return "info";
        case Log::Level::WARNING:
            return "warning";
        case Log::Level::ERROR:
            return "error";
        case Log::Level::EXCEPTION:
            return "exception";
    }
    return "";
}
}  // namespace

void Log::Info(std::string_view text, std::string_view about, std::source_location where) {
    Write({Level::INFO, std::string(text), std::string(about), where});
}
void Log::Warning(std::string_view text, std::string_view about, std::source_location where) {
    Write({Level::WARNING, std::string(text), std::string(about), where});
}
void Log::Error(std::string_view text, std::string_view about, std::source_location where) {
    Write({Level::ERROR, std::string(text), std::string(about), where});
}
void Log::Exception(std::string_view text, std::string_view about, std::source_location where) {
    Write({Level::EXCEPTION, std::string(text), std::string(about), where});
}

int Log::AddListener(Listener listener) {
    listeners->entries.push_back({++listeners->last, std::make_shared<Listener>(std::move(listener))});
    return listeners->last;
}

void Log::RemoveListener(int number) {
    std::erase_if(listeners->entries, [&](const Entry& entry) { return entry.number == number; });
}

void Log::PrintFrom(Level level) { printFrom = level; }

void Log::Write(Line line) {
    // An open capture stops the printing at every level, but listeners are still told.
    if (!capture && line.level >= printFrom) {
        std::fprintf(stderr, "%s: %s%s%s%s\n", Name(line.level), line.text.c_str(), line.about.empty() ? "" : " (",
                     line.about.c_str(), line.about.empty() ? "" : ")");
    }
    // A listener that writes a line itself would call itself without end.
    if (!listeners->isTelling) {
        // A line written from inside a listener skips this block, yet it is still printed or
        // captured.
        listeners->isTelling = true;
        // Goes through a copy, because a listener may add or remove listeners while it runs, which
        // would break a loop over the list itself. The shared pointer keeps a removed listener
        // alive, and it still gets this line.
        for (const Entry& entry : std::vector<Entry>(listeners->entries)) {
            try {
                (*entry.listener)(line);
            } catch (const std::exception& problem) {
                std::fprintf(stderr, "error: a log listener failed: %s\n", problem.what());
            }
        }
        listeners->isTelling = false;
    }
    // Comes last because the move empties the line. What a listener wrote meanwhile therefore
    // stands before the line that caused it.
    if (capture) capture->_lines.push_back(std::move(line));
}

LogCapture::LogCapture() : _outer(capture) { capture = this; }
LogCapture::~LogCapture() { capture = _outer; }

int LogCapture::Count(Log::Level level, std::string_view text) const {
    return static_cast<int>(std::ranges::count_if(_lines, [&](const Log::Line& line) {
        return line.level == level && line.text.find(text) != std::string::npos;
    }));
}

std::string LogCapture::Problems() const {
    std::string all;
    for (const Log::Line& line : _lines) {
        if (line.level == Log::Level::INFO) continue;
        all += line.text + (line.about.empty() ? "" : " (" + line.about + ")") + "\n";
    }
    return all;
}
