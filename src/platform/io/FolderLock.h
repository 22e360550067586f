#pragma once

#include "platform/io/Files.h"

/// Claims a folder for this process, until the object or the process ends.
class FolderLock {
public:
    explicit FolderLock(const Files::Path& folder);
    ~FolderLock();
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

    /// False also where the file system knows no locks: that must not keep anybody from playing.
    bool IsTakenByAnother() const { return _isTakenByAnother; }

private:
    int _descriptor = -1;
    bool _isTakenByAnother = false;
};
