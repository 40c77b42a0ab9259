#include "game/services/wipe/FirstLaunchWipeConfig.h"

#include <algorithm>

namespace services {

DATA_ASSET_CODE(FirstLaunchWipeConfig)

bool VersionWipeEntry::IsNonEmpty() const {
    return categories != SaveCategoryFlags::None || wipeStoredSettings || wipeUnknownFiles || wipeCloudSave;
}

bool FirstLaunchWipeConfig::ContainsVersion(std::string_view version) const {
    return !version.empty() && std::ranges::find(versionsToWipe, version) != versionsToWipe.end();
}

const VersionWipeEntry* FirstLaunchWipeConfig::TryGetWipeEntry(std::string_view version) const {
    const auto found = std::ranges::find_if(versionWipeEntries, [version](const VersionWipeEntry& entry) {
        return !version.empty() && entry.version == version && entry.IsNonEmpty();
    });
    return found == versionWipeEntries.end() ? nullptr : &*found;
}

} // namespace services
