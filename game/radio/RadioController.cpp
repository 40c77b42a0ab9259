#include "game/radio/RadioController.h"

#include "engine/core/Console.h"
#include "engine/core/Crypto.h"
#include "engine/core/ReadNumber.h"
#include "engine/core/Text.h"
#include "engine/scene/OwnThread.h"
#include "game/foundation/PersistentService.h"
#include "game/foundation/settings/SettingsSaveData.h"
#include "game/radio/RadioAnalytics.h"
#include "game/radio/RadioCallbackLogger.h"
#include "game/radio/RadioLinkNaming.h"
#include "game/radio/RadioStationService.h"
#include "game/radio/library/MediaLibrary.h"
#include "game/radio/playback/StreamDecoder.h"

#include <algorithm>
#include <stdexcept>

using namespace engine;
using foundation::SettingsSaveData;

namespace radio {

COMPONENT_CODE(RadioController)

Ref<RadioController> RadioController::Get() {
    if (!_instance) {
        foundation::MakePersistentService<RadioController>("RadioController");
    }
    return _instance;
}

void RadioController::WhenCreated() {
    if (_instance) {
        GetObject().Destroy();
        return;
    }
    _instance = this;
    _store.Load();
    SetVolume(SettingsSaveData::Instance()->radioVolume);
    SettingsSaveData::OnChanged.Add(this, [this](const SettingsSaveData& now) { SetVolume(now.radioVolume); });
    _player.StateChanged.Add(this, [this](PlaybackState state) { StateChanged.Raise(state); });
    _player.NowPlayingChanged.Add(this, [this](const std::string& title) { NowPlayingChanged.Raise(title); });
    _player.Error.Add(this, [this](const std::string& problem) { Error.Raise(problem); });
    _player.Ended.Add(this, [this] { Step(1); });
    RadioAnalytics::Bind(*this);
    GetObject().AddComponent<RadioCallbackLogger>();
    RefreshLibrary();
}

void RadioController::WhenDestroyed() { _player.Dispose(); }

// Nobody hears it while the game is hidden. An advertisement has its own say.
void RadioController::WhenPaused(bool isPaused) {
    if (isPaused && IsBusy()) {
        _resumeOnReturn = true;
        PauseStation();
    } else if (!isPaused && std::exchange(_resumeOnReturn, false)) {
        Resume();
    }
}

// --- Playing ---

const Station* RadioController::GetCurrentStation() const {
    const auto found = std::ranges::find(GetStations(), _currentStation, &Station::Id);
    return found == GetStations().end() ? nullptr : &*found;
}

const Track* RadioController::GetCurrentTrack() const {
    const auto found = std::ranges::find(_tracks, _currentTrack, &Track::Id);
    return found == _tracks.end() ? nullptr : &*found;
}

void RadioController::PauseStation() {
    CommandIssued.Raise("Pause");
    _player.Pause();
}

void RadioController::Resume() {
    CommandIssued.Raise("Resume");
    _player.Resume();
}

void RadioController::Stop() {
    CommandIssued.Raise("Stop");
    _player.Stop();
}

void RadioController::NextStation() {
    CommandIssued.Raise("Next");
    Step(1);
}

void RadioController::PreviousStation() {
    CommandIssued.Raise("Previous");
    Step(-1);
}

void RadioController::PlayStation(const Station& station) {
    const Station chosen = station; // listeners may change the list
    CommandIssued.Raise("Play '" + chosen.Name + "'");
    _currentTrack.clear();
    _currentStation = chosen.Id;
    StationChanged.Raise(chosen);
    _player.Play(chosen.Url, true);
}

void RadioController::PlayStationAt(int index) {
    if (index >= 0 && index < static_cast<int>(GetStations().size())) {
        PlayStation(GetStations()[static_cast<std::size_t>(index)]);
    }
}

void RadioController::PlayCurrentOrFirst() {
    if (GetCurrentTrack()) {
        GetState() == PlaybackState::Paused ? Resume()
                                            : PlayTrack(static_cast<int>(GetCurrentTrack() - _tracks.data()));
    } else if (const Station* current = GetCurrentStation()) {
        PlayStation(*current);
    } else {
        PlayStationAt(0);
    }
}

int RadioController::FindTrack(const std::string& id) const {
    const auto found = std::ranges::find(_tracks, id, &Track::Id);
    return found == _tracks.end() ? -1 : static_cast<int>(found - _tracks.begin());
}

void RadioController::PlayTrack(int index) {
    if (index >= 0 && index < static_cast<int>(_tracks.size())) {
        const Track track = _tracks[static_cast<std::size_t>(index)];
        _currentTrack = track.Id;
        _player.Play(track.Uri, false);
    }
}

void RadioController::Step(int step) {
    const Track* track = GetCurrentTrack();
    const int count = static_cast<int>(track ? _tracks.size() : GetStations().size());
    if (count == 0) {
        Error.Raise("No stations saved yet.");
        return;
    }
    const Station* station = GetCurrentStation();
    const auto index = static_cast<int>(track      ? track - _tracks.data()
                                        : station  ? station - GetStations().data()
                                        : step > 0 ? -1
                                                   : 0);
    const int next = ((index + step) % count + count) % count;
    track ? PlayTrack(next) : PlayStationAt(next);
}

// --- The list ---

bool RadioController::IsPlaylistUrl(const std::string& url) {
    const std::string path = ToLower(url.substr(0, url.find_first_of("?#")));
    return path.ends_with(".pls") || path.ends_with(".m3u");
}

void RadioController::AddStation(const std::string& name, const std::string& url, const OnAdded& onAdded,
                                 const OnError& onError) {
    Station station{.Id = ToHex(Crypto::RandomBytes(16)), .Name = name, .Url = std::string(Trim(url))};
    if (station.Url.empty()) {
        onError("Enter a station URL.");
        return;
    }
    station.IsPlaylist = IsPlaylistUrl(station.Url);
    StartRoutine(Validate(std::move(station), onAdded, onError));
}

Routine RadioController::Validate(Station station, OnAdded onAdded, OnError onError) {
    const StationCheck check =
        co_await OnOwnThread([url = station.Url] { return StreamDecoder::Check({.address = url}); });
    if (!check.problem.empty()) {
        onError(check.problem);
        co_return;
    }
    if (station.Name.empty()) {
        const std::string name = check.name.empty() ? RadioLinkNaming::NameFromUrl(station.Url) : check.name;
        station.Name = RadioStationService::CleanName(std::string(FirstCharacters(name, longestName)));
    }
    _store.AddStation(station);
    onAdded(station);
}

void RadioController::RefreshLibrary() { StartRoutine(ScanLibrary()); }

Routine RadioController::ScanLibrary() {
    const std::string folder = MediaLibrary::GetFolder();
    std::vector<Track> tracks;
    if (!folder.empty()) {
        tracks = co_await OnOwnThread([folder] { return MediaLibrary::Scan(folder); });
    }
    std::ranges::copy(MediaLibrary::GetLinkedSongs(), std::back_inserter(tracks));
    _tracks = std::move(tracks);
    _isLibraryRead = true;
    LibraryChanged.Raise();
}

// --- Console ---

static std::string Show(const RadioController& radio) {
    const Station* station = radio.GetCurrentStation();
    const Track* track = radio.GetCurrentTrack();
    return std::string(ToText(radio.GetState())) + ": " +
           (track     ? track->Title
            : station ? station->Name
                      : "nothing") +
           (radio.GetNowPlaying().empty() ? "" : ", " + radio.GetNowPlaying());
}

void RadioController::AddConsoleCommands() {
    Console::Add("radio.station", "[NUMBER or PAGE]: plays it; without one it says what plays",
                 [](const std::vector<std::string>& arguments) {
                     const Ref<RadioController> radio = Get();
                     const auto number = ParseNumber<int>(arguments.empty() ? "" : arguments[0]);
                     if (number) {
                         radio->PlayStationAt(*number - 1);
                     } else if (!arguments.empty()) {
                         radio->PlayStation({.Name = arguments[0], .Url = arguments[0]});
                     }
                     return Show(*radio);
                 });
    Console::Add("radio.music", "FOLDER: where the player's own music is",
                 [](const std::vector<std::string>& arguments) {
                     MediaLibrary::SetFolder(arguments.empty() ? "" : arguments[0]);
                     Get()->RefreshLibrary();
                     return std::to_string(Get()->GetTracks().size()) + " tracks";
                 });
    Console::Add("radio.log", "on or off: writes what the radio does into the log",
                 [](const std::vector<std::string>& arguments) {
                     RadioCallbackLogger& logger = *Get()->GetComponent<RadioCallbackLogger>();
                     logger.logEnabled = arguments.empty() || arguments[0] != "off";
                     return std::string(logger.logEnabled ? "on" : "off");
                 });
    Console::Add("radio.stop", "stops the radio", [](const std::vector<std::string>&) {
        Get()->Stop();
        return std::string();
    });
}

} // namespace radio
