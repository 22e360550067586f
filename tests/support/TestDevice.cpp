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
