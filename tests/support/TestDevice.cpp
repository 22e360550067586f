#include "tests/support/TestDevice.h"

#include <fmt/format.h>
#include <unistd.h>

TestDevice::TestDevice() : folder(std::filesystem::temp_directory_path() / fmt::format("cafe-device-{}", getpid())) {
    std::filesystem::remove_all(folder);
    Files::SetPersistentFolder(folder);
}

TestDevice::~TestDevice() {
    Files::SetPersistentFolder(_usualFolder);
    std::filesystem::remove_all(folder);
}

TestDevice::Disk TestDevice::ReadDisk() const {
    Disk disk;
    for (const auto& file : std::filesystem::directory_iterator(folder)) {
        if (file.is_regular_file()) disk[file.path()] = *Files::Read(file.path());
    }
    return disk;
}

void TestDevice::WriteDisk(const Disk& disk) const {
    std::filesystem::remove_all(folder);
    for (const auto& [path, bytes] : disk) Files::Write(path, bytes, Files::Sync::NO);
}
