#pragma once

#include "platform/io/DateTime.h"
#include "platform/io/Files.h"

/// A device of its own for a test: its files and its clock last from one run of the game to the next.
class TestDevice {
public:
    TestDevice();
    ~TestDevice();
    TestDevice(const TestDevice&) = delete;
    TestDevice& operator=(const TestDevice&) = delete;

    const Files::Path folder;
    /// UTC. It moves on with the frames of a run; a test may set it at any time.
    DateTime now = DateTime::Of(2030, 3, 4, 12);

private:
    const Files::Path _usualFolder = Files::PersistentFolder();
};
