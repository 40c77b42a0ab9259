/*
 * Puts a copy of the player's data folder inside that folder and switches the game over to it. The
 * order counts: what is still in memory is saved and background work finished before the copying,
 * and the folder is changed before settings, records and the event file are opened anew.
 */
#include "game/devtools/testground/SavesCopy.h"

#include "engine/core/Files.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Workers.h"
#include "game/analytics/AnalyticsLogger.h"
#include "game/analytics/AnalyticsManagerWrapper.h"
#include "game/foundation/saving/RecordStore.h"
#include "game/liveops/cloud/CloudSaveService.h"

#include <algorithm>
#include <string_view>

using engine::Files;
using engine::StoredSettings;
using foundation::saving::SaveTextFile;

namespace devtools {

static constexpr std::string_view copyName = "Test Ground";
// Not a player's progress, and may be large.
static constexpr std::string_view leftOut[] = {copyName, "Developer", "lock", "log.txt", "events.jsonl", "pictures"};

void PlayInCopyOfSaves() {
    StoredSettings::Save();
    SaveTextFile::Instance().SaveTogether({}); // what found no room before
    const std::filesystem::path current = Files::GetDataFolder();
    // On a second call the current folder is the copy already, so the player's own is its parent.
    // Without this a copy would be made within the copy.
    const std::filesystem::path own = current.filename() == copyName ? current.parent_path() : current;
    const std::filesystem::path copy = own / copyName;
    engine::WaitForBackgroundWork(); // which may still write a photograph there
    // Takes away the link to the pictures but not the pictures, as remove_all doesn't follow
    // symbolic links.
    std::filesystem::remove_all(copy);
    std::filesystem::create_directories(copy);
    for (const auto& entry : std::filesystem::directory_iterator(own)) {
        if (std::ranges::find(leftOut, entry.path().filename().string()) == std::end(leftOut)) {
            std::filesystem::copy(entry, copy / entry.path().filename(), std::filesystem::copy_options::recursive);
        }
    }
    std::filesystem::create_directories(own / "pictures");
    // The path is absolute because a relative link would be resolved from the folder that holds
    // the link.
    std::filesystem::create_directory_symlink(std::filesystem::absolute(own / "pictures"), copy / "pictures");
    Files::SetDataFolder(copy);
    SaveTextFile::Reset();
    StoredSettings::Reload();
    liveops::CloudSaveService::Get()->SignOut();
    analytics::AnalyticsManagerWrapper::GetLogger().OpenEventFile();
}

} // namespace devtools
