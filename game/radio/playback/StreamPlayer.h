#pragma once
// StreamPlayer: plays one station or file at a time. Opening and decoding happen on a thread of its own; what comes of
// it is told here, on the main thread, by Tick. Titles change when the song is heard, not when its name arrives.

#include "engine/core/Enum.h"
#include "engine/core/Event.h"

#include <memory>
#include <span>
#include <string>

namespace radio {

GAME_ENUM(PlaybackState, int, Idle, Buffering, Playing, Paused, Error)

class StreamPlayer {
public:
    static constexpr double heldSeconds = 2.0; // of sound, before it is heard
    static constexpr double startsWith = 0.4;  // seconds of it

    StreamPlayer() = default;
    ~StreamPlayer() { Dispose(); }
    StreamPlayer(const StreamPlayer&) = delete;
    StreamPlayer& operator=(const StreamPlayer&) = delete;

    void Play(const std::string& uri, bool isStation); // else it is a song: a file, or a page that sends one
    void Pause();
    void Resume(); // a station goes on with what it sends now, a song where it was
    void Stop();
    void SetVolume(float volume01);
    void Tick();                       // each frame
    void Dispose() { LeaveSession(); } // silently

    PlaybackState GetState() const { return _state; }
    const std::string& GetNowPlaying() const { return _nowPlaying; }
    void Peek(std::span<float> samples) const; // at what is heard now

    engine::Event<PlaybackState> StateChanged;
    engine::Event<const std::string&> NowPlayingChanged;
    engine::Event<const std::string&> Error; // in a sentence; StateChanged comes before it
    engine::Event<> Ended;                   // a song came to its end

private:
    struct Session;

    void Begin(double fromSecond);
    void LeaveSession();
    void SetState(PlaybackState state);
    void SetNowPlaying(const std::string& title);

    PlaybackState _state = PlaybackState::Idle;
    std::string _nowPlaying;
    std::string _uri;
    bool _isStation = true;
    float _volume = 1.0f;
    double _pausedAt = 0.0; // seconds into a song
    std::shared_ptr<Session> _session;
};

} // namespace radio
