#include "platform/io/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>

FolderLock::FolderLock(const Files::Path& folder) {
    Files::MakeFolder(folder);
    // The folder itself is locked: a file for it could not be made on a full disk.
    _descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    _isTakenByAnother = _descriptor >= 0 && flock(_descriptor, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

FolderLock::~FolderLock() {
    if (_descriptor >= 0) close(_descriptor);
}
