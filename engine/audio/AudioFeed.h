#pragma once
// AudioFeed: sound that another thread makes or decodes while it is heard, as a radio's. It holds a few seconds: a
// writer waits until there is room. Where nobody hears the game, it passes with the game's time, so that no stream
// stalls.
//
//   const auto feed = std::make_shared<AudioFeed>(2.0);
//   AudioOutput::Add(feed);                                 // until the last reference to it goes
//   while (feed->Write(samples)) { samples = Decode(); }    // on a thread of one's own

#include <atomic>
#include <condition_variable>
#include <cstdint>
#include <mutex>
#include <span>
#include <vector>

namespace engine {

class AudioFeed {
public:
    explicit AudioFeed(double seconds);

    // Left and right in turns, AudioOutput::rate frames a second. Waits for room; false once it is closed.
    bool Write(std::span<const float> samples);
    // Whoever writes goes on at once and is told so.
    void Close();

    void SetVolume(float volume) { _volume = volume; }
    double GetSecondsHeld() const;  // that can be heard now
    double GetSecondsHeard() const; // since the beginning
    // What the left side is about to send, for whoever shows it; silence where there is nothing yet.
    void Peek(std::span<float> samples) const;

private:
    friend class AudioOutput;

    // Adds what is next to these samples. Without any, that much passes unheard.
    void Mix(std::span<float> samples);
    void Pass(std::size_t count);
    std::size_t Take(std::span<float> samples, std::size_t count);

    mutable std::mutex _mutex; // of all below
    std::condition_variable _hasRoom;
    std::vector<float> _ring;
    std::size_t _first = 0; // the next sample to be heard
    std::size_t _held = 0;
    std::uint64_t _heard = 0;
    bool _isClosed = false;
    std::atomic<float> _volume = 1.0f;
};

} // namespace engine
