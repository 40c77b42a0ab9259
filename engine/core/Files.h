#pragma once
// Files: the data folder, and reading and writing whole files without ever losing the last good state.

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

class Files {
public:
    // $XDG_DATA_HOME/busgame, or ~/.local/share/busgame, unless it was set.
    static std::filesystem::path GetDataFolder();
    static void SetDataFolder(std::filesystem::path folder);
    // Makes it if need be, and keeps other games out of it until this one ends: two would undo each other's progress.
    // Throws std::runtime_error with one sentence when it can't be written or is in use.
    static void ClaimDataFolder(std::chrono::milliseconds patience = std::chrono::seconds(5));
    // $XDG_CONFIG_HOME/busgame, or ~/.config/busgame: what belongs to this machine and never goes with a save.
    static std::filesystem::path GetConfigFolder();
    // What ships with the game: tables, shaders.
    static std::filesystem::path GetContentFolder();

    // Nothing when the file is missing or can't be read; the second form tells which.
    static std::optional<std::string> Read(const std::filesystem::path& path);
    static std::optional<std::string> Read(const std::filesystem::path& path, bool& isMissing);

    // Writes beside the file, flushes to the disk and renames. False with the reason leaves the old file as it was.
    static bool WriteSafely(const std::filesystem::path& path, std::string_view content, std::string& error);

    // A second copy of something that is on the disk already: nobody waits for it. One that can't be written is
    // removed, so that no old one is left.
    static void WriteCopy(const std::filesystem::path& path, std::string_view content);

    // Renames an unreadable file to "name.unreadable-<date>" in its folder, so that nothing is written over it.
    static bool SetAside(const std::filesystem::path& path);
};

} // namespace engine
