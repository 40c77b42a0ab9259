/*
 * Keeps the list of playing voices, each with an OpenAL source borrowed from a fixed pool. Play
 * takes a source and starts it or leaves it waiting; Update then frees ended voices, applies the
 * settings of source, group and listener, and handles delays and pauses. OpenAL mixes into a
 * loopback device, from which samples must be fetched: by SDL's callback while a device is open,
 * otherwise by Update for the game time that has passed. The recording is filled only on that
 * second way.
 */
#include "engine/audio/AudioEngine.h"

#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioOutput.h"
#include "engine/core/Log.h"
#include "engine/maths/Quaternion.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <SDL2/SDL.h>
#include <SDL2/SDL_audio.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdlib>

namespace engine {

namespace {

constexpr std::size_t mostVoices = 96;

// Holds its source from Play until Free puts it back into the pool. The priority is copied at the
// start, and a higher number means less important. `shownHighs` is the value last given to OpenAL,
// so that Adjust touches the filter only when it changes.
struct Voice {
    ALuint source = 0;
    Ref<AudioSource> owner;
    std::shared_ptr<AudioClip> clip; // kept while its buffer plays
    float volumeScale = 1.0f;
    float delay = 0.0f; // seconds until it starts
    int priority = 128;
    bool isOneShot = false;
    bool isHeld = false; // by a pause
    float shownHighs = 1.0f;
};

// The library, opened at first use. Always through its loopback device: we ask for samples when we want them.
struct Library {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    LPALCRENDERSAMPLESSOFT render = nullptr;
    LPALGENFILTERS genFilters = nullptr;
    LPALFILTERI setFilterKind = nullptr;
    LPALFILTERF setFilterValue = nullptr;
    ALuint filter = 0;
    std::vector<ALuint> freeSources;
    SDL_AudioDeviceID player = 0;

    Library() {
        // Looked up without a device, as none exists yet. If the function is missing, device and
        // context stay null and IsOpen reports false.
        const auto open =
            reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        device = open ? open(nullptr) : nullptr;
        // Stereo floats at this rate are what Fill, RenderOnGameTime and the SDL device count on;
        // a change here must be made there too.
        const ALCint attributes[] = {ALC_FORMAT_CHANNELS_SOFT,
                                     ALC_STEREO_SOFT,
                                     ALC_FORMAT_TYPE_SOFT,
                                     ALC_FLOAT_SOFT,
                                     ALC_FREQUENCY,
                                     AudioOutput::rate,
                                     ALC_HRTF_SOFT,
                                     ALC_FALSE,
                                     0};
        context = device ? alcCreateContext(device, attributes) : nullptr;
        if (!context || !alcMakeContextCurrent(context)) {
            Log::Warning("There is no sound: the sound library can't be used.");
            return;
        }
        render = reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
        alDistanceModel(AL_NONE); // distances are ours
        freeSources.resize(mostVoices);
        alGenSources(static_cast<ALsizei>(mostVoices), freeSources.data());
        genFilters = reinterpret_cast<LPALGENFILTERS>(alGetProcAddress("alGenFilters"));
        setFilterKind = reinterpret_cast<LPALFILTERI>(alGetProcAddress("alFilteri"));
        setFilterValue = reinterpret_cast<LPALFILTERF>(alGetProcAddress("alFilterf"));
        // Without these functions `filter` stays 0, and Adjust then leaves the high tones alone.
        if (genFilters && setFilterKind && setFilterValue) {
            genFilters(1, &filter);
            setFilterKind(filter, AL_FILTER_TYPE, AL_FILTER_LOWPASS);
        }
    }

    bool IsOpen() const { return context != nullptr; }
};

Library& GetLibrary() {
    static Library* const library = [] {
        auto* const opened = new Library; // stays, as clips may be released until the very end
        // The player is closed first, so that Fill no longer asks the device for samples. With no
        // current context left, ReleaseBuffer does nothing for clips that are destroyed later.
        std::atexit([] {
            AudioOutput::CloseDevice();
            alcMakeContextCurrent(nullptr);
            alcDestroyContext(GetLibrary().context);
            alcCloseDevice(GetLibrary().device);
        });
        return opened;
    }();
    return *library;
}

std::vector<Voice> voices;
// In the order they were enabled; the last one is active.
std::vector<Ref<AudioListener>> listeners;
float listenerVolume = 1.0f;
bool isEverythingPaused = false;

bool isRecording = false;
std::vector<float> recording;
// The part of a sample frame left over from the last call, always below one.
double unrenderedFrames = 0.0;

// SDL calls this on its own audio thread. A frame is two floats, so 8192 bytes ask for 1024
// frames.
void Fill(void*, Uint8* bytes, int size) {
    GetLibrary().render(GetLibrary().device, bytes, size / static_cast<int>(2 * sizeof(float)));
}

// Uploads the samples at the first play and keeps the buffer's name in the caller's variable;
// later plays of the clip share that buffer.
ALuint GetBuffer(const AudioClip& clip, unsigned& buffer) {
    if (buffer == 0) {
        alGenBuffers(1, &buffer);
        const std::span<const float> samples = clip.GetSamples();
        std::vector<std::int16_t> whole(samples.size());
        std::ranges::transform(samples, whole.begin(), [](float sample) {
            return static_cast<std::int16_t>(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767.0f));
        });
        alBufferData(buffer, clip.GetChannels() == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, whole.data(),
                     static_cast<ALsizei>(whole.size() * sizeof(std::int16_t)), clip.GetRate());
    }
    return buffer;
}

// The buffer must be detached before the voice drops its clip, since OpenAL refuses to delete a
// buffer that a source still uses.
void Free(Voice& voice) {
    alSourceStop(voice.source);
    alSourcei(voice.source, AL_BUFFER, 0);
    GetLibrary().freeSources.push_back(voice.source);
    voice.source = 0;
}

// Frees and removes in one pass, keeping the order of the rest. Pointers into `voices`, such as
// FindMain's, must not be used afterwards.
template <class Condition>
void FreeWhere(Condition condition) {
    std::erase_if(voices, [&condition](Voice& voice) {
        if (!condition(voice)) {
            return false;
        }
        Free(voice);
        return true;
    });
}

// Only a stopped source has ended, a paused one has not. A source reused from the pool can still
// count as stopped before it is played, so for a waiting voice the delay must be checked as well.
bool HasEnded(const Voice& voice) {
    ALint state = 0;
    alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
    return state == AL_STOPPED;
}

// The pointer leads into `voices` and holds only until a voice is added or removed.
Voice* FindMain(const AudioSource& source) {
    const auto voice = std::ranges::find_if(
        voices, [&source](const Voice& v) { return !v.isOneShot && v.owner.GetId() == source.GetId(); });
    return voice == voices.end() ? nullptr : &*voice;
}

// Makes room by ending the least important voice, unless all are more important than the new one.
bool TryMakeRoom(int priority) {
    if (!GetLibrary().freeSources.empty()) {
        return true;
    }
    // Picks the highest number, and the oldest voice among equals. If the highest is 200, a new
    // voice of 200 or 128 replaces it, while one of 201 is refused.
    const auto least = std::ranges::max_element(voices, {}, &Voice::priority);
    if (least == voices.end() || least->priority < priority) {
        return false;
    }
    Free(*least);
    voices.erase(least);
    return true;
}

// Places a voice and sets how loud it is.
void Adjust(Voice& voice, const Ref<AudioListener>& listener) {
    const AudioSource& source = *voice.owner;
    const AudioGroup& group = AudioGroup::Get(source.group);
    float gain = source.isMuted ? 0.0f : source.volume * voice.volumeScale * group.GetGain();
    Vector3 towards; // from the listener, in its own space
    if (source.spatialBlend > 0.0f && listener) {
        const SceneObject& ears = listener->GetObject();
        const Vector3 way = source.GetObject().GetPosition() - ears.GetPosition();
        const float nearness = 1.0f - InverseLerp(source.nearDistance, source.farDistance, way.Length());
        // The blend decides how much distance counts: with a nearness of 0.4 and a blend of 0.5
        // the gain is multiplied by 0.7.
        gain *= Lerp(1.0f, nearness, source.spatialBlend);
        // In the listener's space because Play makes each source relative to it. As OpenAL's
        // distance model is off, the length of this vector doesn't change the loudness.
        towards = ears.InverseTransformDirection(way.Normalized()) * Clamp01(source.spatialBlend);
    }
    alSourcef(voice.source, AL_GAIN, Clamp01(gain));
    // OpenAL accepts only a pitch above zero.
    alSourcef(voice.source, AL_PITCH, Clamp(source.pitch, 0.01f, 8.0f));
    // A looping one-shot would never stop by itself, so Update would never free it.
    alSourcei(voice.source, AL_LOOPING, source.loops && !voice.isOneShot);
    alSource3f(voice.source, AL_POSITION, towards.x, towards.y, -towards.z); // the library looks along -z

    const Library& library = GetLibrary();
    // One filter serves all voices, because OpenAL copies its values when it is attached to a
    // source. A change therefore has to be attached again, and full highs take the filter off.
    if (const float highs = group.GetHighs(); library.filter != 0 && highs != voice.shownHighs) {
        library.setFilterValue(library.filter, AL_LOWPASS_GAINHF, std::max(highs, 0.001f));
        alSourcei(voice.source, AL_DIRECT_FILTER, highs < 1.0f ? static_cast<ALint>(library.filter) : AL_FILTER_NULL);
        voice.shownHighs = highs;
    }
}

// Acts only on a change: alSourcePlay on a source that plays already would start it from the
// beginning, frame after frame.
void HoldOrLetGo(Voice& voice, bool shouldHold) {
    if (shouldHold && !voice.isHeld) {
        alSourcePause(voice.source);
    } else if (!shouldHold && voice.isHeld) {
        alSourcePlay(voice.source);
    }
    voice.isHeld = shouldHold;
}

// Fetches as many frames as game time has passed and carries the fraction over. At a rate of
// 48000, 0.0167 seconds are 801.6 frames: 801 are fetched now and 0.6 is added to the next call.
void RenderOnGameTime(double seconds) {
    unrenderedFrames += seconds * AudioOutput::rate;
    const auto frames = static_cast<std::size_t>(unrenderedFrames);
    unrenderedFrames -= static_cast<double>(frames);
    if (voices.empty() && !isRecording) {
        return;
    }
    const std::size_t start = recording.size();
    recording.resize(start + frames * 2);
    // Done even when nobody records, since sources only move on and end while samples are fetched.
    // Those samples are then thrown away.
    GetLibrary().render(GetLibrary().device, recording.data() + start, static_cast<ALCsizei>(frames));
    if (!isRecording) {
        recording.clear();
    }
}

} // namespace

// --- Voices ---

void AudioEngine::Play(AudioSource& source, std::shared_ptr<AudioClip> clip, float volumeScale, bool isOneShot,
                       float delay) {
    // The main voice ends here even if the new one can't start; one-shots play on.
    if (!isOneShot) {
        Stop(source, false);
    }
    Library& library = GetLibrary();
    // Room is made last, so that no other voice is ended for a sound that can't play anyway.
    if (!clip || !library.IsOpen() || !TryMakeRoom(source.priority)) {
        return;
    }
    Voice voice;
    voice.source = library.freeSources.back();
    library.freeSources.pop_back();
    voice.owner = &source;
    voice.volumeScale = volumeScale;
    voice.delay = delay;
    voice.priority = source.priority;
    voice.isOneShot = isOneShot;
    alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
    // The source may still carry the filter of its former voice, whereas `shownHighs` starts at 1.
    alSourcei(voice.source, AL_DIRECT_FILTER, AL_FILTER_NULL);
    alSourcei(voice.source, AL_BUFFER, static_cast<ALint>(GetBuffer(*clip, clip->_buffer)));
    voice.clip = std::move(clip);
    // Before the start, so that the first samples already have the right volume, pitch and place.
    Adjust(voice, AudioListener::GetActive());
    // A delayed voice is started by Update once its time has run out.
    if (delay <= 0.0f) {
        alSourcePlay(voice.source);
    }
    voices.push_back(std::move(voice));
}

void AudioEngine::Stop(const AudioSource& source, bool withOneShots) {
    FreeWhere([&](const Voice& voice) {
        return voice.owner.GetId() == source.GetId() && (withOneShots || !voice.isOneShot);
    });
}

bool AudioEngine::IsPlaying(const AudioSource& source) {
    const Voice* voice = FindMain(source);
    return voice && (voice->delay > 0.0f || !HasEnded(*voice));
}

float AudioEngine::GetTime(const AudioSource& source) {
    const Voice* voice = FindMain(source);
    if (!voice || HasEnded(*voice)) {
        return 0.0f;
    }
    ALfloat seconds = 0.0f;
    alGetSourcef(voice->source, AL_SEC_OFFSET, &seconds);
    return seconds;
}

// Stays a millisecond short of the end, because OpenAL refuses an offset past it: 5 seconds in a
// clip of 2 become 1.999. The inner max covers clips shorter than that millisecond. Without a main
// voice nothing happens.
void AudioEngine::SetTime(const AudioSource& source, float seconds) {
    if (const Voice* voice = FindMain(source)) {
        alSourcef(voice->source, AL_SEC_OFFSET,
                  Clamp(seconds, 0.0f, std::max(voice->clip->GetLength() - 0.001f, 0.0f)));
    }
}

void AudioEngine::ReleaseBuffer(unsigned buffer) {
    if (buffer != 0 && alcGetCurrentContext()) {
        alDeleteBuffers(1, &buffer);
    }
}

void AudioEngine::Update(double seconds) {
    // Comes before the early return, so the mixer's time goes on while nothing plays.
    AudioMixer::Update(seconds);
    if (voices.empty() && !isRecording) {
        return;
    }
    const Ref<AudioListener> listener = AudioListener::GetActive();
    alListenerf(AL_GAIN, listenerVolume);
    // Must come before the loop, which dereferences each owner.
    FreeWhere([](const Voice& voice) { return !voice.owner || (voice.delay <= 0.0f && HasEnded(voice)); });
    for (Voice& voice : voices) {
        Adjust(voice, listener);
        const AudioSource& source = *voice.owner;
        // The general pause spares sources that ignore it, a group's pause holds all its voices,
        // and a source's own pause leaves its one-shots playing.
        const bool isPaused = (isEverythingPaused && !source.ignoresPause) ||
                              AudioGroup::Get(source.group).IsPaused() || (source._isPaused && !voice.isOneShot);
        if (voice.delay > 0.0f) {
            // A pause stops the countdown too, so a voice that gets past the check below isn't
            // paused. With 0.05 seconds of delay and frames of 0.016, it starts in the fourth
            // frame.
            voice.delay -= isPaused ? 0.0f : static_cast<float>(seconds);
            if (voice.delay > 0.0f) {
                continue;
            }
            alSourcePlay(voice.source);
        }
        HoldOrLetGo(voice, isPaused);
    }
    // With a device open, Fill fetches the samples; doing it here as well would make the sounds
    // run too fast.
    if (!AudioOutput::HasDevice() && GetLibrary().IsOpen()) {
        RenderOnGameTime(seconds);
    }
}

// Listeners stay in their list, which they leave by themselves when disabled.
void AudioEngine::Clear() {
    FreeWhere([](const Voice&) { return true; });
    listenerVolume = 1.0f;
    isEverythingPaused = false;
    isRecording = false;
    recording.clear();
    AudioMixer::Reset();
}

// --- Listener ---

Ref<AudioListener> AudioListener::GetActive() { return listeners.empty() ? Ref<AudioListener>() : listeners.back(); }
void AudioListener::WhenEnabled() { listeners.emplace_back(this); }

// If this was the active one, the listener enabled before it takes over. Dead references are swept
// out as well.
void AudioListener::WhenDisabled() {
    std::erase_if(listeners, [this](const Ref<AudioListener>& other) { return !other || other.Get() == this; });
}

float AudioListener::GetVolume() { return listenerVolume; }
void AudioListener::SetVolume(float volume) { listenerVolume = Clamp01(volume); }
bool AudioListener::IsPaused() { return isEverythingPaused; }
void AudioListener::SetPaused(bool paused) { isEverythingPaused = paused; }

// --- Output ---

bool AudioOutput::OpenDevice() {
    Library& library = GetLibrary();
    if (!library.IsOpen() || SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        return false;
    }
    SDL_AudioSpec wanted{};
    wanted.freq = rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = 1024;
    wanted.callback = Fill;
    // No differences from the wanted format are allowed, so SDL converts if it must and Fill can
    // rely on stereo floats.
    library.player = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (library.player != 0) {
        // SDL opens devices paused; the callback runs only from here on.
        SDL_PauseAudioDevice(library.player, 0);
    }
    return HasDevice();
}

void AudioOutput::CloseDevice() {
    if (HasDevice()) {
        // The number is cleared as it is handed over, so a second call finds no device and does
        // nothing.
        SDL_CloseAudioDevice(std::exchange(GetLibrary().player, 0));
    }
}

bool AudioOutput::HasDevice() { return GetLibrary().player != 0; }

void AudioOutput::StartRecording() {
    recording.clear();
    isRecording = true;
}

std::vector<float> AudioOutput::StopRecording() {
    isRecording = false;
    return std::exchange(recording, {});
}

// The root of the mean square of one channel in interleaved stereo: for 0.5, 0, -0.5, 0 channel 0
// gives 0.5 and channel 1 gives 0. Less than one frame counts as silence.
float AudioOutput::MeasureLoudness(std::span<const float> sound, int channel) {
    double sum = 0.0;
    for (std::size_t i = static_cast<std::size_t>(channel); i < sound.size(); i += 2) {
        sum += static_cast<double>(sound[i]) * sound[i];
    }
    return sound.size() < 2 ? 0.0f : static_cast<float>(std::sqrt(sum / static_cast<double>(sound.size() / 2)));
}

} // namespace engine
