#pragma once
// FirstLaunchWipeConfig: what a version of the game declares to delete of older data when it starts for the first time.
// Nothing does so yet: whoever has a save keeps it.

#include "engine/assets/DataAsset.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace services {

// Bit n is record n of saving::SaveGameEnum.
GAME_ENUM(SaveCategoryFlags, std::int32_t, None = 0, PlayerData = 1, SettingsData = 2, RouteSaveData = 4,
          CheckPointSaveData = 8, HeadQuartersSaveData = 16, EmployeeSaveData = 32, SkillTreeData = 64,
          GarageSaveData = 128, ResourceSaveData = 256, DriveDistanceSaveData = 512, SpecialJobSaveData = 1024,
          StatePermitData = 2048, JobSaveData = 4096, NotificationSaveData = 8192, MilestoneSaveData = 16384,
          DailyRewardSaveData = 32768, PlayerStatsData = 65536, StoreData = 131072, All = -1)

struct VersionWipeEntry {
    std::string version;
    SaveCategoryFlags categories = SaveCategoryFlags::None;
    bool wipeStoredSettings = true;
    bool wipeUnknownFiles = false;
    bool wipeCloudSave = false;
    RECORD(VersionWipeEntry, version, categories, wipeStoredSettings, wipeUnknownFiles, wipeCloudSave)

    bool IsNonEmpty() const;
};

class FirstLaunchWipeConfig : public engine::DataAsset {
    DATA_ASSET(FirstLaunchWipeConfig, DataAsset)

public:
    std::vector<std::string> versionsToWipe; // of which everything goes
    std::vector<VersionWipeEntry> versionWipeEntries;
    FIELDS(versionsToWipe, versionWipeEntries)

    bool ContainsVersion(std::string_view version) const;
    const VersionWipeEntry* TryGetWipeEntry(std::string_view version) const; // null without one that wipes anything
};

} // namespace services
