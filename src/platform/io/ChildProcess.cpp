#include "platform/io/ChildProcess.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <csignal>

namespace {
/// The most that a program without special rights may ask for. The child works ahead by so much.
constexpr int PIPE_BYTES = 1 << 20;
}  // namespace

std::unique_ptr<ChildProcess> ChildProcess::Start(const std::vector<std::string>& arguments, const OpenFile& input) {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) return nullptr;
    OpenFile ourEnd(ends[0]);
    const OpenFile itsEnd(ends[1]);
    fcntl(ourEnd.Descriptor(), F_SETPIPE_SZ, PIPE_BYTES);

    std::vector<char*> texts;
    for (const std::string& argument : arguments) texts.push_back(const_cast<char*>(argument.c_str()));
    texts.push_back(nullptr);

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, input.Descriptor(), STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&files, itsEnd.Descriptor(), STDOUT_FILENO);
    posix_spawn_file_actions_addopen(&files, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    pid_t id = 0;
    const int error = posix_spawnp(&id, texts[0], &files, nullptr, texts.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    if (error != 0) return nullptr;
    return std::unique_ptr<ChildProcess>(new ChildProcess(id, std::move(ourEnd)));
}

ChildProcess::~ChildProcess() {
    if (_hasEnded) return;
    kill(_id, SIGKILL);
    while (waitpid(_id, nullptr, 0) < 0 && errno == EINTR) continue;
}

void ChildProcess::LimitMemory(std::size_t bytes) const {
    const rlimit limit{bytes, bytes};
    if (!_hasEnded) prlimit(_id, RLIMIT_DATA, &limit, nullptr);
}

std::size_t ChildProcess::Read(std::span<std::uint8_t> bytes, int waitMilliseconds) {
    pollfd output{_output.Descriptor(), POLLIN, 0};
    if (_hasEnded || bytes.empty() || poll(&output, 1, waitMilliseconds) <= 0) return 0;
    const ssize_t count = read(_output.Descriptor(), bytes.data(), bytes.size());
    if (count == 0) CollectExitStatus();
    return count > 0 ? static_cast<std::size_t>(count) : 0;
}

void ChildProcess::CollectExitStatus() {
    int status = 0;
    const pid_t ended = waitpid(_id, &status, WNOHANG);
    if (ended == 0) return;
    _hasEnded = true;
    _hasFailed = ended < 0 || !WIFEXITED(status) || WEXITSTATUS(status) != 0;
}
