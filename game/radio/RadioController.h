#pragma once
// RadioController: the radio. It keeps the player's stations and his own music, and plays one of them; it outlives all
// scenes. Made and started by the first who asks for it, so that a game without radio pays nothing.
//
//   RadioController::Get()->PlayStation(station);
//
// Screens go through RadioStationService, which also reports what the player changes.

#include "engine/scene/Component.h"
#include "game/radio/model/RadioStore.h"
#include "game/radio/playback/StreamPlayer.h"

#include <functional>

namespace radio {

class RadioController : public engine::Component {
    COMPONENT(RadioController, Component)

public:
    static engine::Ref<RadioController> GetInstance() { return _instance; } // none before it was asked for
    static engine::Ref<RadioController> Get();

    // --- What there is ---

    const std::vector<Station>& GetStations() const { return _store.GetStations(); }
    RadioStore& GetStore() { return _store; }
    const Station* GetCurrentStation() const; // null while none was chosen
    const std::vector<Track>& GetTracks() const { return _tracks; }
    const Track* GetCurrentTrack() const;                 // null while a station was chosen
    int FindTrack(const std::string& id) const;           // -1 when there is none
    bool IsLibraryRead() const { return _isLibraryRead; } // the tracks are there, if he has any
    PlaybackState GetState() const { return _player.GetState(); }
    // It plays, or is about to.
    bool IsBusy() const { return GetState() == PlaybackState::Playing || GetState() == PlaybackState::Buffering; }
    const std::string& GetNowPlaying() const { return _player.GetNowPlaying(); } // of the station; may be empty
    void Peek(std::span<float> samples) const { _player.Peek(samples); }         // at the sound

    // --- Playing ---

    void PlayStation(const Station& station);
    void PlayStationAt(int index);
    void PlayCurrentOrFirst();
    void PauseStation();
    void Resume();
    void Stop();
    // The one after it in the list of what plays, round and round.
    void NextStation();
    void PreviousStation();
    void PlayTrack(int index);
    void SetVolume(float volume01) { _player.SetVolume(volume01); }

    // --- Changing the list ---

    using OnAdded = std::function<void(const Station&)>;
    using OnError = std::function<void(const std::string&)>;
    static constexpr std::size_t longestName = 24; // characters

    // Only when it can be heard, which takes a moment to find out. Without a name it gets the one that it sends itself.
    void AddStation(const std::string& name, const std::string& url, const OnAdded& onAdded, const OnError& onError);
    static bool IsPlaylistUrl(const std::string& url);

    // Looks through the player's folder of music anew.
    void RefreshLibrary();

    engine::Event<const Station&> StationChanged; // before it is heard
    engine::Event<PlaybackState> StateChanged;
    engine::Event<const std::string&> NowPlayingChanged;
    engine::Event<const std::string&> Error;
    engine::Event<> LibraryChanged;
    engine::Event<const std::string&> CommandIssued; // what somebody asked of the radio, for whoever reads the log

    static void AddConsoleCommands();

private:
    void WhenCreated();
    void WhenDestroyed();
    void WhenPaused(bool isPaused);
    void EachFrame() { _player.Tick(); }
    void Step(int step);
    engine::Routine Validate(Station station, OnAdded onAdded, OnError onError);
    engine::Routine ScanLibrary();

    RadioStore _store;
    StreamPlayer _player;
    std::vector<Track> _tracks;
    std::string _currentStation; // its id
    std::string _currentTrack;
    bool _resumeOnReturn = false;
    bool _isLibraryRead = false;

    static inline engine::Ref<RadioController> _instance;
};

} // namespace radio
