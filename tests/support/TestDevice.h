#pragma once

#include <map>
#include <string>

#include "platform/io/DateTime.h"
#include "platform/io/Files.h"

/// A device of its own for a test: its files and its clock last from one run of the game to the next.
class TestDevice {
public:
    TestDevice();
    ~TestDevice();
    TestDevice(const TestDevice&) = delete;
    TestDevice& operator=(const TestDevice&) = delete;

    using Disk = std::map<Files::Path, std::string>;
    /// The files as they are now. Put back after the run has ended, they are what a crash now would have left.
    Disk ReadDisk() const;
    void WriteDisk(const Disk& disk) const;

    const Files::Path folder;
    /// UTC. It moves on with the frames of a run; a test may set it at any time.
    DateTime now = DateTime::Of(2030, 3, 4, 12);
    /// Whether a run without a saved game meets the lessons. Otherwise it starts with them done.
    bool isNewPlayer = false;

private:
    const Files::Path _usualFolder = Files::PersistentFolder();
};
