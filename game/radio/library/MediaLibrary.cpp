#include "game/radio/library/MediaLibrary.h"

#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <stdexcept>

using engine::StoredSettings;
namespace fs = std::filesystem;

namespace radio {

static constexpr const char* folderSetting = "radio_music_folder";

std::string MediaLibrary::GetFolder() { return StoredSettings::GetText(folderSetting); }

void MediaLibrary::SetFolder(const std::string& folder) {
    std::error_code error;
    if (!folder.empty() && (!fs::path(folder).is_absolute() || !fs::is_directory(folder, error))) {
        throw std::invalid_argument("There is no folder \"" + folder + "\".");
    }
    StoredSettings::SetText(folderSetting, folder);
    StoredSettings::Save();
}

// "Artist - Title" is how most files are called.
static Track MakeTrack(const fs::path& file) {
    const std::string name = file.stem().string();
    const std::size_t dash = name.find(" - ");
    return {.Id = file.string(),
            .Uri = file.string(),
            .Title = dash == std::string::npos ? name : name.substr(dash + 3),
            .Artist = dash == std::string::npos ? "" : name.substr(0, dash)};
}

std::vector<Track> MediaLibrary::Scan(const std::string& folder) {
    static const std::set<std::string> kinds = {".mp3", ".ogg", ".oga", ".opus", ".flac", ".wav", ".m4a", ".aac"};
    std::vector<Track> tracks;
    std::error_code error;
    fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
    for (const fs::recursive_directory_iterator end; !error && entry != end && tracks.size() < mostTracks;
         entry.increment(error)) {
        if (entry.depth() >= deepest) {
            entry.disable_recursion_pending();
        }
        std::error_code ignored;
        if (entry->is_regular_file(ignored) && kinds.contains(engine::ToLower(entry->path().extension().string()))) {
            tracks.push_back(MakeTrack(entry->path()));
        }
    }
    std::ranges::sort(tracks, {}, &Track::Id);
    return tracks;
}

} // namespace radio
