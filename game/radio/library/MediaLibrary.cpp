/*
 * Turns the player's music folder and his list of linked songs into Tracks. Nothing is held in
 * memory between calls: each one reads StoredSettings anew, and each change is written and saved
 * at once. Scan is the exception, as it gets its folder from the caller and touches no settings. A
 * track's Id is its path or link, the same text as its Uri.
 */
#include "game/radio/library/MediaLibrary.h"

#include "engine/core/Json.h"
#include "engine/core/StoredSettings.h"
#include "engine/core/Text.h"
#include "game/radio/RadioLinkNaming.h"

#include <algorithm>
#include <filesystem>
#include <set>
#include <stdexcept>

using engine::StoredSettings;
namespace fs = std::filesystem;

namespace radio {

static constexpr const char* folderSetting = "radio_music_folder";
static constexpr const char* songsSetting = "zel_music_tracks_v1";

std::string MediaLibrary::GetFolder() { return StoredSettings::GetText(folderSetting); }

// An empty folder is accepted and clears the choice. A relative path or a missing folder throws
// before anything is stored; the error code keeps is_directory from throwing an exception of its
// own.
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
    // The first spaced dash splits the name: "A - B - C.mp3" gives the artist "A" and the title "B
    // - C". "A-B.mp3" has none, so all of "A-B" is the title and the artist stays empty.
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
    // A folder that can't be opened sets the error, and the result is an empty list.
    fs::recursive_directory_iterator entry(folder, fs::directory_options::skip_permission_denied, error);
    // An error while walking on ends the scan, but the tracks found so far are kept. The limit
    // applies before sorting, so in a larger folder the order of the directory decides which files
    // are in.
    for (const fs::recursive_directory_iterator end; !error && entry != end && tracks.size() < mostTracks;
         entry.increment(error)) {
        // Entries directly in the folder have depth 0. In a/b/c/d/x.mp3 the file has depth 4 and
        // is still found, but a folder at that depth isn't entered.
        if (entry.depth() >= deepest) {
            entry.disable_recursion_pending();
        }
        // Kept apart from the error of the walk, so that one unreadable entry is skipped and
        // doesn't end the scan.
        std::error_code ignored;
        if (entry->is_regular_file(ignored) && kinds.contains(engine::ToLower(entry->path().extension().string()))) {
            tracks.push_back(MakeTrack(entry->path()));
        }
    }
    std::ranges::sort(tracks, {}, &Track::Id);
    return tracks;
}

// --- Songs that he has added ---

namespace {

// As they are stored.
struct LinkedSong {
    std::string title = {};
    std::string link = {};
    RECORD(LinkedSong, title, link)
};
struct LinkedSongs {
    std::vector<LinkedSong> tracks = {};
    RECORD(LinkedSongs, tracks)
};

// Missing or unreadable text gives an empty list, never a half-filled one. Entries without a link
// are dropped, since the link is what identifies a song.
LinkedSongs LoadSongs() {
    LinkedSongs songs;
    engine::Json json;
    std::string error;
    if (!engine::Json::TryParse(StoredSettings::GetText(songsSetting), json, error) ||
        !engine::FromJson(json, songs, error)) {
        return {};
    }
    std::erase_if(songs.tracks, [](const LinkedSong& song) { return engine::IsBlank(song.link); });
    return songs;
}

void SaveSongs(const LinkedSongs& songs) {
    StoredSettings::SetText(songsSetting, engine::ToJson(songs).Print());
    StoredSettings::Save();
}

} // namespace

std::vector<Track> MediaLibrary::GetLinkedSongs() {
    std::vector<Track> tracks;
    for (const LinkedSong& song : LoadSongs().tracks) {
        tracks.push_back({.Id = song.link, .Uri = song.link, .Title = song.title});
    }
    return tracks;
}

void MediaLibrary::AddSong(const std::string& title, const std::string& link) {
    std::string place(engine::Trim(link));
    std::error_code error;
    const bool isFile = fs::path(place).is_absolute() && fs::is_regular_file(place, error);
    // The link is rewritten in place, so the search for duplicates and the stored entry both use
    // the normalized form.
    if (!isFile && !RadioLinkNaming::TryNormalizeTypedLink(place, place)) {
        throw std::invalid_argument("That is neither a file nor a page.");
    }
    LinkedSongs songs = LoadSongs();
    if (std::ranges::count(songs.tracks, place, &LinkedSong::link) > 0) {
        throw std::invalid_argument("This song is already in your list.");
    }
    // Trimmed before it is cut, so leading blanks don't use up the 24 characters. A blank title
    // becomes "Untitled".
    const std::string name(engine::FirstCharacters(engine::Trim(title), longestTitle));
    songs.tracks.push_back({name.empty() ? "Untitled" : name, place});
    SaveSongs(songs);
}

// The link must match the stored form exactly, which is the Id from GetLinkedSongs. An unknown one
// removes nothing.
void MediaLibrary::RemoveSong(const std::string& link) {
    LinkedSongs songs = LoadSongs();
    std::erase_if(songs.tracks, [&link](const LinkedSong& song) { return song.link == link; });
    SaveSongs(songs);
}

} // namespace radio
