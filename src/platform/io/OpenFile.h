#pragma once

#include <string_view>
#include <utility>

#include "platform/io/Files.h"

/// A file descriptor that closes itself. False when there is none.
class OpenFile {
public:
    explicit OpenFile(int descriptor = -1) : _descriptor(descriptor) {}
    ~OpenFile();
    OpenFile(OpenFile&& other) noexcept : _descriptor(std::exchange(other._descriptor, -1)) {}

    /// An ordinary file only: no folder, pipe or device.
    static OpenFile ForReading(const Files::Path& file);
    /// A file without a name, which is gone once nobody has it open.
    static OpenFile InMemory(std::string_view bytes);

    explicit operator bool() const { return _descriptor >= 0; }
    int Descriptor() const { return _descriptor; }

private:
    int _descriptor;
};
