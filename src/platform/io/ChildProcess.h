#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "platform/io/OpenFile.h"

/// Another program that reads one file and whose output is read here. No shell takes part, and it gets none of our
/// other files. It is ended with this object.
class ChildProcess {
public:
    /// The first argument is the program, looked for along PATH. None when it cannot be started.
    static std::unique_ptr<ChildProcess> Start(const std::vector<std::string>& arguments, const OpenFile& input);
    ~ChildProcess();

    /// From now on it gets no more memory than this.
    void LimitMemory(std::size_t bytes) const;
    /// Takes what has come, and answers how many bytes that were. Waits for the first of them no longer than told.
    std::size_t Read(std::span<std::uint8_t> bytes, int waitMilliseconds = 0);
    /// All its output has been read, and it has gone.
    bool HasEnded() const { return _hasEnded; }
    bool HasFailed() const { return _hasFailed; }

private:
    ChildProcess(int id, OpenFile output) : _id(id), _output(std::move(output)) {}
    void CollectExitStatus();

    const int _id;
    const OpenFile _output;
    bool _hasEnded = false;
    bool _hasFailed = false;
};
