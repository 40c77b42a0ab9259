/*
 * Plays one address at a time by giving each start a Session of its own, which a separate thread
 * fills and the main thread reads. Begin drops the old session, makes a fresh one and starts the
 * thread; Tick then watches how much sound the feed holds and moves between Buffering, Playing and
 * the end. Pausing also drops the session, so going on means opening the address again. Events are
 * raised from the calling thread, and their listeners may start or stop something else meanwhile.
 */
#include "game/radio/playback/StreamPlayer.h"

#include "engine/audio/AudioFeed.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/OwnThreads.h"
#include "engine/maths/Maths.h"
#include "game/radio/playback/StreamDecoder.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <mutex>
#include <utility>

using engine::AudioFeed;

namespace radio {

// What the main thread and the one that decodes share.
struct StreamPlayer::Session {
    std::shared_ptr<AudioFeed> feed = std::make_shared<AudioFeed>(heldSeconds);
    std::shared_ptr<engine::WebProgress> progress; // of its request, to stop it
    double fromSecond = 0.0;
    bool isHeard = false;
    // Set after problem is written, so whoever sees it true finds the final result under the
    // mutex.
    std::atomic<bool> hasEnded = false;

    std::mutex mutex;                                  // of both below
    std::deque<std::pair<double, std::string>> titles; // with the second of the sound at which they begin
    std::string problem;

    void Run(const StreamRequest& request) {
        const auto tellTitle = [this](double second, const std::string& title) {
            const std::scoped_lock lock(mutex);
            titles.emplace_back(second, title);
        };
        std::string result = StreamDecoder::Play(request, *feed, tellTitle);
        {
            const std::scoped_lock lock(mutex);
            problem = std::move(result);
        }
        hasEnded = true;
    }

    // Of the song that is heard now, if it is another one.
    std::optional<std::string> TakeTitle() {
        const double now = feed->GetSecondsHeard();
        const std::scoped_lock lock(mutex);
        std::optional<std::string> title;
        // Takes all titles that are due and keeps the last. With titles at seconds 0 and 180 still
        // waiting and 181 heard, the first is dropped and the second returned.
        while (!titles.empty() && titles.front().first <= now) {
            title = std::move(titles.front().second);
            titles.pop_front();
        }
        return title;
    }
};

void StreamPlayer::SetState(PlaybackState state) {
    if (std::exchange(_state, state) != state) {
        StateChanged.Raise(state);
    }
}

void StreamPlayer::SetNowPlaying(const std::string& title) {
    if (_nowPlaying != title) {
        _nowPlaying = title;
        NowPlayingChanged.Raise(_nowPlaying);
    }
}

void StreamPlayer::Play(const std::string& uri, bool isStation) {
    _uri = uri;
    _isStation = isStation;
    SetNowPlaying("");
    Begin(0.0);
}

void StreamPlayer::Begin(double fromSecond) {
    // The old thread must be told to stop before its session is replaced, because the way to its
    // progress goes through _session.
    LeaveSession();
    _session = std::make_shared<Session>();
    _session->fromSecond = fromSecond;
    _session->feed->SetVolume(_volume);
    StreamRequest request{.address = _uri,
                          .isStream = _isStation || _uri.find("://") != std::string::npos,
                          .isEndless = _isStation,
                          .fromSecond = fromSecond};
    // The copy of the request that goes to the thread shares this progress, so LeaveSession can
    // stop it from here. The thread's hold on the session keeps feed and titles alive after the
    // player has let go.
    _session->progress = request.progress;
    engine::RunOnOwnThread([session = _session, request] { session->Run(request); });
    SetState(PlaybackState::Buffering);
}

void StreamPlayer::LeaveSession() {
    // Empties _session first, so a second call does nothing. It neither waits for the thread nor
    // raises an event.
    if (const std::shared_ptr<Session> session = std::exchange(_session, nullptr)) {
        session->progress->isStopped = true;
        session->feed->Close();
    }
}

void StreamPlayer::Pause() {
    if (_session) {
        // Counted from where this session began: started at second 60 and heard for 15, it gives
        // 75. It has to be read while the session is still there.
        _pausedAt = _session->fromSecond + _session->feed->GetSecondsHeard();
        LeaveSession();
        SetState(PlaybackState::Paused);
    }
}

void StreamPlayer::Resume() {
    if (_state == PlaybackState::Paused) {
        Begin(_isStation ? 0.0 : _pausedAt);
    }
}

void StreamPlayer::Stop() {
    LeaveSession();
    SetNowPlaying("");
    SetState(PlaybackState::Idle);
}

void StreamPlayer::SetVolume(float volume01) {
    _volume = engine::Clamp01(volume01);
    if (_session) {
        _session->feed->SetVolume(_volume);
    }
}

void StreamPlayer::Peek(std::span<float> samples) const {
    std::ranges::fill(samples, 0.0f);
    if (_session) {
        _session->feed->Peek(samples);
    }
}

void StreamPlayer::Tick() {
    // A listener may call Play or Stop during this method; the copy keeps this session alive, and
    // the comparison at the end keeps its title from showing over a newer one.
    const std::shared_ptr<Session> session = _session;
    if (!session) {
        return;
    }
    const double held = session->feed->GetSecondsHeld();
    if (session->hasEnded && held <= 0.0) {
        std::string problem;
        {
            const std::scoped_lock lock(session->mutex);
            problem = session->problem;
        }
        // Left before the events, so that a listener who starts the next song doesn't have it
        // closed here.
        LeaveSession();
        SetState(problem.empty() ? PlaybackState::Idle : PlaybackState::Error);
        problem.empty() ? Ended.Raise() : Error.Raise(problem);
        return;
    }
    // A sound shorter than startsWith would never fill up that far, so a finished session starts
    // with what it has.
    if (_state == PlaybackState::Buffering && (held >= startsWith || session->hasEnded)) {
        if (!std::exchange(session->isHeard, true)) {
            engine::AudioOutput::Add(session->feed);
        }
        SetState(PlaybackState::Playing);
    } else if (_state == PlaybackState::Playing && held <= 0.0 && engine::AudioOutput::HasDevice()) {
        // Without one the game's time runs ahead of the station's.
        SetState(PlaybackState::Buffering);
    }
    if (const auto title = session->TakeTitle(); title && session == _session) {
        SetNowPlaying(*title);
    }
}

} // namespace radio
