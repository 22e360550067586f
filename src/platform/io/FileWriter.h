#pragma once

#include <fstream>
#include <string_view>

#include "platform/io/Files.h"

/// A file that grows piece by piece, such as a log. What must never be found half written goes through Files::Write.
class FileWriter {
public:
    /// Begins an empty file, in place of one that is there. False when it cannot be made.
    bool Create(const Files::Path& file);
    bool IsOpen() const { return _stream.is_open(); }

    // These do nothing unless the file is open.
    void Append(std::string_view bytes);
    /// Hands what was appended to the system, where it outlives a crash of the game.
    void Flush();
    void Close();

private:
    std::ofstream _stream;
};
