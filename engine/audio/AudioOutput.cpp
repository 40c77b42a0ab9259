/*
 * Mixes what the game plays and sends it to a loudspeaker, a recording or nowhere. Update picks
 * the voices to be heard, hands them to the channels and then moves the sources on. With a device
 * open, SDL calls Render on a thread of its own; without one, Update calls it for as many samples
 * as the frame lasted, if a recording runs. The list of feeds and the recording have a mutex each,
 * since more than one thread comes to them.
 */
#include "engine/audio/AudioOutput.h"

#include "engine/audio/AudioChannels.h"
#include "engine/audio/AudioFeed.h"
#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Log.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <mutex>
#include <utility>

namespace engine {

namespace {

constexpr int deviceFrames = 1024; // mixed at once: 21 ms

// Whoever makes music on a thread of his own asks, too.
std::atomic<SDL_AudioDeviceID> device = 0;

std::mutex recordingMutex; // the device has a thread of its own
std::vector<float> recording;
std::atomic<bool> isRecording = false;

double unrenderedFrames = 0.0; // a part of one that the last frame of the game left over

std::mutex feedMutex;
std::vector<std::weak_ptr<AudioFeed>> feeds;

template <class Do>
void ForEachFeed(const Do& act) {
    // Held while act runs, so act must not call Add. The shared pointer below keeps a feed alive
    // meanwhile, even if its owner lets go of it on another thread.
    const std::lock_guard lock(feedMutex);
    std::erase_if(feeds, [](const std::weak_ptr<AudioFeed>& feed) { return feed.expired(); });
    for (const std::weak_ptr<AudioFeed>& each : feeds) {
        if (const std::shared_ptr<AudioFeed> feed = each.lock()) {
            act(*feed);
        }
    }
}
// Samples that are due after this time.
std::size_t CountSamples(double seconds) {
    // A step of 0.0167 s is 801.6 frames: 801 are made now, which are 1602 samples, and 0.6 is
    // carried over, so that the rounding doesn't add up.
    unrenderedFrames += seconds * AudioOutput::rate;
    const double whole = std::floor(unrenderedFrames);
    unrenderedFrames -= whole;
    return static_cast<std::size_t>(whole) * 2;
}

// Priority decides, then loudness. What is left out goes on unheard, and comes in again when there is room.
void KeepMostImportant(std::vector<AudibleSound>& sounds) {
    if (sounds.size() <= AudioChannels::count) {
        return;
    }
    // Stable, so that sounds equal in both keep their order and don't take each other's place from
    // one frame to the next.
    std::ranges::stable_sort(sounds, [](const AudibleSound& a, const AudibleSound& b) {
        return a.priority != b.priority ? a.priority < b.priority : a.settings.volume > b.settings.volume;
    });
    sounds.resize(AudioChannels::count);
}

// Before OpenAL and SDL go.
struct Closer {
    ~Closer() {
        // The device goes first, so that its thread doesn't ask for sound from channels that are
        // closed.
        AudioOutput::CloseDevice();
        AudioChannels::Close();
    }
};

bool OpenMixer() {
    static const Closer closer;
    return AudioChannels::Open();
}

} // namespace

void AudioOutput::Render(std::span<float> samples) {
    AudioChannels::Render(samples);
    ForEachFeed([samples](AudioFeed& feed) { feed.Mix(samples); });
    // isRecording is asked under the lock, so that no late block is added once StopRecording has
    // taken the samples.
    const std::lock_guard lock(recordingMutex);
    if (isRecording) {
        recording.insert(recording.end(), samples.begin(), samples.end());
    }
}

void AudioOutput::Add(const std::shared_ptr<AudioFeed>& feed) {
    const std::lock_guard lock(feedMutex);
    feeds.push_back(feed);
}

bool AudioOutput::OpenDevice() {
    if (device != 0) {
        return true;
    }
    SDL_AudioSpec wanted = {};
    wanted.freq = rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = deviceFrames;
    wanted.callback = [](void* /*user*/, Uint8* bytes, int size) {
        Render({reinterpret_cast<float*>(bytes), static_cast<std::size_t>(size) / sizeof(float)});
    };
    // Trying without a device would fill the terminal.
    if (OpenMixer() && SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && SDL_GetNumAudioDevices(0) != 0) {
        // Allows no changes: SDL converts where the hardware wants something else, and Render can
        // count on stereo floats. A count of -1 above means that SDL can't list the devices, and
        // opening one is still tried.
        device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    }
    if (device == 0) {
        Log::Info("There is no loudspeaker: the game plays in silence.");
        return false;
    }
    // SDL opens a device paused.
    SDL_PauseAudioDevice(device, 0);
    return true;
}

void AudioOutput::CloseDevice() {
    if (device != 0) {
        // The id is 0 before the closing begins, so a second call finds nothing to close.
        SDL_CloseAudioDevice(device.exchange(0));
    }
}

bool AudioOutput::HasDevice() { return device != 0; }
bool AudioOutput::IsHeard() { return device != 0 || isRecording; }

void AudioOutput::StartRecording() {
    OpenMixer();
    if (!IsHeard()) {
        AudioChannels::StopAll(); // what was heard last would still fade out
    }
    const std::lock_guard lock(recordingMutex);
    recording.clear();
    isRecording = true;
}

std::vector<float> AudioOutput::StopRecording() {
    const std::lock_guard lock(recordingMutex);
    isRecording = false;
    return std::exchange(recording, {});
}

void AudioOutput::Update(double seconds) {
    AudioMixer::Update(seconds);
    std::vector<Ref<AudioSource>>& sources = AudioSource::GetPlaying();
    std::erase_if(sources, [](const Ref<AudioSource>& source) { return !source || !source->IsStillListed(); });
    if (device != 0 || isRecording) {
        std::vector<AudibleSound> sounds;
        for (const Ref<AudioSource>& source : sources) {
            source->CollectAudible(sounds);
        }
        KeepMostImportant(sounds);
        // The sounds point at voices inside the sources, so they have to be used before Advance,
        // below, erases the finished ones.
        AudioChannels::Play(sounds);
    }
    if (device == 0) {
        const std::size_t count = CountSamples(seconds);
        if (isRecording) {
            std::vector<float> samples(count);
            Render(samples);
        } else {
            ForEachFeed([count](AudioFeed& feed) { feed.Pass(count); });
        }
    }
    // Comes last, so that a clip begun in this frame is heard from its first sample.
    for (const Ref<AudioSource>& source : sources) {
        source->Advance(seconds);
    }
}

void AudioOutput::Clear() {
    // Presets, parameters and feeds stay; a running recording is dropped.
    AudioSource::GetPlaying().clear();
    AudioChannels::StopAll();
    AudioMixer::Reset();
    AudioListener::_volume = 1.0f;
    AudioListener::_isPaused = false;
    unrenderedFrames = 0.0;
    StopRecording();
}

float AudioOutput::MeasureLoudness(std::span<const float> sound, int channel) {
    double sum = 0.0;
    // Left and right take turns, hence steps of 2. For {0.5, 0, -0.5, 0} channel 0 sums to 0.5
    // over 2 frames, and the root of 0.25 is 0.5.
    for (std::size_t i = static_cast<std::size_t>(channel); i < sound.size(); i += 2) {
        sum += static_cast<double>(sound[i]) * sound[i];
    }
    return sound.size() < 2 ? 0.0f : static_cast<float>(std::sqrt(sum / static_cast<double>(sound.size() / 2)));
}

} // namespace engine
