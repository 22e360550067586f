#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>
#include <vector>

/// Whole files, and the folders that the game knows. Failures are answered, not thrown.
class Files {
public:
    using Path = std::filesystem::path;

    /// What is shipped with the game; never written to.
    static const Path& DataFolder();
    /// What each build writes for the game. Empty once installed: there it lies among the data.
    static const Path& GeneratedFolder();
    /// What the player may lose only with the game itself: preferences, cached downloads, logs.
    static const Path& PersistentFolder();
    /// What can be fetched again. Anybody may empty or remove it at any time.
    static Path TemporaryFolder();
    /// The same for built models. Empty where there is no place for them.
    static Path CacheFolder();
    static void SetDataFolder(Path folder);
    static void SetPersistentFolder(Path folder);

    /// The whole file or nothing, never a part of it.
    static std::optional<std::string> Read(const Path& file);
    /// The same, with the reason. A file that is simply not there is no error, but a link that leads nowhere is one.
    static std::optional<std::string> Read(const Path& file, std::error_code& error);
    /// Whether a write waits until the bytes are on the disk, and so outlives a cut of power.
    enum class Sync { YES, NO };
    /// Writes aside and renames, so that a reader, or a crash, finds the old file or the new one, never half of it.
    /// The folder is made when it is missing. A link stays, and the file that it leads to is written. On a full disk,
    /// the temporary folder and the cache give way to what is synced.
    static bool Write(const Path& file, std::string_view bytes, Sync sync = Sync::YES);
    static bool Exists(const Path& file);
    static bool MakeFolder(const Path& folder);
    /// In bytes. What only saves time later is kept only where so much is left for everything else on the disk.
    static constexpr std::uintmax_t ROOM_TO_SPARE = 1 << 30;
    /// In bytes, on the disk where the folder lies, or would lie. Very much when nobody can tell.
    static std::uintmax_t FreeRoom(Path folder);
};
