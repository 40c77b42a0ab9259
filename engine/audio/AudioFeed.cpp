/*
 * Passes stereo samples through a ring from a writer to the mixer. Write blocks while the ring is
 * full, until Mix or Pass takes something out or Close ends the waiting. One mutex guards the ring
 * and its counts, which are in single samples, two a frame.
 */
#include "engine/audio/AudioFeed.h"

#include "engine/audio/AudioOutput.h"

#include <algorithm>

namespace engine {

AudioFeed::AudioFeed(double seconds) : _ring(static_cast<std::size_t>(seconds * AudioOutput::rate) * 2) {}

bool AudioFeed::Write(std::span<const float> samples) {
    std::unique_lock lock(_mutex);
    while (!samples.empty()) {
        _hasRoom.wait(lock, [this] { return _isClosed || _held < _ring.size(); });
        if (_isClosed) {
            return false;
        }
        const std::size_t end = (_first + _held) % _ring.size();
        // Limited by the room and by the end of the array: with a ring of 10, `_first` 6 and
        // `_held` 2, five samples go in as 2 at place 8, then 3 at place 0.
        const std::size_t count = std::min({samples.size(), _ring.size() - _held, _ring.size() - end});
        std::ranges::copy(samples.first(count), _ring.begin() + static_cast<std::ptrdiff_t>(end));
        _held += count;
        samples = samples.subspan(count);
    }
    return !_isClosed;
}

void AudioFeed::Close() {
    {
        const std::scoped_lock lock(_mutex);
        _isClosed = true;
        // Drops what was not heard yet, so Mix adds nothing more.
        _held = 0;
    }
    _hasRoom.notify_all();
}

double AudioFeed::GetSecondsHeld() const {
    const std::scoped_lock lock(_mutex);
    return static_cast<double>(_held / 2) / AudioOutput::rate;
}

double AudioFeed::GetSecondsHeard() const {
    const std::scoped_lock lock(_mutex);
    return static_cast<double>(_heard / 2) / AudioOutput::rate;
}

// Copies the first channel of each frame without removing it, and fills up with zeros.
void AudioFeed::Peek(std::span<float> samples) const {
    const std::scoped_lock lock(_mutex);
    for (std::size_t i = 0; i < samples.size(); ++i) {
        samples[i] = 2 * i < _held ? _ring[(_first + 2 * i) % _ring.size()] : 0.0f;
    }
}

// Adds to `samples` instead of overwriting them. What is taken beyond their size is dropped but
// still counts as heard, which Pass uses with an empty span.
std::size_t AudioFeed::Take(std::span<float> samples, std::size_t count) {
    const std::scoped_lock lock(_mutex);
    const float volume = _volume;
    const std::size_t taken = std::min(count, _held);
    for (std::size_t i = 0; i < std::min(taken, samples.size()); ++i) {
        samples[i] += volume * _ring[(_first + i) % _ring.size()];
    }
    _first = (_first + taken) % _ring.size();
    _held -= taken;
    _heard += taken;
    return taken;
}

void AudioFeed::Mix(std::span<float> samples) {
    Take(samples, samples.size());
    _hasRoom.notify_all();
}

void AudioFeed::Pass(std::size_t count) {
    Take({}, count);
    _hasRoom.notify_all();
}

} // namespace engine
