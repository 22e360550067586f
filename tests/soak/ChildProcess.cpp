/*
 * Forks this process, runs the given function in the child and collects what the child writes into
 * a pipe, one JSON value to a line. Run reads until the pipe closes and only then waits for the
 * child; it sorts the lines into faults and messages and may add a fault for the way the child
 * ended. Tell and TellFault write to a stream that is opened in the child, so they work only
 * within the function given to Run.
 */
#include "tests/soak/ChildProcess.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstring>
#include <stdexcept>

#include "platform/io/Text.h"

namespace {
/// Of the processor's time, so that a busy machine does not look like an endless loop.
constexpr rlim_t LONGEST_LIFE_SECONDS = 120;

std::FILE* toParent = nullptr;

[[noreturn]] void LiveAsChild(int pipeEnd, const std::function<void()>& function) {
    const rlimit limit{LONGEST_LIFE_SECONDS, 2 * LONGEST_LIFE_SECONDS};
    setrlimit(RLIMIT_CPU, &limit);
    toParent = fdopen(pipeEnd, "w");
    try {
        function();
    } catch (const std::exception& error) {
        ChildProcess::TellFault(std::string("nobody caught: ") + error.what());
    }
    // Leaves without the exit handlers and static destructors that were copied from the parent.
    _exit(0);
}

std::string ReadToEnd(int pipeEnd) {
    std::string text;
    char block[1 << 14];
    for (ssize_t count; (count = read(pipeEnd, block, sizeof block)) > 0;)
        text.append(block, static_cast<std::size_t>(count));
    close(pipeEnd);
    return text;
}
}  // namespace

ChildProcess::Ending ChildProcess::Run(const std::function<void()>& function) {
    int ends[2];
    // Text still in a buffer would be copied by the fork and could be written twice.
    std::fflush(nullptr);
    const pid_t child = pipe(ends) == 0 ? fork() : -1;
    if (child < 0) throw std::runtime_error("no process can be started");
    if (child == 0) LiveAsChild(ends[1], function);
    // While the parent held this end open, ReadToEnd would never see the end of the pipe.
    close(ends[1]);

    Ending ending;
    // Must come before waitpid: a child that has filled the pipe cannot end until somebody reads
    // from it.
    const std::string told = ReadToEnd(ends[0]);
    for (const std::string_view line : Text::Split(told, '\n')) {
        if (line.empty()) continue;
        if (const Json message = Json::Parse(line); message["fault"]) {
            ending.faults.push_back(message["fault"].AsText());
        } else {
            ending.messages.push_back(message);
        }
    }
    int status = 0;
    waitpid(child, &status, 0);
    ending.signal = WIFSIGNALED(status) ? WTERMSIG(status) : 0;
    if (status != 0 && ending.signal != SIGKILL)
        ending.faults.push_back(ending.signal ? strsignal(ending.signal) : "it ended with a failure");
    return ending;
}

void ChildProcess::Tell(const Json& message) {
    std::fputs((message.ToJson() + '\n').c_str(), toParent);
    std::fflush(toParent);
}

void ChildProcess::TellFault(const std::string& fault) {
    Json message = Json::Object();
    message.Set("fault", fault);
    Tell(message);
}
