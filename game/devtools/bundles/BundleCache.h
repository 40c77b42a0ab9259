#pragma once
// BundleCache: downloaded bundles on this machine, in the folder "assets" of the player's data. Their names may come
// from a server, and never lead out of that folder.

#include "engine/core/Enum.h"

#include <filesystem>
#include <optional>
#include <string>

namespace devtools {

GAME_ENUM(CheckResult, int, not_downloaded, downloaded, update_available)

class BundleCache {
public:
    // Of "Tarva407" or "trucks/Tarva407". Throws std::invalid_argument for a name that no such file can have.
    static std::filesystem::path GetFile(const std::string& name);

    // None of these throws: what goes wrong stands in the log.
    static CheckResult Check(const std::string& name);
    static std::optional<std::string> Read(const std::string& name);
    // Whoever reads it meanwhile gets the old file or the new one.
    static bool Write(const std::string& name, const std::string& file);
    static bool Delete(const std::string& name); // true when there is none, too
};

} // namespace devtools
