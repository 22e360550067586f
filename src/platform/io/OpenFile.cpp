#include "platform/io/OpenFile.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

OpenFile::~OpenFile() {
    if (*this) close(_descriptor);
}

OpenFile OpenFile::ForReading(const Files::Path& file) {
    // Without O_NONBLOCK, opening a pipe would wait for a writer.
    OpenFile opened(open(file.c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC));
    struct stat facts {};
    if (!opened || fstat(opened._descriptor, &facts) != 0 || !S_ISREG(facts.st_mode)) return OpenFile();
    return opened;
}

OpenFile OpenFile::InMemory(std::string_view bytes) {
    OpenFile file(memfd_create("bytes", MFD_CLOEXEC));
    for (std::size_t done = 0; file && done < bytes.size();) {
        const ssize_t count =
            pwrite(file._descriptor, bytes.data() + done, bytes.size() - done, static_cast<off_t>(done));
        if (count <= 0) return OpenFile();
        done += static_cast<std::size_t>(count);
    }
    return file;
}
