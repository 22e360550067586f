#pragma once

#include <filesystem>
#include <functional>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

/// Small operations on files and folders. Those named Safe answer false for every failure and throw nothing.
class FileHelper {
public:
    using Path = std::filesystem::path;
    /// Gives at least the full path and, through it, the name.
    using Entry = std::filesystem::directory_entry;
    using DOnEntry = std::function<void(const Entry&)>;
    using DEntryMatch = std::function<bool(const Entry&)>;

    /// Gets all lines, which it may change, and the index of the present one. Answers how many lines after it it has
    /// dealt with as well.
    using DForEachLineAction = std::function<int(std::vector<std::string>& lines, int lineIdx)>;
    /// Answers whether to copy the file, and may change the name of the copy.
    using DDirectoryCopyFilter = std::function<bool(std::string& filename)>;

    /// Makes the folder when it is missing. False, with a warning, when the file is not written.
    static bool WriteTextFile(const Path& filePath, std::string_view fileData);

    /// The files of a folder, not those below it; nothing for a missing folder.
    static void ForEachFileInDirectory(const Path& dirPath, const DOnEntry& action, const DEntryMatch& match = {});
    static void ForEachFile(const std::vector<Entry>& files, const DOnEntry& action, const DEntryMatch& match = {});
    static void ForEachSubDirectory(const Path& dirPath, const DOnEntry& action, const DEntryMatch& match = {});
    static void ForEachDirectory(const std::vector<Entry>& directories, const DOnEntry& action,
                                 const DEntryMatch& match = {});

    /// Walks the lines of a text file; what the action changed is kept only when there is a path to save it under.
    /// Throws when reading or saving fails.
    static void ForEachLine(const Path& filePath, const DForEachLineAction& lineAction, const Path& saveFilePath = {});

    /// An absolute part starts the path afresh.
    static std::string CombinePaths(std::initializer_list<std::string_view> parts);

    /// True when there was no such file in an existing folder.
    static bool SafeDeleteFile(const Path& file);
    static bool SafeDeleteDirectory(const Path& dir, bool recursive);
    /// Neither copying nor moving replaces a file.
    static bool SafeCopyFile(const Path& fromFile, const Path& toFile);
    static bool SafeMoveFile(const Path& fromFile, const Path& toFile);
    /// Replaces whatever stood at the new place, but only when the folder can really take it.
    static bool SafeMoveDirectory(const Path& fromDir, const Path& toDir);
    /// Moves what it can and passes over the rest.
    static void SafeMoveDirectoryContents(const Path& sourceDirName, const Path& destDirName);
    /// Replaces files that are there. The filter sees files only. Throws at the first failure, and when the copy would
    /// lie inside its source.
    static void DirectoryCopy(const Path& sourceDirName, const Path& destDirName, bool copySubDirs = true,
                              const DDirectoryCopyFilter& filter = {});

    /// The address under which the HTTP client reads a local file. Nothing is escaped.
    static std::string AddLocalFileUrlScheme(std::string_view absolutePath);
};
