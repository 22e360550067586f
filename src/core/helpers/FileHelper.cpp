/*
 * Walks, writes, copies, moves and deletes files and folders on top of std::filesystem. The folder
 * walks first take a sorted list of entries and then run the callbacks over it, so a callback may
 * rename or delete what it is given. Writes, moves and single copies have the target's parent
 * folder made beforehand. Moving and copying whole folders first compares both paths, since
 * neither can work when one folder swallows the other.
 */
#include "core/helpers/FileHelper.h"

#include <algorithm>
#include <stdexcept>
#include <system_error>

#include "platform/base/Log.h"
#include "platform/io/Files.h"

namespace fs = std::filesystem;

namespace {

using Entry = FileHelper::Entry;

bool IsFolder(const fs::path& path) {
    std::error_code error;
    return fs::is_directory(path, error);
}
// Looks at the entry itself and does not follow links, so a link whose target is gone still counts
// as something that occupies the name.
bool IsThere(const fs::path& path) {
    std::error_code error;
    return fs::exists(fs::symlink_status(path, error));
}

/// The entries of a folder by name, taken down before anybody changes them.
std::vector<Entry> List(const fs::path& folder, bool wantFolders) {
    std::vector<Entry> entries;
    for (const Entry& entry : fs::directory_iterator(folder)) {
        if (entry.is_directory() == wantFolders) entries.push_back(entry);
    }
    std::ranges::sort(entries);
    return entries;
}

// A bare file name has no parent and belongs to the current folder, so there is nothing to make.
bool MakeFolderOf(const fs::path& file) { return !file.has_parent_path() || Files::MakeFolder(file.parent_path()); }

/// Whether the path is the folder or lies inside it.
bool IsWithin(const fs::path& path, const fs::path& folder) {
    const auto plain = [](const fs::path& from) {
        // Links and dots are resolved first, so two spellings of one folder compare equal. A
        // closing separator would leave an empty last element, which the next line takes off.
        const fs::path full = fs::weakly_canonical(fs::absolute(from)).lexically_normal();
        return full.has_filename() ? full : full.parent_path();
    };
    const fs::path inner = plain(path);
    const fs::path outer = plain(folder);
    // The comparison goes element by element and not by characters: "/a/bc" is not within "/a/b",
    // while "/a/b/c" and "/a/b" itself are.
    return std::mismatch(outer.begin(), outer.end(), inner.begin(), inner.end()).first == outer.end();
}

// Accepts "\n", "\r" and "\r\n" as line ends. "a\r\n\nb" gives "a", an empty line and "b"; a break
// at the very end adds no empty line after it.
std::vector<std::string> Lines(std::string_view text) {
    std::vector<std::string> lines;
    while (!text.empty()) {
        const auto end = std::min(text.find_first_of("\r\n"), text.size());
        lines.emplace_back(text.substr(0, end));
        text.remove_prefix(end);
        text.remove_prefix(text.starts_with("\r\n") ? 2 : std::min<std::size_t>(text.size(), 1));
    }
    return lines;
}

void VisitEntries(const std::vector<Entry>& entries, const FileHelper::DOnEntry& action,
                  const FileHelper::DEntryMatch& match) {
    for (const Entry& entry : entries) {
        if (!match || match(entry)) action(entry);
    }
}

void CopyFolder(const fs::path& from, const fs::path& to, bool copySubDirs,
                const FileHelper::DDirectoryCopyFilter& filter) {
    fs::create_directories(to);
    for (const Entry& file : List(from, false)) {
        // The filter may change this copy of the name. The source is still read through the
        // entry's own path, so only the target is renamed.
        std::string name = file.path().filename().string();
        if (filter && !filter(name)) continue;
        fs::copy_file(file.path(), to / name, fs::copy_options::overwrite_existing);
    }
    if (!copySubDirs) return;
    for (const Entry& folder : List(from, true)) {
        CopyFolder(folder.path(), to / folder.path().filename(), true, filter);
    }
}

}  // namespace

bool FileHelper::WriteTextFile(const Path& filePath, std::string_view fileData) {
    // A missing folder only brings a warning here; the write is tried all the same, and its result
    // alone decides the answer.
    if (!MakeFolderOf(filePath)) Log::Warning("Failed to create directory: " + filePath.parent_path().string());
    if (Files::Write(filePath, fileData)) return true;
    Log::Warning("Failed to write file:" + filePath.string());
    return false;
}

void FileHelper::ForEachFileInDirectory(const Path& dirPath, const DOnEntry& action, const DEntryMatch& match) {
    if (IsFolder(dirPath)) ForEachFile(List(dirPath, false), action, match);
}
void FileHelper::ForEachFile(const std::vector<Entry>& files, const DOnEntry& action, const DEntryMatch& match) {
    VisitEntries(files, action, match);
}
void FileHelper::ForEachSubDirectory(const Path& dirPath, const DOnEntry& action, const DEntryMatch& match) {
    if (IsFolder(dirPath)) ForEachDirectory(List(dirPath, true), action, match);
}
void FileHelper::ForEachDirectory(const std::vector<Entry>& directories, const DOnEntry& action,
                                  const DEntryMatch& match) {
    VisitEntries(directories, action, match);
}

void FileHelper::ForEachLine(const Path& filePath, const DForEachLineAction& lineAction, const Path& saveFilePath) {
    const auto text = Files::Read(filePath);
    if (!text) {
        const std::string problem = "Failed to read file: " + filePath.string();
        Log::Error(problem);
        throw std::runtime_error(problem);
    }
    std::vector<std::string> lines = Lines(*text);
    // An answer of 2 at index 3 goes on at index 6, and a position below 0 is lifted to 0. The
    // size is asked again on each turn, because the action may add or remove lines.
    if (lineAction) {
        // An action that removes its line may answer -1 to be given the one that took its place.
        for (int i = 0; i < static_cast<int>(lines.size());) i = std::max(i + lineAction(lines, i) + 1, 0);
    }
    if (saveFilePath.empty()) return;
    std::string all;
    // Each line gets "\n", whatever break it had before, and so does the last one even if the text
    // ended without a break.
    for (const std::string& line : lines) all += line + '\n';
    if (!Files::Write(saveFilePath, all)) throw std::runtime_error("Failed to write file: " + saveFilePath.string());
}

std::string FileHelper::CombinePaths(std::initializer_list<std::string_view> parts) {
    Path path;
    for (const std::string_view part : parts) {
        // Appending an empty part would leave a separator at the end of the path, so it is passed
        // over.
        if (!part.empty()) path /= part;
    }
    return path.string();
}

bool FileHelper::SafeDeleteFile(const Path& file) {
    std::error_code error;
    // The status is that of the entry itself: a link to a folder is no folder here and can be
    // deleted, without touching the folder behind it.
    if (fs::is_directory(fs::symlink_status(file, error))) return false;
    if (fs::remove(file, error)) return true;
    // Nothing was removed and no error came up, so the file was not there. That counts as success
    // only if its folder exists; a bare name is looked for in the current folder.
    return !error && !file.empty() && IsFolder(file.has_parent_path() ? file.parent_path() : Path("."));
}

bool FileHelper::SafeDeleteDirectory(const Path& dir, bool recursive) {
    std::error_code error;
    if (!IsFolder(dir)) return false;
    if (recursive) {
        fs::remove_all(dir, error);
    } else {
        // Fails on a folder that still holds something, which then gives false.
        fs::remove(dir, error);
    }
    return !error;
}

bool FileHelper::SafeCopyFile(const Path& fromFile, const Path& toFile) {
    std::error_code error;
    // Without an overwrite option, copy_file reports an error when the target exists.
    return MakeFolderOf(toFile) && fs::copy_file(fromFile, toFile, error) && !error;
}

bool FileHelper::SafeMoveFile(const Path& fromFile, const Path& toFile) {
    std::error_code error;
    // The target has to be checked beforehand, because a rename may silently replace an existing
    // file.
    if (!MakeFolderOf(toFile) || IsThere(toFile) || !fs::is_regular_file(fromFile, error)) return false;
    fs::rename(fromFile, toFile, error);
    return !error;
}

bool FileHelper::SafeMoveDirectory(const Path& fromDir, const Path& toDir) {
    try {
        // Both directions matter: a folder cannot move into itself, and a target that contains the
        // source would carry it along when it steps aside. Equal paths are refused too.
        if (!IsFolder(fromDir) || toDir.empty() || IsWithin(fromDir, toDir) || IsWithin(toDir, fromDir)) return false;
        if (!MakeFolderOf(toDir)) return false;
        if (!IsThere(toDir)) {
            fs::rename(fromDir, toDir);
            return true;
        }
        // The old folder steps aside until the new one is in its place, so that a failure loses neither.
        const Path target = toDir.has_filename() ? toDir : toDir.parent_path();
        // With the closing separator gone, "maps/" becomes "maps.old" next to it and not ".old"
        // inside it. While that name is taken, another ".old" is added.
        Path aside = target;
        do aside += ".old";
        while (IsThere(aside));
        fs::rename(target, aside);
        std::error_code error;
        fs::rename(fromDir, target, error);
        if (error) {
            fs::rename(aside, target);
            return false;
        }
        // The new folder is in place by now, so leftovers of the old one do not turn the answer
        // into false.
        fs::remove_all(aside, error);
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

void FileHelper::SafeMoveDirectoryContents(const Path& sourceDirName, const Path& destDirName) {
    if (!IsFolder(sourceDirName)) return;
    fs::create_directories(destDirName);
    for (const Entry& file : List(sourceDirName, false))
        SafeMoveFile(file.path(), destDirName / file.path().filename());
    // A folder of the same name at the destination is replaced as a whole, not merged, whereas a
    // file of the same name stays and its source is left behind.
    for (const Entry& folder : List(sourceDirName, true)) {
        SafeMoveDirectory(folder.path(), destDirName / folder.path().filename());
    }
}

void FileHelper::DirectoryCopy(const Path& sourceDirName, const Path& destDirName, bool copySubDirs,
                               const DDirectoryCopyFilter& filter) {
    if (!IsFolder(sourceDirName)) return;
    // The target is created before the subfolders are listed, so a copy inside its source would
    // find itself among them and go on copying into itself.
    if (IsWithin(destDirName, sourceDirName)) {
        throw std::invalid_argument("DirectoryCopy: " + destDirName.string() + " lies inside " +
                                    sourceDirName.string());
    }
    CopyFolder(sourceDirName, destDirName, copySubDirs, filter);
}

std::string FileHelper::AddLocalFileUrlScheme(std::string_view absolutePath) {
    return (absolutePath.starts_with('/') ? "file://" : "file:///") + std::string(absolutePath);
}
